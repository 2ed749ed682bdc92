import type { Clock } from '../../../src/platform/clock/clock'
import type { AgoraKit } from '../../../src/platform/rtc/agora/agora_rtc_stay'
import type { MediaKind } from '../../../src/platform/rtc/rtc_stay'
import type { AgoraCarrier, AgoraCarrierOptions } from '../agora/agora_lines'
import { fakeAgora } from '../agora/fake_agora'
import type { Services } from '../bad_line'
import { nearOrigin } from './near_back_end'
import { SilentTrack } from './near_sound'

/** What is sent in this process, by the channel, the number of who sends it, and its kind. */
type Air = Map<string, MediaStreamTrack | undefined>

/** Kits for pages of this process. Their sound is silent, and arrives however bad the line to the service is. */
export class NearAgora {
  readonly #air: Air = new Map()

  kit(line: Pick<Services, 'openSocket'>, clock: Clock): AgoraKit {
    return fakeAgora({
      openSocket: () => line.openSocket(`${nearOrigin}/agora`),
      openCarrier: (options) => new SilentCarrier(this.#air, options),
      clock,
    })
  }
}

class SilentCarrier implements AgoraCarrier {
  readonly #sent = new Map<string, MediaStreamTrack | undefined>()

  constructor(
    private readonly air: Air,
    private readonly options: AgoraCarrierOptions,
  ) {}

  #address(uid: number, kind: MediaKind): string {
    return `${this.options.channelId} ${uid} ${kind}`
  }

  send(kind: MediaKind, track: MediaStreamTrack | undefined): void {
    const address = this.#address(this.options.uid, kind)
    this.#sent.set(address, track)
    this.air.set(address, track)
  }

  receive(uid: number, kind: MediaKind, onTrack: (track: MediaStreamTrack) => void): void {
    const source = () => this.air.get(this.#address(uid, kind)) as SilentTrack | undefined
    onTrack(new SilentTrack(source, kind) as unknown as MediaStreamTrack)
  }

  /** Another page of the same user may send by now. */
  close(): void {
    for (const [address, track] of this.#sent) if (this.air.get(address) === track) this.air.delete(address)
  }

  hear() {}
  drop() {}
}
