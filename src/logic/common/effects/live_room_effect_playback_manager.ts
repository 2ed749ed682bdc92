import { untracked } from '@preact/signals'
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { fingerprint } from '../../../lib_base/net/request_id'
import type { EffectResourceFormat } from '../../../model/media/effect_resource'
import type { LiveRoomEffectResource } from '../../../model/media/live_room_effect'
import type { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import type { Clock } from '../../../platform/clock/clock'
import type { AppVideoPlayerSession } from '../../../service/media/video/app_video_player_session'
import {
  AppVideoPlayerSessionPool,
  videoKeyOf,
} from '../../../service/media/video/app_video_player_session_pool'

/** What draws an effect. */
export type LiveRoomEffectPlaybackChannel = 'image' | 'video' | 'vapVideo' | 'svga' | 'fallback'

export interface LiveRoomEffectPlaybackState {
  readonly itemId: string
  readonly resource: LiveRoomEffectResource
  readonly channel: LiveRoomEffectPlaybackChannel
  /** The playback of a video, once it plays. */
  readonly session?: AppVideoPlayerSession
}

const channels: Readonly<Record<EffectResourceFormat, LiveRoomEffectPlaybackChannel>> = {
  vapMp4: 'vapVideo',
  svga: 'svga',
  mp4: 'video',
  image: 'image',
  webp: 'image',
  gif: 'image',
  lottie: 'fallback',
  unknown: 'fallback',
}

/** A player that never tells of its end holds the others up for this long. */
const longestMs = 18_000

type Videos = Pick<AppVideoPlayerSessionPool, 'acquire' | 'release' | 'dispose'>

export interface LiveRoomEffectPlaybackOptions {
  /** How long an effect may take to start. */
  readonly prepareTimeoutMs: number
  /** Hears of each effect that ended by itself, failed or didn't start; not of one that was stopped or replaced. */
  readonly onCompleted: (itemId: string) => void
  readonly clock?: Clock
  readonly videos?: Videos
}

/** Plays one effect at a time. Its surface draws the state, and passes on what the players report. */
export class LiveRoomEffectPlaybackManager extends Lifetime {
  /** Undefined while nothing plays. */
  @reactive accessor state: LiveRoomEffectPlaybackState | undefined
  readonly #options: LiveRoomEffectPlaybackOptions
  readonly #videos: Videos
  #startedAt = 0
  #cancelEnd = () => {}
  #cancelPrepare: (() => void) | undefined
  #unbindVideo = () => {}

  constructor(options: LiveRoomEffectPlaybackOptions) {
    super(options.clock)
    this.#options = options
    this.#videos = options.videos ?? new AppVideoPlayerSessionPool({ clock: options.clock })
    this.own(() => void this.#videos.dispose())
  }

  get prepareTimeoutMs(): number {
    return this.#options.prepareTimeoutMs
  }

  /** An effect that has become too old before anybody could see it ends at once. */
  playItem(item: LiveRoomEffectOverlayItem): void {
    this.stop()
    const { displayDurationMs, id, primaryResource: resource, waitsForManagedPlaybackCompletion } = item
    if (!resource.isValid) return
    if (item.isExpiredAt(this.clock.now())) {
      this.#options.onCompleted(id)
      return
    }
    const channel = channels[resource.format]
    this.state = { itemId: id, resource, channel }
    const { prepareTimeoutMs } = this
    this.#startedAt = this.clock.elapsed()
    logger.info(`${this.#stage('start')} timeoutMs=${prepareTimeoutMs}`)
    const limitMs = waitsForManagedPlaybackCompletion ? longestMs : 0
    this.#cancelEnd = this.after(Math.max(displayDurationMs, limitMs), () => this.complete(id))
    if (!waitsForManagedPlaybackCompletion) return
    this.#cancelPrepare = this.after(prepareTimeoutMs, () => {
      logger.warning(`${this.#stage('timeout')} ${this.#elapsed}`)
      this.complete(id)
    })
    if (channel === 'video') void this.#playVideo(this.state)
  }

  /** Ends the effect without a call of `onCompleted`. */
  stop(): void {
    this.#cancelEnd()
    this.#cancelPrepare?.()
    this.#unbindVideo()
    const { channel, resource } = this.state ?? {}
    this.state = undefined
    if (resource && channel === 'video') this.#videos.release(resource)
  }

  // What the players report. Each does nothing when another effect plays by now.

  /** The player has come to its end, or has failed. */
  complete(itemId: string): void {
    if (this.state?.itemId !== itemId) return
    this.stop()
    this.#options.onCompleted(itemId)
  }

  handleReady(itemId: string): void {
    if (this.state?.itemId === itemId) logger.info(`${this.#stage('ready')} ${this.#elapsed}`)
  }

  handleFirstFrame(itemId: string): void {
    if (this.state?.itemId !== itemId) return
    logger.info(`${this.#stage('firstFrame')} ${this.#elapsed}`)
    this.#cancelPrepare?.()
  }

  async #playVideo(state: LiveRoomEffectPlaybackState): Promise<void> {
    const { itemId, resource } = state
    const session = await this.#videos.acquire(resource)
    if (this.state !== state) {
      // The same video may be on its way for the next effect.
      const next = this.state?.resource
      if (!next || videoKeyOf(next) !== videoKeyOf(resource)) this.#videos.release(resource)
      return
    }
    this.state = { ...state, session }
    this.#cancelPrepare?.()
    const unbind = this.effect(() => {
      const { durationMs, hasError, positionMs } = session.state
      const isOver = hasError || (durationMs > 0 && positionMs >= durationMs)
      if (isOver) untracked(() => this.complete(itemId))
    })
    if (this.state?.itemId === itemId) this.#unbindVideo = unbind
    else unbind()
  }

  #stage(stage: 'start' | 'ready' | 'firstFrame' | 'timeout'): string {
    const { channel, itemId = '' } = this.state ?? {}
    const tag = Number.parseInt(fingerprint(itemId), 36).toString(16)
    return `房间特效准备阶段: stage=${stage} channel=${channel} itemTag=${tag}`
  }

  get #elapsed(): string {
    return `elapsedMs=${Math.round(this.clock.elapsed() - this.#startedAt)}`
  }
}
