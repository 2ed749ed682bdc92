/*
 * Tells what one window sends and whom its user hears, in one of two ways. Over the sandbox's
 * service it asks the engines it created, which work this out from signalling alone. Over Agora's
 * kit the real browser engine runs, so the answers come from the page's devices and from the
 * tracks it plays.
 */
import { RtcTokens } from '../../../sandbox/rtc/rtc_tokens'
import { agoraRtcStays } from '../../../src/platform/rtc/agora/agora_rtc_stay'
import { BrowserRtcEngine } from '../../../src/platform/rtc/browser_rtc_engine'
import type { RtcEngine } from '../../../src/platform/rtc/rtc_engine'
import type { OpenRtcStay } from '../../../src/platform/rtc/rtc_stay'
import type { Services } from '../bad_line'
import type { AppPhone } from './app_phone'
import type { NearAgora } from './near_agora'
import { nearOrigin } from './near_back_end'
import type { NearPage } from './near_page'
import { SilentRtcEngine } from './silent_rtc_engine'

/** What one window sends and plays. */
export interface WindowSound {
  createEngine(): RtcEngine
  readonly isMicrophoneOn: boolean
  readonly isCameraOn: boolean
  /** The numbers of those whom the user hears. */
  readonly heard: readonly number[]
}

class SandboxSound implements WindowSound {
  #engines: readonly SilentRtcEngine[] = []

  constructor(
    private readonly page: NearPage,
    private readonly line: Services,
  ) {}

  createEngine(): RtcEngine {
    const engine = new SilentRtcEngine(`${nearOrigin}/rtc`, this.line.openSocket, this.page.clock)
    // Released engines stay in the list but add nothing: release turns their camera off, withdraws
    // the permission to publish and empties whom they hear.
    this.#engines = [...this.#engines, engine]
    return engine
  }
  get isMicrophoneOn(): boolean {
    return this.#engines.some((engine) => engine.isMicrophoneOn)
  }
  get isCameraOn(): boolean {
    return this.#engines.some((engine) => engine.isCameraOn)
  }
  get heard(): readonly number[] {
    return this.#engines.flatMap((engine) => engine.heard)
  }
}

/** Nobody looks at how loud anybody is. */
class NearRtcEngine extends BrowserRtcEngine {
  override async enableAudioVolumeIndication(): Promise<void> {}
}

/** Over Agora's kit, with the phone's own devices. */
class AgoraSound implements WindowSound {
  readonly #openStay: OpenRtcStay

  constructor(
    private readonly page: NearPage,
    line: Services,
    agora: NearAgora,
  ) {
    // Made once, so the engines of this window share one kit.
    this.#openStay = agoraRtcStays(agora.kit(line, page.clock), page.clock)
  }

  createEngine(): RtcEngine {
    return new NearRtcEngine(this.#openStay, this.page.clock)
  }
  get isMicrophoneOn(): boolean {
    // A track stays in this set until it is stopped, so one that is merely disabled still counts
    // as on.
    return this.page.microphone.size > 0
  }
  get isCameraOn(): boolean {
    return this.page.camera.size > 0
  }
  get heard(): readonly number[] {
    // Follows each played track back through the sender's track to the page whose microphone it
    // carries, then looks up that user's number. A stopped or disabled track, or a page that is
    // gone, has no speaker, and the empty list makes flatMap leave it out.
    return [...this.page.played].flatMap(({ speaker }) => {
      const phone = speaker?.phone as AppPhone | undefined
      return phone ? phone.town.sandbox.service(RtcTokens).uidOf(phone.userId) : []
    })
  }
}

/** Over Agora's kit in a town that has it, else over the sandbox's own service. */
export const soundOf = (page: NearPage, line: Services, agora: NearAgora | undefined): WindowSound =>
  agora ? new AgoraSound(page, line, agora) : new SandboxSound(page, line)
