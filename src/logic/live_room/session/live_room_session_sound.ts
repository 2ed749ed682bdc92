/*
 * Takes the user into a room's audio channel and out again, turns what the audio engine reports
 * into session state, and runs the speaker and microphone switches. Entering builds a set of
 * helpers for the stay, subscribes them to events and then connects; until then, and after
 * leaving, calls that need the helpers do nothing. An engine event goes through the reducer first,
 * then to the connection, and last to the reactions here. Whether the user is in the channel is
 * kept apart from the helpers, because it outlives a single stay.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { EventStream } from '../../../lib_base/util/event_stream'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomRtcTokenPayload } from '../../../model/live_room/session/live_room_replies'
import type { LiveRoomRtcEvent } from '../../../model/live_room/session/live_room_rtc_event'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomRtcGateway } from '../../../service/live_room/live_room_rtc_gateway'
import type { LiveRoomSessionAudio } from '../live_room_session'
import { LiveRoomPublisherGrant } from './live_room_publisher_grant'
import { LiveRoomRtcChannel } from './live_room_rtc_channel'
import { LiveRoomRtcConnection } from './live_room_rtc_connection'
import { LiveRoomRtcSpeaking } from './live_room_rtc_speaking'
import type { LiveRoomSessionCore, LiveRoomStay } from './live_room_session_core'
import { LiveRoomSessionReducer } from './live_room_session_reducer'
import type { LiveRoomSessionServices } from './live_room_session_services'
import type { LiveRoomSessionSnapshots } from './live_room_session_snapshots'
import { rtcChannelOf } from './rtc_join_options_of'

/**
 * The keys are the names of the fields below, so that #switch can read and write the right one.
 * The name goes into logs; the failure text is handed to resolveErrorMessage.
 */
const switches = {
  isSpeakerEnabled: { name: '外放', failure: '切换外放状态失败' },
  isSelfMicrophoneMuted: { name: '本地麦克风', failure: '切换麦克风状态失败' },
} as const

/** What works on the sound of one stay. */
interface Line {
  /**
   * The channel is built with this same grant, so a token offered here is there when the channel
   * asks.
   */
  readonly grant: LiveRoomPublisherGrant
  readonly channel: LiveRoomRtcChannel
  readonly connection: LiveRoomRtcConnection
  /**
   * Gets the volume events only; the other kinds go to the connection.
   */
  readonly speaking: LiveRoomRtcSpeaking
}

