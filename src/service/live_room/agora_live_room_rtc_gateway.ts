/*
 * Runs the voice engine for a live room: prepares it, joins and leaves channels, sets role and
 * microphone, and passes on its reports as events. Calls that change the engine queue up in
 * `#turns`, and those that a leave can cancel remember the signal of `#stay` from the moment they
 * were called. `leave` aborts that signal and puts a new one in place, so earlier calls give up
 * while later ones go ahead after the release. The engine's callbacks, not the return of
 * `joinChannel`, decide when a channel counts as joined.
 */
import { AppConfigManager } from '../../config/app_config_manager'
import { TimeoutError } from '../../lib_base/controller/time_limit'
import { errorDetails } from '../../lib_base/log/error_details'
import { logger } from '../../lib_base/log/x_log'
import { type Attempt, Attempts } from '../../lib_base/util/attempts'
import { EventStream } from '../../lib_base/util/event_stream'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { Turns } from '../../lib_base/util/turns'
import { untilAborted } from '../../lib_base/util/until_aborted'
import type { LiveRoomRtcEvent } from '../../model/live_room/session/live_room_rtc_event'
import type { LiveRoomRtcJoinOptions } from '../../model/live_room/session/live_room_rtc_join_options'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { outsideServices } from '../../platform/outside_services'
import { type RtcEngine, type RtcEngineEventHandler, RtcError } from '../../platform/rtc/rtc_engine'
import { AgoraRtcEnginePluginAdapter } from './agora_rtc_engine_plugin_adapter'
import { LiveRoomRtcGateway } from './live_room_rtc_gateway'
import { liveRoomRtcHandler } from './live_room_rtc_handler'
import { describePart, type LiveRoomRtcPart, partOf } from './live_room_rtc_part'

/**
 * Counted from the moment the channel is about to be joined, so time spent on preparing the engine
 * doesn't use it up.
 */
const JOIN_LIMIT_MS = 12_000

interface Collaborators {
  readonly config?: { readonly cachedConfig?: { readonly agoraAppId: string } }
  readonly createEngine?: () => Promise<RtcEngine>
  readonly clock?: Clock
}

/** A join that the engine hasn't confirmed yet. */
interface PendingJoin {
  readonly channelId: string
  readonly succeed: () => void
  readonly fail: (error: Error) => void
}

export class AgoraLiveRoomRtcGateway extends LiveRoomRtcGateway {
  readonly events = new EventStream<LiveRoomRtcEvent>()
  readonly #config
  readonly #adapter
  readonly #clock
  readonly #preparing = new SingleFlight<void, AbortSignal>()
  /** Calls that change the engine run one after another, so that no two of them wait for each other. */
  readonly #turns = new Turns()
  /**
   * Set from the first `leave` until its release has ended; further leaves in that time share it.
   */
  #leaving: Promise<void> | undefined
  /** Ends with the next `leave`, and with it everything called before. */
  #stay = new AbortController()
  /** Callbacks of an engine that has been replaced or released count no more. */
  readonly #engines = new Attempts()
  /**
   * The app id that the present engine was made for; empty while none is ready.
   */
  #preparedAppId = ''
  /**
   * Empty while in no channel. Set by the engine's confirmation and cleared when it leaves or is
   * dropped.
   */
  #joinedChannelId = ''
  #joining: PendingJoin | undefined
  /**
   * Whether the microphone track is published. Without it `setMicrophoneMuted` has nothing to do.
   */
  #isPublishing = false
  /** The call that unmutes fails with the microphone, so no event has to tell of that. */
  #isUnmuting = false
  #uid = 0

  constructor({
    config = AppConfigManager.instance,
    createEngine = outsideServices.createRtcEngine,
    clock = systemClock,
  }: Collaborators = {}) {
    super()
    this.#config = config
    this.#adapter = new AgoraRtcEnginePluginAdapter(createEngine)
    this.#clock = clock
  }

