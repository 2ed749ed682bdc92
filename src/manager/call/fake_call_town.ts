import { AppNavigator } from '../../lib_base/routers/navigator'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { EventStream } from '../../lib_base/util/event_stream'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { Turns } from '../../lib_base/util/turns'
import { AgoraCallTokenResp } from '../../model/call/agora_call_token_resp'
import { ImCallMessageContent } from '../../model/im/im_call_message_content'
import { ImMessageIdentifier } from '../../model/im/im_identifiers'
import type { ImReceivedMessage } from '../../model/im/im_session'
import type { AppLifeCycleState } from '../../platform/host/app_life_cycle'
import type { ImConversationId } from '../../platform/im/im_conversation'
import type { ImConnectionStatus } from '../../platform/im/im_sdk'
import { FakeRtc, type FakeRtcEngine } from '../../platform/rtc/fake_rtc'
import { AgoraCallSdkGateway } from '../../service/call/agora_call_sdk_gateway'
import { DefaultCallForegroundAlertService } from '../../service/call/call_foreground_alert_service'
import type { ImSessionManager } from '../im/im_session_manager'
import { MediaFloatingOverlayService } from '../media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../media/media_session_coordinator'
import type { SessionHooks, UserManager } from '../user/user_manager'
import type { CallSession } from './call_session'
import { CallSessionManager } from './call_session_manager'

/** Apps give a signal up after this long. */
const signalLimitMs = 10_000

/** For tests: a town whose people call each other. Everything takes as long, and fails, as the test says. */
export class CallTown {
  readonly clock = new FakeClock()
  delayMs = (): number => 0
  isPermitted = (): boolean => true
  canCall = (): boolean => true
  /** Why the back end gives no token. */
  refusal = (): Error | undefined => undefined
  /** What the IM service answers to signals. */
  signalCode = 0
  readonly phones = new Map<string, CallPhone>()
  readonly rtc = new FakeRtc(this.clock, () => this.delayMs())
  readonly pause = this.rtc.pause
  /** Messages arrive in the order in which they were sent. */
  readonly #post = new Turns()

  add(userId: string): CallPhone {
    const phone = new CallPhone(userId, this)
    this.phones.set(userId, phone)
    return phone
  }

  /** Brings a signal to whom it is for. */
  carry(from: string, to: string, fields: object): Promise<void> {
    return this.#post.run(async () => {
      await this.pause()
      const message = {
        messageType: 'nativeCustom',
        messageIdentifier: ImMessageIdentifier.callSignal,
        fields,
      }
      const place = { conversationType: 'private', targetId: from, senderUserId: from, direction: 'receive' }
      const received = { message: { ...message, ...place, sentTime: this.clock.now() }, offline: false }
      this.phones.get(to)?.receive(received as ImReceivedMessage)
    })
  }

  async issueToken(userId: string, peerId: string, channelId: string): Promise<AgoraCallTokenResp> {
    await this.pause()
    const refusal = this.refusal()
    if (refusal) throw refusal
    const uidOf = (id: string) => [...this.phones.keys()].indexOf(id) + 1
    return AgoraCallTokenResp.fromJson({
      agoraAppId: 'app',
      agoraChannelId: channelId || `${userId} ${peerId} ${this.clock.now()}`,
      agoraUid: uidOf(userId),
      peerAgoraUid: uidOf(peerId),
    })
  }
}

