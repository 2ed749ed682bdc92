import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { appNavigator } from '../../lib_base/routers/navigator'
import { openPage } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { parseJson } from '../../lib_base/util/json'
import { asMap, readText } from '../../lib_base/util/record_reader'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'
import type { CallRouteArgs } from '../../model/call/call_route_args'
import { CallSignalContent } from '../../model/call/call_signal_content'
import type { ImChatProfile } from '../../model/im/im_chat_profile'
import { normalizeImTargetUserId } from '../../model/im/im_conversation_identity'
import { callSignalForMessage } from '../../model/im/im_custom_messages'
import type { ImReceivedMessage } from '../../model/im/im_session'
import { askBeforeLeaving, onAppLeft } from '../../platform/host/app_host'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import { canCarrySound } from '../../platform/rtc/rtc_engine'
import { AgoraCallSdkGateway } from '../../service/call/agora_call_sdk_gateway'
import { DefaultCallForegroundAlertService } from '../../service/call/call_foreground_alert_service'
import { CallRtcTokenGateway } from '../../service/call/call_rtc_token_gateway'
import { ImProfileStore } from '../../service/im/im_profile_store'
import { AppPermissionService } from '../../service/permission/app_permission_service'
import { AppScreenAwakeService } from '../../service/screen/app_screen_awake_service'
import { whenBlocked } from '../../service/social/block_changes'
import { readCachedServerNowUtc } from '../../service/system/server_time'
import { ImSessionManager } from '../im/im_session_manager'
import { MediaFloatingOverlayService } from '../media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../media/media_session_coordinator'
import { UserManager } from '../user/user_manager'
import { CallSession, type CallSessionOptions, type CallSessionParts } from './call_session'
import { CallSignals } from './call_signals'

/** An invitation that has waited for longer is to a call that is long over. */
const inviteLimitMs = 60_000

/** Where a window leaves what it heard of a call that isn't its own. */
const signalKey = 'call_signal_elsewhere'

export interface OutgoingCall {
  readonly mediaMode: CallMediaMode
  readonly targetUserId: string
  /** What the caller knows of the other one. */
  readonly profile?: ImChatProfile
}

export interface CallSessionManagerOptions extends Partial<Omit<CallSessionParts, 'signals'>> {
  readonly im?: ImSessionManager
  readonly users?: UserManager
  readonly media?: MediaSessionCoordinator
  readonly screen?: Pick<AppScreenAwakeService, 'acquire'>
  readonly serverNow?: () => number | undefined
  readonly onAppLeft?: typeof onAppLeft
  readonly preferences?: Preferences
}

/** Runs one call at a time: places it, or takes it from somebody else. */
export class CallSessionManager extends Lifetime {
  @reactive accessor call: CallSession | undefined
  readonly #im: ImSessionManager
  readonly #users: UserManager
  readonly #media: MediaSessionCoordinator
  readonly #screen: Pick<AppScreenAwakeService, 'acquire'> | undefined
  readonly #serverNow: () => number | undefined
  readonly #onAppLeft: typeof onAppLeft
  readonly #preferences: Preferences
  readonly #parts: CallSessionParts

  constructor(options: CallSessionManagerOptions = {}) {
    super(options.clock)
    const { clock } = this
    this.#im = options.im ?? registry.find(ImSessionManager)
    this.#users = options.users ?? registry.find(UserManager)
    this.#media = options.media ?? registry.find(MediaSessionCoordinator)
    this.#screen = options.screen ?? registry.tryFind(AppScreenAwakeService)
    this.#serverNow = options.serverNow ?? readCachedServerNowUtc
    this.#onAppLeft = options.onAppLeft ?? onAppLeft
    this.#preferences = options.preferences ?? browserPreferences
    this.#parts = {
      clock,
      signals: new CallSignals(this.#im, () => this.#selfUserId, clock),
      tokens: options.tokens ?? new CallRtcTokenGateway(),
      permissions: options.permissions ?? registry.find(AppPermissionService),
      profiles: options.profiles ?? registry.find(ImProfileStore),
      floating: options.floating ?? registry.find(MediaFloatingOverlayService),
      createRtc: options.createRtc ?? ((listeners) => new AgoraCallSdkGateway(listeners)),
      canCall: options.canCall ?? canCarrySound,
      createAlert: options.createAlert ?? (() => new DefaultCallForegroundAlertService({ clock })),
      openPage: options.openPage ?? openCallPage,
    }
  }

  /** The registry calls it when it takes the manager in. */
  open(): void {
    this.own(() => this.call?.close())
    this.listen(this.#im.receivedMessageStream, (received) => this.#receive(received))
    this.listen(this.#im.connectionStatusStream, (status) => {
      if (status === 'connected') this.#parts.signals.tellLate()
    })
    const hangUp = () => this.call?.hangUp()
    this.#users.hooks.endCall = hangUp
    this.own(this.#onAppLeft(hangUp))
    whenBlocked(this, (userId) => {
      if (userId === this.call?.peerUserId) hangUp()
    })
    // Only one window of a phone gets messages, and that needn't be the one with the call.
    this.#preferences.onChangeElsewhere(signalKey, () => {
      const signal = asMap(parseJson(this.#preferences.get(signalKey) ?? '{}'))
      this.#hear(CallSignalContent.fromJson(signal), readText(signal.sender))
    })
  }

  get #selfUserId(): string {
    return this.#users.userId.trim()
  }

