import type { Clock } from '../../src/platform/clock/clock'
import type { AgoraKit } from '../../src/platform/rtc/agora/agora_rtc_stay'
import type { AgoraCarrier, AgoraCarrierOptions } from './agora_lines'
import type { Services } from './bad_line'
import { fakeAgora } from './fake_agora'
import { nearOrigin } from './near_back_end'
import { SilentTrack } from './near_sound'

/** What is sent in this process, by the channel and the number of who sends it. */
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
  readonly #address
  #sent: MediaStreamTrack | undefined

  constructor(
    private readonly air: Air,
    private readonly options: AgoraCarrierOptions,
  ) {
    this.#address = `${options.channelId} ${options.uid}`
  }

  send(_: string, track: MediaStreamTrack | undefined): void {
    this.#sent = track
    this.air.set(this.#address, track)
  }

  receive(uid: number, _: string, onTrack: (track: MediaStreamTrack) => void): void {
    const source = () => this.air.get(`${this.options.channelId} ${uid}`) as SilentTrack | undefined
    onTrack(new SilentTrack(source) as unknown as MediaStreamTrack)
  }

  /** Another page of the same user may send by now. */
  close(): void {
    if (this.air.get(this.#address) === this.#sent) this.air.delete(this.#address)
  }

  hear() {}
  drop() {}
}