  async prepare(): Promise<void> {
    // During a leave the app id may still be set although the engine is about to go, so the
    // shortcut doesn't hold then.
    if (this.#preparedAppId !== '' && !this.#leaving) return
    const { signal } = this.#stay
    const work = async () => {
      const appId = this.#configuredAppId
      // Checked again inside the turn, since a leave or a join may have run while this call
      // waited. A missing app id is no error here; `join` reports it.
      if (signal.aborted || appId === '' || this.#preparedAppId !== '') return
      await this.#ensurePrepared(appId)
    }
    await this.#preparing.run(() => this.#turns.run(work), signal)
  }

  join(options: LiveRoomRtcJoinOptions): Promise<void> {
    const { signal } = this.#stay
    // The caller hears of a leave at once, even if its turn hasn't come. The queued work still
    // runs later, and stops at the first check in `#join`.
    return untilAborted(
      this.#turns.run(() => this.#join(options, signal)),
      signal,
    )
  }

  sync(options: LiveRoomRtcJoinOptions): Promise<void> {
    const { signal } = this.#stay
    return this.#turns.run(async () => {
      if (signal.aborted || this.#joinedChannelId === '') return
      // Calls `#join` directly, as this already is a turn. The public `join` would queue behind
      // it, and the two would wait for each other.
      if (this.#joinedChannelId !== options.resolvedChannelId) return this.#join(options, signal)
      const part = partOf(options)
      await this.#takePart(part)
      logger.info(`语音房声网 RTC 同步媒体状态: ${describePart(options, part)}`)
    })
  }

  leave(): Promise<void> {
    const cancelled = new Error('声网 RTC 入会已被离房操作取消')
    // Has to come first: a pending join holds the turn that the release below needs, and would
    // otherwise keep it until the time limit.
    this.#joining?.fail(cancelled)
    this.#stay.abort(cancelled)
    // Calls made from now on belong to the next stay and aren't cancelled by this leave.
    this.#stay = new AbortController()
    // With leave, join, leave in one go, the second leave shares the first release. The join
    // between them is queued behind it, finds its signal aborted and starts nothing.
    this.#leaving ??= this.#turns.run(async () => {
      try {
        await this.#release()
      } finally {
        this.#leaving = undefined
      }
    })
    return this.#leaving
  }

  async renewToken(token: string): Promise<void> {
    const trimmed = token.trim()
    // A blank token, or one that comes while no channel is joined, is ignored.
    if (trimmed !== '' && this.#joinedChannelId !== '') await this.#adapter.engine.renewToken(trimmed)
  }

  async setSpeakerEnabled(enabled: boolean): Promise<void> {
    await this.#adapter.engine.setEnableSpeakerphone(enabled)
  }

  async setMicrophoneMuted(muted: boolean): Promise<void> {
    const { signal } = this.#stay
    // Tells whether there is a published microphone in a stay that still lasts. If not, the user
    // isn't asked for it below.
    const isPublishing = await this.#turns.run(async () => {
      if (signal.aborted || this.#joinedChannelId === '' || !this.#isPublishing) return false
      await this.#applyLocalAudio(!muted)
      return true
    })
    // Outside the turn: the system may be asking the user, and leaving doesn't wait for the answer.
    if (!isPublishing || muted) return
    // Set only around the wait, so a device failure at another time is still reported as an event.
    this.#isUnmuting = true
    try {
      await this.#adapter.engine.microphoneReady()
    } catch (error) {
      // The microphone would otherwise open by itself later, when the user takes it to be off.
      await this.setMicrophoneMuted(true)
      throw error
    } finally {
      this.#isUnmuting = false
    }
  }

