/*
 * Vibrates the phone and loops a ringtone for a call while the app is in the foreground. `start`
 * either begins at once or waits for a life-cycle change and tries again. The pulse timer, the
 * vibration's cancel and the player's release are handed to the `Lifetime` base, so that closing
 * the service ends them together.
 */
import { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import { assetUrl } from '../../lib_base/util/asset_url'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'
import type { AudioPlayer } from '../../platform/audio/audio_player'
import { BrowserAudioPlayer } from '../../platform/audio/browser_audio_player'
import type { Clock } from '../../platform/clock/clock'
import { type AppLifeCycle, browserLifeCycle } from '../../platform/host/app_life_cycle'
import { browserVibrator, type Vibrator } from '../../platform/vibration/vibrator'

const ringtone = 'assets/call/incoming_call.mp3'
const volume = 0.75
/**
 * Each pulse of 520 ms leaves about 1,280 ms of quiet before the next one at 1,800 ms.
 */
const pulseMs = 520
const pulseEveryMs = 1_800

interface Collaborators {
  readonly player?: AudioPlayer
  readonly vibrator?: Vibrator
  readonly lifeCycle?: AppLifeCycle
  readonly clock?: Clock
}

/** Rings and shakes the phone for a call, from `start` until it is closed. A failure never ends the call. */
export class DefaultCallForegroundAlertService extends Lifetime {
  readonly #player: AudioPlayer
  readonly #vibrator: Vibrator
  readonly #lifeCycle: AppLifeCycle

  constructor({
    player = new BrowserAudioPlayer(),
    vibrator = browserVibrator,
    lifeCycle = browserLifeCycle,
    clock,
  }: Collaborators = {}) {
    super(clock)
    this.#player = player
    this.#vibrator = vibrator
    this.#lifeCycle = lifeCycle
  }

  /** Nothing begins to ring while the app is in the background: that waits until the user comes back. */
  start(caller: string, mediaMode: CallMediaMode): void {
    const { state } = this.#lifeCycle
    if (state !== 'resumed') {
      logger.info(`前台来电提醒已跳过: lifecycleState=${state}`)
      // The callback needs `waiting` to be set, so it must not run during `onChange` itself. It
      // disowns the old listener before it retries, so waits don't pile up: if the state still
      // isn't 'resumed', `start` registers a new one.
      const waiting = this.own(
        this.#lifeCycle.onChange(() => {
          this.disown(waiting)
          this.start(caller, mediaMode)
        }),
      )
      return
    }
    const pulse = () => this.#vibrator.vibrate(pulseMs)
    pulse()
    this.every(pulseEveryMs, pulse)
    this.own(() => this.#vibrator.cancel())
    // This is owned before the ringtone begins to load, so closing halfway through the load still
    // releases the player.
    this.own(() => void this.#player.dispose().catch((error) => ignore('释放', error)))
    this.#ring(caller, mediaMode).catch((error) => ignore('启动', error))
  }

  async #ring(caller: string, mediaMode: CallMediaMode): Promise<void> {
    await this.#player.loadUrl(assetUrl(ringtone))
    // The service may have been closed during the load; without this check `play` would be called
    // on a player already disposed of.
    if (!this.isAlive) return
    logger.info(`前台来电铃声已启动: mediaMode=${mediaMode}, caller=${caller}`)
    await this.#player.play({ loops: true, volume })
  }
}

const ignore = (what: string, error: unknown) =>
  logger.warning(`前台来电铃声${what}失败，已忽略: error=${error}`)