/** One person's phone, over any number of starts of the app. */
export class CallPhone {
  /** What this phone has written into its chats. */
  readonly summaries: Pick<ImCallMessageContent, 'outcome' | 'durationSeconds'>[] = []
  manager!: CallSessionManager
  navigator!: AppNavigator
  media!: MediaSessionCoordinator
  #floating!: MediaFloatingOverlayService
  #stream!: EventStream<ImReceivedMessage>
  readonly #connections = new EventStream<ImConnectionStatus | undefined>()
  #hooks: SessionHooks = {}
  #sayGoodbye = () => {}
  #isRinging = false
  readonly #lifeCycles = new EventStream<AppLifeCycleState>()
  readonly #lifeCycle = {
    state: 'resumed' as AppLifeCycleState,
    onChange: (listener: (state: AppLifeCycleState) => void) => this.#lifeCycles.listen(listener),
  }
  #leases = 0
  /** False while the app starts anew. */
  isOpen = false
  #isOnline = true
  #engines: FakeRtcEngine[] = []
  #inbox: ImReceivedMessage[] = []
  #outbox: (() => void)[] = []

  constructor(
    readonly userId: string,
    private readonly town: CallTown,
  ) {
    this.start()
  }

  get call(): CallSession | undefined {
    return this.manager.call
  }

  /** Everything that a call takes of a phone. */
  get busy(): readonly string[] {
    const things = {
      microphone: this.#engines.some(({ isMicrophoneOn }) => isMicrophoneOn),
      camera: this.#engines.some(({ isCameraOn }) => isCameraOn),
      ring: this.#isRinging,
      page: this.navigator.routes.some(({ name }) => name === '/call/session'),
      card: this.#floating.visibleKind === 'call',
      claim: this.media.currentClaim !== undefined,
      screen: this.#leases > 0,
    }
    return Object.entries(things).flatMap(([name, isTaken]) => (isTaken ? [name] : []))
  }

  /** The user turns to another app, or comes back. */
  look(state: AppLifeCycleState): void {
    this.#lifeCycle.state = state
    this.#lifeCycles.emit(state)
  }

  start(): void {
    const { town, userId } = this
    const { clock } = town
    this.navigator = new AppNavigator()
    void this.navigator.push('/home')
    this.media = new MediaSessionCoordinator()
    this.#floating = new MediaFloatingOverlayService(() => true)
    this.#stream = new EventStream()
    this.#hooks = {}
    this.manager = new CallSessionManager({
      clock,
      im: this.#im(),
      users: { userId, hooks: this.#hooks } as UserManager,
      media: this.media,
      floating: this.#floating,
      screen: {
        acquire: () => {
          this.#leases++
          return { release: () => void this.#leases-- }
        },
      },
      serverNow: clock.now,
      tokens: { issueCallToken: (_, peerId, channelId = '') => town.issueToken(userId, peerId, channelId) },
      canCall: () => town.canCall(),
      permissions: { request: () => town.pause().then(() => (town.isPermitted() ? 'granted' : 'denied')) },
      profiles: { getCachedProfile: () => undefined, getSingleProfile: async () => undefined },
      createRtc: (listeners) =>
        new AgoraCallSdkGateway(listeners, {
          createEngine: async () => this.#remember(await town.rtc.create()),
        }),
      createAlert: () =>
        new DefaultCallForegroundAlertService({
          clock,
          lifeCycle: this.#lifeCycle,
          vibrator: { vibrate: () => true, cancel() {} },
          player: this.#player(),
        }),
      openPage: (args) => {
        void this.navigator.push('/call/session', args, { allowDuplicates: true })
        return this.navigator.top!
      },
      onAppLeft: (listener) => {
        this.#sayGoodbye = listener
        return () => {}
      },
    })
    this.manager.open()
    this.isOpen = true
    this.setOnline(true)
  }

  /** The window loads anew. The browser may not let it say goodbye. */
  async reload(saysGoodbye: boolean): Promise<void> {
    if (saysGoodbye) this.#sayGoodbye()
    this.manager.close()
    this.isOpen = false
    this.#isOnline = false
    await this.town.pause()
    this.start()
  }

  signOut(): void {
    this.#hooks.endCall?.()
  }

  setOnline(isOnline: boolean): void {
    this.#isOnline = isOnline
    for (const engine of this.#engines) engine.setOnline(isOnline)
    if (!isOnline) return
    for (const send of this.#outbox.splice(0)) send()
    for (const { message } of this.#inbox.splice(0)) this.#stream.emit({ message, offline: true })
    this.#connections.emit('connected')
  }

  receive(received: ImReceivedMessage): void {
    if (this.#isOnline) this.#stream.emit(received)
    else this.#inbox.push(received)
  }

  #remember(engine: FakeRtcEngine): FakeRtcEngine {
    this.#engines.push(engine)
    return engine
  }

  #player() {
    const set = (isRinging: boolean) => async () => {
      this.#isRinging = isRinging
    }
    const { pause } = this.town
    const [play, stop] = [set(true), set(false)]
    return { loadUrl: pause, loadFile: pause, duration: async () => 1, play, stop, dispose: stop }
  }

  #im(): ImSessionManager {
    const isOnline = () => this.#isOnline
    return {
      hasConfig: true,
      get isConnected() {
        return isOnline()
      },
      statusText: '',
      receivedMessageStream: this.#stream,
      connectionStatusStream: this.#connections,
      ensureConnected: this.town.pause,
      sendNativeCustomMessage: (to: ImConversationId, identifier: string, fields: JsonMap) =>
        this.#send(to.targetId, identifier, fields),
    } as unknown as ImSessionManager
  }

  async #send(to: string, identifier: string, fields: JsonMap): Promise<number> {
    const { clock, signalCode } = this.town
    if (identifier === ImMessageIdentifier.callSummary) {
      const { outcome, durationSeconds } = ImCallMessageContent.fromJson(fields)
      this.summaries.push({ outcome, durationSeconds })
      return 0
    }
    if (signalCode !== 0) return signalCode
    if (!this.#isOnline) {
      const isBack = await new Promise<boolean>((done) => {
        const cancel = clock.after(signalLimitMs, () => done(false))
        this.#outbox.push(() => {
          cancel()
          done(true)
        })
      })
      if (!isBack) return -1
    }
    await this.town.carry(this.userId, to, fields)
    return 0
  }
}