/** The session's place in the room's audio channel, with the user's own switches. */
export class LiveRoomSessionSound implements LiveRoomSessionAudio {
  /**
   * Both streams belong to the session and not to a Line, so listeners needn't subscribe again
   * when the next stay builds new helpers.
   */
  readonly rtcSpeakingChanges = new EventStream<ReadonlySet<string>>()
  /**
   * Carries the state after network statistics, which #handle doesn't assign to core.state.
   */
  readonly rtcStatusChanges = new EventStream<LiveRoomSessionState>()
  /**
   * leave() sets both switches back to these starting values.
   */
  @reactive accessor isSelfMicrophoneMuted = false
  @reactive accessor isSpeakerEnabled = true
  /** The user is in the audio channel, which lasts from one stay to the next in the same room. */
  #isOn = false
  /**
   * Set by enter() and cleared by leave().
   */
  #line: Line | undefined
  /**
   * Calls off the refresh that #refreshSoon planned last.
   */
  #cancelRefresh: (() => void) | undefined
  readonly #rtc: LiveRoomRtcGateway | undefined

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly snapshots: LiveRoomSessionSnapshots,
    private readonly services: LiveRoomSessionServices,
    private readonly onKicked: () => void,
  ) {
    this.#rtc = services.rtc
  }

  /** Fails when the user gets no sound. */
  async enter(stay: LiveRoomStay, { enableRtcSync }: LiveRoomSessionSnapshot): Promise<void> {
    const { core, snapshots, services } = this
    const rtc = this.#rtc
    // A room without audio sync is treated as leaving, which also ends a channel still open from
    // before and resets the switches.
    if (!rtc || !enableRtcSync) return this.leave()
    // An engine that is in the channel already keeps its token, and nobody knows what that still allows.
    const takesToken = !this.#isOn
    // Set only after takesToken has read the old value, and before connecting, so that leave()
    // still tells the engine when connecting fails halfway.
    this.#isOn = true
    const grant = new LiveRoomPublisherGrant(core, rtc, services.api)
    const channel = stay.own(new LiveRoomRtcChannel(core, rtc, grant, this))
    const connection = stay.own(new LiveRoomRtcConnection(core, rtc, channel, snapshots))
    const speaking = stay.own(new LiveRoomRtcSpeaking(core, this, this.rtcSpeakingChanges))
    const line = { grant, channel, connection, speaking }
    this.#line = line
    // Subscribed before connecting, so that events during the join are heard. The listener holds
    // on to its own line and doesn't look up #line, which a later stay may have replaced.
    stay.listen(rtc.events, (event) => this.#handle(event, stay, line))
    if (services.im) {
      stay.listen(services.im.connectionStatusStream, (status) => connection.handleImStatus(status))
    }
    // Has to be settled before connect() is called.
    channel.takeToken(takesToken)
    // Awaited, so that a failure to connect reaches the caller.
    await connection.connect()
  }

  async leave(): Promise<void> {
    // Dropped before the wait below, so that calls arriving while the engine leaves find no
    // helpers to work with.
    this.#line = undefined
    this.isSelfMicrophoneMuted = false
    this.isSpeakerEnabled = true
    if (!this.#isOn) return
    // Cleared before the wait, so a second leave() in the meantime doesn't call the engine again.
    this.#isOn = false
    await this.#rtc?.leave()
  }

  /** A seat has come with the right to speak. */
  speakWith(token: LiveRoomRtcTokenPayload): void {
    // Offered first, so that the grant already holds the token when the channel asks for it in the
    // next step.
    this.#line?.grant.offer(token)
    void this.#line?.channel.askForGrant()
  }

  #handle(event: LiveRoomRtcEvent, stay: LiveRoomStay, line: Line): void {
    const { core } = this
    const { snapshot } = core
    // Drops events that name another channel than the current snapshot's, such as late ones from a
    // room just left.
    if (!snapshot || event.rtcRoomId !== rtcChannelOf(snapshot)) return
    // Volume goes straight to the speaking helper and never touches the session state or its time
    // stamp.
    if (event.kind === 'liveMixMemberAudioVolume') {
      line.speaking.hear(event)
      return
    }
    const next = LiveRoomSessionReducer.applyRtcEvent(core.state, event, core.clock.now())
    if (event.kind === 'networkStats') {
      // Statistics take a way of their own: the state goes to keepQuiet and out on
      // rtcStatusChanges, where other events assign core.state.
      core.keepQuiet(next)
      this.rtcStatusChanges.emit(next)
    } else core.state = next
    // Runs after the state has been updated, so the connection already sees, for instance, a phase
    // of 'failed'.
    line.connection.handle(event)
    switch (event.kind) {
      case 'tokenWillExpire':
      case 'tokenRequested':
        void line.grant.renewToken()
        break
      case 'remoteFirstFrame':
        this.#keepQuiet()
        break
      case 'kicked':
        // The connection gives up before onKicked tells the session.
        line.connection.giveUp()
        this.onKicked()
        break
      case 'microphoneFailed':
        // The field is set directly and not through #switch: the engine has reported the failure
        // itself, so only what is shown must follow.
        this.isSelfMicrophoneMuted = true
        AppToast.show(event.displayMessage)
        break
      case 'remoteUserJoined':
      case 'remoteUserOffline':
        this.#refreshSoon(stay)
    }
  }

  /** An engine that has just come into the channel, such as after trouble, is loud. */
  #keepQuiet(): void {
    if (this.isSpeakerEnabled) return
    // When the engine refuses, the switch goes back to on, to match what is heard.
    this.#rtc?.setSpeakerEnabled(false).catch(() => {
      this.isSpeakerEnabled = true
    })
  }

  /** Several people may come and go at once. */
  #refreshSoon(stay: LiveRoomStay): void {
    // Each arrival or departure starts the wait anew: events at 0, 500 and 1000 ms lead to one
    // refresh, at 1800 ms.
    this.#cancelRefresh?.()
    this.#cancelRefresh = stay.after(800, () => void this.snapshots.refresh())
  }

  // What `LiveRoomSessionAudio` offers

  async ensurePublisherRtcGrantAndSync(): Promise<void> {
    await this.#line?.channel.askForGrant()
  }

  async recoverRtcAfterAppResumed(): Promise<LiveRoomSessionState> {
    // The state is read after the wait, so the caller gets the outcome. Without a line it is
    // simply the present state.
    await this.#line?.connection.recoverAfterResume()
    return this.core.state
  }

  async retryRtcRecovery(): Promise<LiveRoomSessionState> {
    await this.#line?.connection.recoverNow('manual_retry')
    return this.core.state
  }

  setSpeakerEnabled(enabled: boolean): Promise<boolean> {
    return this.#switch('isSpeakerEnabled', enabled, (rtc) => rtc.setSpeakerEnabled(enabled))
  }

  setSelfMicrophoneMuted(muted: boolean): Promise<boolean> {
    // switchMicrophone gets no value: by then #switch has set isSelfMicrophoneMuted on this
    // object, which the channel was built with. Without a line nothing is run and the switch
    // counts as done.
    return this.#switch('isSelfMicrophoneMuted', muted, async () => this.#line?.channel.switchMicrophone())
  }

  syncLocalSelfMicrophoneMuted(muted: boolean, reason: string): void {
    if (this.isSelfMicrophoneMuted === muted) return
    // Changes only what is shown; neither the channel nor the engine is told.
    this.isSelfMicrophoneMuted = muted
    const about = `roomId=${this.core.state.roomId} muted=${muted} source=${reason}`
    logger.info(`语音厅本地麦克风展示态同步: ${about}`)
  }

  /** Shows at once, and goes back when it fails. */
  async #switch(
    which: keyof typeof switches,
    value: boolean,
    run: (rtc: LiveRoomRtcGateway) => Promise<void>,
  ): Promise<boolean> {
    const { core } = this
    // Remembered before the wait, to tell afterwards whether the user is still in the same stay.
    const { stay } = core
    const { name, failure } = switches[which]
    const before = this[which]
    this[which] = value
    if (!this.#rtc) {
      // Without an audio channel nothing is heard anyway.
      logger.info(`语音厅${name}切换已忽略: rtcGateway 不存在`)
      // The new value stays and counts as a success.
      return true
    }
    try {
      await run(this.#rtc)
      // Who isn't let in has still to read why.
      if (stay.isCurrent) core.change({ lastErrorMessage: '' })
      return true
    } catch (error) {
      logger.error(`语音厅${name}切换失败`, { error })
      // A switch that failed doesn't matter in the next room.
      if (!stay.isCurrent) return true
      // Turning the speaker off, for example, shows false at once; if the engine fails, it shows
      // true again and the caller gets false.
      this[which] = before
      core.change({ lastErrorMessage: resolveErrorMessage(error, failure) })
      return false
    }
  }
}
