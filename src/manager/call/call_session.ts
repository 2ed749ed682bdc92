import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { errorToastText } from '../../lib_base/net/exception_handle'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { AgoraCallTokenResp } from '../../model/call/agora_call_token_resp'
import { type CallDisconnectReason, callEndings } from '../../model/call/call_disconnect_reason'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'
import type { CallSessionInfo, CallSessionPhase } from '../../model/call/call_session_info'
import {
  CallSignalContent,
  type CallSignalType,
  callSignalEndings,
} from '../../model/call/call_signal_content'
import { ImCallMessageContent } from '../../model/im/im_call_message_content'
import { ImChatProfile } from '../../model/im/im_chat_profile'
import type { Clock } from '../../platform/clock/clock'
import type { DefaultCallForegroundAlertService } from '../../service/call/call_foreground_alert_service'
import type { CallRtcTokenGateway } from '../../service/call/call_rtc_token_gateway'
import type { ImProfileStore } from '../../service/im/im_profile_store'
import type { AppPermissionService } from '../../service/permission/app_permission_service'
import { CallMedia, type CreateCallRtc } from './call_media'
import { isOwnReason, ownEndings } from './call_own_endings'
import type { CallSignals } from './call_signals'
import { CallWindow, type CallWindowParts } from './call_window'

/** How long who has answered waits for the other one in the channel. */
const connectLimitMs = 30_000
/** How long a call rings. The phone that is called waits a little longer, so that the caller's last word can arrive. */
const ringLimitMs = { outgoing: 60_000, incoming: 70_000 }

export interface CallSessionParts extends CallWindowParts {
  readonly clock: Clock
  readonly signals: CallSignals
  readonly tokens: Pick<CallRtcTokenGateway, 'issueCallToken'>
  readonly permissions: Pick<AppPermissionService, 'request'>
  readonly profiles: Pick<ImProfileStore, 'getCachedProfile' | 'getSingleProfile'>
  readonly createRtc: CreateCallRtc
  /** Whether this browser can call at all. */
  readonly canCall: () => boolean
  readonly createAlert: () => Pick<DefaultCallForegroundAlertService, 'start' | 'close'>
}

export interface CallSessionOptions {
  readonly callId: string
  readonly mediaMode: CallMediaMode
  readonly selfUserId: string
  readonly peerUserId: string
  readonly profile?: ImChatProfile
  /** What the invitation says; the user is the one who is called. */
  readonly invitation?: CallSessionInfo
}

/**
 * One call, from the first tap or the invitation to its end. With it everything ends that it has: the microphone, the
 * ringing, the page.
 */
export class CallSession extends Lifetime {
  @reactive accessor phase: CallSessionPhase
  /** The invitation is on its way to the other one. */
  @reactive accessor isInviteSent = false
  /** The other one has accepted the invitation. */
  @reactive accessor isRemoteRinging = false
  @reactive accessor durationSeconds = 0
  /** Undefined until it is known who that is. */
  @reactive accessor peerProfile: ImChatProfile | undefined
  readonly callId: string
  readonly mediaMode: CallMediaMode
  readonly peerUserId: string
  readonly media: CallMedia
  readonly window: CallWindow
  readonly #selfUserId: string
  readonly #parts: CallSessionParts
  /** Undefined until the other one may know of the call. */
  #info: CallSessionInfo | undefined
  #connectedAt: number | undefined
  #alert: { close(): void } | undefined
  readonly #answers = new SingleFlight<boolean>()

