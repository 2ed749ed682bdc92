import type { CallSession } from '../../src/manager/call/call_session'
import { CallSessionManager } from '../../src/manager/call/call_session_manager'
import { MediaFloatingOverlayService } from '../../src/manager/media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../../src/manager/media/media_session_coordinator'
import type { CallMediaMode } from '../../src/model/call/call_mini_overlay_data'
import type { AudioPlayer } from '../../src/platform/audio/audio_player'
import { AgoraCallSdkGateway } from '../../src/service/call/agora_call_sdk_gateway'
import { DefaultCallForegroundAlertService } from '../../src/service/call/call_foreground_alert_service'
import { CallRtcTokenGateway } from '../../src/service/call/call_rtc_token_gateway'
import { AppWindow } from '../support/near/app_window'
import { soundOf, type WindowSound } from '../support/near/window_sound'
import type { CallerPhone } from './caller_phone'

/** A window of the app in which its user calls others: the app's own calls, with all that they work with. */
export class CallerWindow extends AppWindow {
  readonly media = new MediaSessionCoordinator()
  readonly #floating = new MediaFloatingOverlayService(() => true)
  readonly #calls: CallSessionManager
  readonly #sound: WindowSound
  #isRinging = false
  #isScreenAwake = false
  #sayGoodbye = () => {}
  /** Every call that was here. */
  readonly #callIds = new Set<string>()

  constructor(override readonly phone: CallerPhone) {
    super(phone)
    this.#sound = soundOf(this.page, this.services, phone.town.agora)
    this.#calls = this.run(() => this.#newCalls())
  }

  #newCalls(): CallSessionManager {
    const { clock } = this.page
    return new CallSessionManager({
      clock,
      im: this.im,
      users: this.users,
      media: this.media,
      floating: this.#floating,
      preferences: this.phone.preferencesOf(this.page),
      screen: { acquire: () => this.#keepScreenAwake() },
      serverNow: this.phone.clock.now,
      tokens: new CallRtcTokenGateway(this.api),
      canCall: () => true,
      permissions: { request: async () => 'granted' },
      profiles: { getCachedProfile: () => undefined, getSingleProfile: async () => undefined },
      createRtc: (listeners) =>
        new AgoraCallSdkGateway(listeners, { createEngine: async () => this.#sound.createEngine() }),
      createAlert: () =>
        new DefaultCallForegroundAlertService({
          clock,
          lifeCycle: this.lifeCycle,
          vibrator: { vibrate: () => true, cancel() {} },
          player: this.#newPlayer(),
        }),
      onAppLeft: (listener) => {
        this.#sayGoodbye = listener
        return () => {}
      },
    })
  }

  #newPlayer(): AudioPlayer {
    const turn = (isRinging: boolean) => async () => {
      this.#isRinging = isRinging
    }
    const [play, stop] = [turn(true), turn(false)]
    return {
      loadUrl: async () => {},
      loadFile: async () => {},
      duration: async () => 1,
      play,
      stop,
      dispose: stop,
    }
  }

  #keepScreenAwake() {
    this.#isScreenAwake = true
    return {
      release: () => {
        this.#isScreenAwake = false
      },
    }
  }

  get call(): CallSession | undefined {
    return this.#calls.call
  }

  /** Everything that a call takes of a phone. */
  get busy(): readonly string[] {
    const things = {
      microphone: this.#sound.isMicrophoneOn,
      camera: this.#sound.isCameraOn,
      ring: this.#isRinging,
      page: this.page.navigator.routes.some(({ name }) => name === '/call/session'),
      card: this.#floating.visibleKind === 'call',
      claim: this.media.hasActiveCall,
      screen: this.#isScreenAwake,
    }
    return Object.entries(things).flatMap(([name, isTaken]) => (isTaken ? [name] : []))
  }

  place(targetUserId: string, mediaMode: CallMediaMode): void {
    void this.run(() => this.#calls.startOutgoingCall({ targetUserId, mediaMode }))
  }

  /** The user does something with their call, if there is one. */
  withCall(act: (call: CallSession) => unknown): void {
    const { call } = this
    if (call) void this.run(() => act(call))
  }

  #abandonCalls(): void {
    for (const callId of this.#callIds) this.phone.abandonedCallIds.add(callId)
  }

  override open(): void {
    this.run(() => {
      void this.page.navigator.push('/home')
      this.#calls.open()
      this.#calls.effect(() => {
        if (this.call) this.#callIds.add(this.call.callId)
      })
    })
    super.open()
  }

  override end(): Promise<void> {
    this.#abandonCalls()
    return super.end()
  }

  /** The user closes it or loads it anew: it says what can be said at once. */
  async leave(): Promise<void> {
    this.run(this.#sayGoodbye)
    await new Promise<void>((done) => process.nextTick(done))
    this.vanish()
  }

  override vanish(): void {
    this.#abandonCalls()
    super.vanish()
  }
}
