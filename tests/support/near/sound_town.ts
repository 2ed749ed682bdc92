import { RtcChannels } from '../../../sandbox/rtc/rtc_channels'
import type { Clock } from '../../../src/platform/clock/clock'
import { AgoraService } from '../agora/agora_service'
import type { RongcloudWays } from '../rongcloud/rongcloud_service'
import { NearAgora } from './near_agora'
import { NearTown } from './near_town'

/** By whose services people write to each other and hear each other: the sandbox's own, or RongCloud's and Agora's. */
export type SoundWay = 'sandbox' | 'official'

export class SoundTown extends NearTown {
  /** For the kits of its phones. */
  readonly agora: NearAgora | undefined
  /** Who is in which channel for sound. */
  readonly channels: Pick<RtcChannels, 'uidsIn'>

  constructor(clock: Clock, way: SoundWay, ways?: Partial<RongcloudWays>) {
    super(clock, way === 'official' ? 'rongcloud' : 'sandbox', ways)
    this.agora = way === 'official' ? new NearAgora() : undefined
    this.channels = this.agora ? this.sandbox.service(AgoraService) : this.sandbox.service(RtcChannels)
  }
}