  constructor(options: CallSessionOptions, parts: CallSessionParts) {
    super(parts.clock)
    const { callId, invitation, mediaMode, peerUserId, profile, selfUserId } = options
    this.callId = callId
    this.mediaMode = mediaMode
    this.peerUserId = peerUserId
    this.#selfUserId = selfUserId
    this.#parts = parts
    this.#info = invitation
    this.phase = invitation ? 'incoming' : 'outgoing'
    this.peerProfile =
      (profile?.userId === peerUserId ? profile : undefined) ?? parts.profiles.getCachedProfile(peerUserId)
    this.window = this.own(new CallWindow(this, parts))
    this.media = this.own(
      new CallMedia(mediaMode, parts.createRtc, {
        onConnected: () => this.#begin(),
        // Who has lost the line may not have heard that they were answered, and would go on calling.
        onDisconnected: (isLineLost) => void this.#settle('remoteHangup', isLineLost ? 'end' : undefined),
        onError: (code) => this.#fail(new Error(`通话异常(code=${code})`), '通话发生异常，请稍后重试'),
      }),
    )
    void this.#refreshPeerProfile()
  }

  get displayName(): string {
    return this.peerProfile?.displayName ?? this.peerUserId
  }

  async #refreshPeerProfile(): Promise<void> {
    const profile = await this.#parts.profiles.getSingleProfile(this.peerUserId).catch(() => undefined)
    if (profile?.userId === this.peerUserId) this.peerProfile = profile
    else this.peerProfile ??= ImChatProfile.standIn(this.peerUserId)
  }

  get #about(): string {
    return `phase=${this.phase}, peerUserId=${this.peerUserId}, callId=${this.callId}`
  }

  // The way into the call

  async isPermitted(): Promise<boolean> {
    if (!this.#parts.canCall()) {
      AppToast.show('此浏览器不支持通话')
      return false
    }
    const scenario = this.mediaMode === 'video' ? 'callVideo' : 'callAudio'
    return (await this.#parts.permissions.request(scenario)) === 'granted'
  }

  /** True once the other one is invited and the user is in the channel. */
  place(): Promise<boolean> {
    const invite = async (info: CallSessionInfo) => {
      // Without a message: the user reads the fallback, not the service's reason.
      if (!(await this.#send('invite', info))) throw new Error()
      this.isInviteSent = true
    }
    this.after(ringLimitMs.outgoing, () => this.isRemoteRinging || this.#giveUp())
    return this.#enter(invite, `${this.mediaMode === 'video' ? '视频' : '语音'}通话发起失败，请稍后重试`)
  }

  /** Nobody has come to the phone. */
  #giveUp(): void {
    if (this.phase === 'outgoing') void this.#settle('remoteNoAnswer', 'cancel')
  }

  /** Rings until somebody answers, or the caller gives up or has gone without a word. */
  ring(): void {
    const alert = this.own(this.#parts.createAlert())
    this.#alert = alert
    alert.start(this.displayName, this.mediaMode)
    this.after(ringLimitMs.incoming, () => this.phase === 'incoming' && void this.#settle('remoteCancel'))
  }

  /** A second tap changes nothing. Without the permission the call goes on waiting, though not ringing. */
  answer = (): Promise<boolean> =>
    this.#answers.run(async () => {
      if (this.phase !== 'incoming') return false
      this.disown(this.#alert)
      if (!(await this.isPermitted()) || !this.isAlive) return false
      this.phase = 'connecting'
      this.after(connectLimitMs, () => {
        if (this.phase === 'connecting') this.#fail(new Error(callEndings.networkError.text), '')
      })
      return this.#enter((info) => this.#send('accept', info), '接听失败，请稍后重试')
    })

  async #enter(announce: (info: CallSessionInfo) => Promise<unknown>, fallback: string): Promise<boolean> {
    const { signals, tokens } = this.#parts
    try {
      await signals.ensureReady()
      if (!this.isAlive) return false
      const token = await tokens.issueCallToken(this.mediaMode, this.peerUserId, this.#info?.channelId)
      if (!this.isAlive) return false
      const info = this.#infoOf(token)
      this.#info = info
      await announce(info)
      if (!this.isAlive) return false
      await this.media.join(info)
    } catch (error) {
      this.#fail(error, fallback)
    }
    return this.isAlive
  }

  /** The channel stays the one of the invitation. */
  #infoOf(token: AgoraCallTokenResp): CallSessionInfo {
    const { callId, mediaMode, peerUserId } = this
    return {
      callId,
      mediaMode,
      isCaller: this.#info === undefined,
      channelId: this.#info?.channelId ?? token.agoraChannelId,
      agoraAppId: this.#info?.agoraAppId ?? token.agoraAppId,
      token: token.agoraRtcToken,
      local: { userId: this.#selfUserId, agoraUid: token.agoraUid },
      peer: { userId: peerUserId, agoraUid: token.peerAgoraUid },
    }
  }

  #send(type: CallSignalType, info: CallSessionInfo): Promise<boolean> {
    return this.#parts.signals.send(CallSignalContent.of(info, type, this.clock.now()))
  }

  /** The other one is in the channel. */
  #begin(): void {
    if (this.#connectedAt !== undefined) return
    const startedAt = this.clock.elapsed()
    this.#connectedAt = startedAt
    logger.info(`call connected: ${this.#about}, mediaMode=${this.mediaMode}`)
    this.phase = 'connected'
    this.every(1_000, () => {
      this.durationSeconds = this.#secondsSince(startedAt)
    })
  }

  #secondsSince = (start: number) => Math.floor((this.clock.elapsed() - start) / 1_000)

  // The way out

  /** What the other one's app says after the invitation. */
  receive(type: CallSignalType): void {
    // Another of their phones may still have rung. Who ends a talk leaves the channel, too.
    if (this.phase === 'connected' && (type === 'reject' || type === 'busy')) return
    const reason = callSignalEndings[type]
    if (reason) void this.#settle(reason)
    else if (type === 'accept' && this.phase === 'outgoing') {
      this.isInviteSent = true
      this.isRemoteRinging = true
      // The other phone waits for less long, and hangs up before that.
      this.after(connectLimitMs + 10_000, () => this.#giveUp())
    }
  }

  /** Over at once; settles when the other one and the chat know. */
  hangUp = async (): Promise<void> => {
    logger.info(`call hangup request: ${this.#about}`)
    const { reason, lastSignal } = ownEndings[this.phase]
    await this.#settle(reason, lastSignal)
  }

  async #settle(reason: CallDisconnectReason, lastSignal?: CallSignalType): Promise<void> {
    if (!this.isAlive) return
    const summary = this.#summaryOf(reason)
    const farewell = this.#end(lastSignal)
    // Nobody needs to be told what they did themselves.
    if (!isOwnReason(reason)) AppToast.show(callEndings[reason].text)
    await Promise.all([farewell, summary && this.#parts.signals.sendSummary(summary)])
  }

  #fail(error: unknown, fallback: string): void {
    if (!this.isAlive) return
    const text = errorToastText(error, fallback)
    logger.error(`call action failed: fallback=${fallback}, ${this.#about}, message=${text ?? ''}`, { error })
    void this.#end(ownEndings[this.phase].afterFailure)
    if (text) AppToast.show(text)
  }

  /** Everything is off and gone at once; the last word goes out beside that. */
  async #end(lastSignal?: CallSignalType): Promise<void> {
    logger.info(`call finish reset: ${this.#about}`)
    this.phase = 'disconnecting'
    this.close()
    if (!lastSignal || !this.#info) return
    const signal = CallSignalContent.of(this.#info, lastSignal, this.clock.now())
    // Who has talked sees the other one leave the channel.
    await this.#parts.signals.tell(signal, this.#connectedAt !== undefined)
  }

  /** What the chat says of the call. The caller's app writes it, for both. */
  #summaryOf(reason: CallDisconnectReason): ImCallMessageContent | undefined {
    if (!this.#info?.isCaller) return undefined
    const { callId, mediaMode, peerUserId } = this
    return new ImCallMessageContent({
      version: 1,
      callId,
      mediaMode,
      outcome: callEndings[reason].outcome,
      initiatorUserId: this.#selfUserId,
      peerUserId,
      durationSeconds: this.#connectedAt === undefined ? 0 : this.#secondsSince(this.#connectedAt),
      sentAtMillis: this.clock.now(),
    })
  }
}
