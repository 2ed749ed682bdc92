/*
 * Gives a window the engine for its sound, and tells from outside whether its microphone is on and
 * whom it hears. `SandboxRoomSound` keeps the silent engines it has made and asks them.
 * `AgoraRoomSound` runs the browser's engine over a kit and reads the page's microphone and played
 * sounds instead, so it keeps no engines.
 */
import { RtcTokens } from '../../sandbox/rtc/rtc_tokens'
import { agoraRtcStays } from '../../src/platform/rtc/agora/agora_rtc_stay'
import { BrowserRtcEngine } from '../../src/platform/rtc/browser_rtc_engine'
import type { RtcEngine } from '../../src/platform/rtc/rtc_engine'
import type { OpenRtcStay } from '../../src/platform/rtc/rtc_stay'
import type { Services } from './bad_line'
import type { NearAgora } from './near_agora'
import { nearOrigin } from './near_back_end'
import type { NearPage } from './near_page'
import type { RoomGuest } from './room_guest'
import { SilentRtcEngine } from './silent_rtc_engine'

/** What one window sends and plays. */
export interface RoomSound {
  createEngine(): RtcEngine
  readonly isMicrophoneOn: boolean
  /** The numbers of those whom the user hears. */
  readonly heard: readonly number[]
}

export class SandboxRoomSound implements RoomSound {
  #engines: readonly SilentRtcEngine[] = []

  constructor(
    private readonly page: NearPage,
    private readonly line: Services,
  ) {}

  createEngine(): RtcEngine {
    const engine = new SilentRtcEngine(`${nearOrigin}/rtc`, this.line.openSocket, this.page.clock)
    // Earlier engines stay in the list, so the microphone counts as on while one of them has it
    // on, and `heard` joins what they all hear.
    this.#engines = [...this.#engines, engine]
    return engine
  }
  get isMicrophoneOn(): boolean {
    return this.#engines.some((engine) => engine.isMicrophoneOn)
  }
  get heard(): readonly number[] {
    return this.#engines.flatMap((engine) => engine.heard)
  }
}

/** Nobody looks at how loud anybody is. */
class RoomRtcEngine extends BrowserRtcEngine {
  override async enableAudioVolumeIndication(): Promise<void> {}
}

/** Over Agora's kit, with the phone's own devices. */
export class AgoraRoomSound implements RoomSound {
  readonly #openStay: OpenRtcStay

  constructor(
    private readonly page: NearPage,
    line: Services,
    agora: NearAgora,
  ) {
    // Made once for the window, so the engines it creates share one kit.
    this.#openStay = agoraRtcStays(agora.kit(line, page.clock), page.clock)
  }

  createEngine(): RtcEngine {
    return new RoomRtcEngine(this.#openStay, this.page.clock)
  }
  get isMicrophoneOn(): boolean {
    return this.page.microphone.size > 0
  }
  get heard(): readonly number[] {
    return [...this.page.played].flatMap(({ speaker }) => {
      const guest = speaker?.phone as RoomGuest | undefined
      // A sound with no phone behind it gives an empty list, which `flatMap` drops: three sounds,
      // one of them without a phone, give two numbers.
      return guest ? guest.town.sandbox.service(RtcTokens).uidOf(guest.userId) : []
    })
  }
}