  get #configuredAppId(): string {
    // Read anew on each use, so a configuration that arrives after the gateway was made still
    // counts.
    return this.#config.cachedConfig?.agoraAppId.trim() ?? ''
  }

  async #ensurePrepared(appId: string): Promise<void> {
    if (this.#preparedAppId === appId) return
    // An engine belongs to one app id, so another id needs a new engine.
    if (this.#preparedAppId !== '') await this.#release()
    const startedAt = this.#clock.elapsed()
    const elapsed = () => `elapsedMs=${Math.round(this.#clock.elapsed() - startedAt)}`
    logger.info(`语音房声网 RTC 准备开始: appIdConfigured=${appId !== ''}`)
    try {
      // `begin` gives the new engine its own attempt, which `#release` cancels to silence the
      // handler.
      await this.#adapter.initialize(appId, this.#handlerOf(this.#engines.begin()))
      await this.#adapter.engine.enableAudio()
      // Set only after both steps have succeeded, so a failed preparation is tried again by the
      // next call.
      this.#preparedAppId = appId
      logger.info(`语音房声网 RTC 准备完成: ${elapsed()}`)
    } catch (error) {
      logger.warning(`语音房声网 RTC 准备失败: ${elapsed()} ${errorDetails(error)}`)
      // Trying again can't help in an unsupported browser, so the user gets a text that says so.
      // Other errors pass unchanged.
      const isForGood = error instanceof RtcError && error.kind === 'unsupported'
      throw isForGood ? new Error('此浏览器不支持语音，文字和礼物不受影响') : error
    }
  }

  async #join(options: LiveRoomRtcJoinOptions, signal: AbortSignal): Promise<void> {
    // Stops a join that was cancelled while it waited for its turn.
    signal.throwIfAborted()
    // The app id in the options wins over the configured one.
    const appId = options.appId.trim() || this.#configuredAppId
    if (appId === '') throw new Error('声网 RTC appId 未配置')
    const [channelId, uid, token] = [options.resolvedChannelId, options.resolvedUid, options.token.trim()]
    if (channelId === '' || uid <= 0 || token === '') throw new Error('语音房音频参数缺失')
    // Changing channels drops the whole engine, and `#ensurePrepared` then makes a new one.
    if (this.#joinedChannelId !== '' && this.#joinedChannelId !== channelId) await this.#release()
    await this.#ensurePrepared(appId)
    // Preparing takes time, and a leave may have come meanwhile.
    signal.throwIfAborted()
    // Stored ahead of the engine calls, because the reports they cause are attributed with it.
    this.#uid = uid
    const part = partOf(options)
    if (this.#joinedChannelId === channelId) return this.#takePart(part)
    logger.info(`语音房声网 RTC 入房: ${describePart(options, part)}`)
    try {
      const { engine } = this.#adapter
      await engine.setClientRole(part.media.clientRoleType)
      await engine.enableLocalAudio(part.hasLocalAudio)
      // Last check before the pending join exists. From then on a leave ends the wait through
      // `#joining`.
      signal.throwIfAborted()
      // Made before `joinChannel` is called, so that a confirmation arriving before that call
      // returns isn't missed.
      const confirmed = this.#confirmation(channelId)
      await Promise.all([engine.joinChannel({ token, channelId, uid, options: part.media }), confirmed])
      await engine.muteLocalAudioStream(!part.hasLocalAudio)
      this.#isPublishing = part.media.publishMicrophoneTrack
    } catch (error) {
      // If `joinChannel` itself failed, the confirmation is still pending, and this stops its
      // timer. If the confirmation failed, it has already been cleared and nothing happens.
      this.#joining?.fail(error as Error)
      // A failing release is only logged, so that the caller gets the reason why the join failed.
      await this.#release().catch((failure) => {
        logger.warning(`语音房声网 RTC 入房失败后释放引擎异常: channel=${channelId} ${errorDetails(failure)}`)
      })
      throw error
    }
  }

  /** Settles when the engine confirms the join, refuses it or takes too long. */
  #confirmation(channelId: string): Promise<void> {
    return new Promise((resolve, reject) => {
      const end = (settle: () => void) => {
        cancel()
        // Only clears its own entry, so that a late end can't remove a newer pending join.
        if (this.#joining === pending) this.#joining = undefined
        settle()
      }
      const pending: PendingJoin = {
        channelId,
        succeed: () => end(resolve),
        fail: (error) => end(() => reject(error)),
      }
      const cancel = this.#clock.after(JOIN_LIMIT_MS, () =>
        pending.fail(new TimeoutError('声网 RTC 入会成功回调超时')),
      )
      this.#joining = pending
    })
  }

  async #takePart(part: LiveRoomRtcPart): Promise<void> {
    const { engine } = this.#adapter
    await engine.setClientRole(part.media.clientRoleType)
    await engine.updateChannelMediaOptions(part.media)
    await this.#applyLocalAudio(part.hasLocalAudio)
    // Set last, so it keeps its former value when one of the engine calls fails.
    this.#isPublishing = part.media.publishMicrophoneTrack
  }

  async #applyLocalAudio(enabled: boolean): Promise<void> {
    const { engine } = this.#adapter
    // Opening starts the capture and then unmutes; closing mutes and then stops the capture. The
    // stream is thus muted whenever the capture is switched off.
    if (enabled) await engine.enableLocalAudio(true)
    await engine.muteLocalAudioStream(!enabled)
    if (!enabled) await engine.enableLocalAudio(false)
  }

  async #release(): Promise<void> {
    // Comes first, so the engine's reports about its own leaving no longer reach the handler.
    this.#engines.cancel()
    try {
      if (this.#joinedChannelId !== '') await this.#adapter.engine.leaveChannel()
    } catch (error) {
      // The engine goes even when leaving failed. A second failure is swallowed so that the first
      // one is passed on.
      await this.#dropEngine().catch(() => {})
      throw error
    }
    await this.#dropEngine()
  }

  async #dropEngine(): Promise<void> {
    try {
      await this.#adapter.release()
    } finally {
      // Reset even when the release fails, so the next join starts afresh instead of trusting the
      // old engine's state.
      this.#preparedAppId = ''
      this.#joinedChannelId = ''
      this.#isPublishing = false
      this.#uid = 0
    }
  }

  #handlerOf(attempt: Attempt): RtcEngineEventHandler {
    // Channel and uid are read at the time of a report, not when the handler is made, as both
    // change later. Listeners run in a microtask, after the callback has finished.
    const events = liveRoomRtcHandler(
      () => ({ channelId: this.#joinedChannelId, uid: this.#uid }),
      this.#clock,
      (event) => queueMicrotask(() => this.events.emit(event)),
    )
    const handler: RtcEngineEventHandler = {
      ...events,
      onJoinChannelSuccess: (connection, elapsedMs) => {
        // A confirmation without a channel is taken to be about the pending join; one that names
        // another channel doesn't complete it.
        const channelId = connection.channelId || this.#joining?.channelId
        if (this.#joining && channelId === this.#joining.channelId) {
          // Set before the join succeeds and the event is made, since both go on with the joined
          // channel.
          this.#joinedChannelId = channelId
          this.#joining.succeed()
        }
        void this.#configureJoinedAudio(connection.channelId)
        events.onJoinChannelSuccess?.(connection, elapsedMs)
      },
      onError: (error) => {
        // Outside a join there is nothing to fail, and the error is only passed on as an event.
        this.#joining?.fail(new Error(`声网 RTC 入会失败: ${error.kind}`))
        events.onError?.(error)
      },
      onDeviceFailed: (connection, error) => {
        if (this.#isUnmuting) return
        // Not awaited, as muting has to wait for its turn and the engine's callback can't.
        void this.setMicrophoneMuted(true)
        events.onDeviceFailed?.(connection, error)
      },
      onLeaveChannel: () => {
        this.#joining?.fail(new Error('声网 RTC 在入会确认前已离开频道'))
        this.#joinedChannelId = ''
      },
    }
    return new Proxy(handler, {
      // Checked at each lookup, so the callbacks vanish the moment the attempt is cancelled. The
      // engine therefore has to look them up per report and cope with `undefined`.
      get: (all, name) => (attempt.isCurrent ? Reflect.get(all, name) : undefined),
    })
  }

  /** Good to have, but the user stays in the room without it. */
  async #configureJoinedAudio(channelId: string): Promise<void> {
    const steps: Record<string, (engine: RtcEngine) => Promise<void>> = {
      setEnableSpeakerphone: (engine) => engine.setEnableSpeakerphone(true),
      enableAudioVolumeIndication: (engine) =>
        engine.enableAudioVolumeIndication({ intervalMs: 300, smooth: 3, reportVad: true }),
    }
    for (const [label, run] of Object.entries(steps)) {
      // Caught per step, so the volume reports are still switched on when the speakerphone call
      // fails.
      try {
        await run(this.#adapter.engine)
      } catch (error) {
        const about = `channel=${channelId} label=${label} ${errorDetails(error)}`
        logger.warning(`语音房声网 RTC 非关键音频配置失败，继续留在房间: ${about}`)
      }
    }
  }
}