  /** True once the other one is invited. Why there is no call, the user knows by then. */
  async startOutgoingCall({ mediaMode, profile, targetUserId }: OutgoingCall): Promise<boolean> {
    if (this.call) {
      const { peerUserId, window } = this.call
      if (window.isMinimized) window.restore()
      // A second tap on the same button says nothing new.
      else if (window.isCovered || peerUserId !== targetUserId.trim()) AppToast.show('当前已有通话进行中')
      return false
    }
    if (this.#media.hasActiveLiveRoom) {
      AppToast.show('当前正在语音房中，请先退出房间')
      return false
    }
    const peerUserId = normalizeImTargetUserId(targetUserId)
    if (peerUserId === '') {
      AppToast.show('缺少聊天对象，暂时无法发起通话')
      return false
    }
    const about = `targetUserId=${peerUserId}, mediaMode=${mediaMode}`
    logger.info(`call start request: ${about}, hasProfile=${profile !== undefined}`)
    const callId = `call_${this.#selfUserId}_${peerUserId}_${this.clock.now()}`
    const call = this.#begin({ callId, mediaMode, peerUserId, profile })
    if (!call) return false
    if (!(await call.isPermitted())) {
      logger.warning(`call start cancelled: permission denied, ${about}`)
      call.close()
    }
    if (!call.isAlive) return false
    call.window.show('chat')
    const isPlaced = await call.place()
    if (isPlaced) logger.info(`call start success: ${about}, callId=${callId}`)
    return isPlaced
  }

  /** Undefined while the phone's microphone belongs to something else, and for who is in youth mode. */
  #begin(options: Omit<CallSessionOptions, 'selfUserId'>): CallSession | undefined {
    const { callId } = options
    if (this.call || this.#users.isInYouthMode || !this.#media.claimCall(callId)) return undefined
    const call = new CallSession({ ...options, selfUserId: this.#selfUserId }, this.#parts)
    this.call = call
    call.own(askBeforeLeaving())
    const screen = this.#screen?.acquire(`call:${callId}`)
    call.own(() => {
      this.call = undefined
      this.#media.releaseCall(callId)
      screen?.release()
    })
    return call
  }

  /** Anybody can send signals: who isn't in the call can't touch it. Answers false then. */
  #hear({ callId, type }: CallSignalContent, sender: string): boolean {
    const { call } = this
    if (!call || sender !== call.peerUserId || (callId !== '' && callId !== call.callId)) return false
    call.receive(type)
    return true
  }

  #receive({ message, offline }: ImReceivedMessage): void {
    const signal = callSignalForMessage(message)
    const sender = normalizeImTargetUserId(message.senderUserId)
    if (!signal || sender === this.#selfUserId) return
    if (signal.type !== 'invite') {
      if (this.#hear(signal, sender)) return
      logger.info(`call signal ignored: type=${signal.type}, sender=${sender}, callId=${signal.callId}`)
      this.#preferences.set(signalKey, JSON.stringify({ ...signal, sender }))
      return
    }
    const { callerUserId, calleeUserId, callId } = signal
    const about = `callId=${callId}, sender=${sender}`
    const waitedMs = (this.#serverNow() ?? this.clock.now()) - (message.sentTime ?? 0)
    if (sender !== callerUserId || calleeUserId !== this.#selfUserId)
      logger.warning(`call invite ignored: not between sender and user, ${about}`)
    else if (offline && waitedMs > inviteLimitMs) logger.info(`call invite ignored: too late, ${about}`)
    else if (callId !== this.call?.callId) this.#receiveInvite(signal)
  }

  #receiveInvite(signal: CallSignalContent): void {
    const { agoraAppId, callId, callerUserId, channelId, mediaMode } = signal
    const call = this.#begin({
      callId,
      mediaMode,
      peerUserId: callerUserId,
      invitation: {
        callId,
        mediaMode,
        isCaller: false,
        channelId,
        agoraAppId,
        token: '',
        local: { userId: this.#selfUserId, agoraUid: signal.calleeAgoraUid },
        peer: { userId: callerUserId, agoraUid: signal.callerAgoraUid },
      },
    })
    if (!call) {
      void this.#parts.signals.tell(signal.copyWith({ type: 'busy', sentAtMillis: this.clock.now() }))
      return
    }
    logger.info(`call receive: callId=${callId}, channel=${channelId}, mediaMode=${mediaMode}`)
    call.ring()
    call.window.show('incoming')
  }
}

function openCallPage(args: CallRouteArgs): Route {
  void openPage('/call/session', args, { allowDuplicates: true })
  return appNavigator.top!
}
