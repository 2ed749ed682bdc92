import type { Dice } from '../../sandbox/core/dice'
import { RtcChannels } from '../../sandbox/rtc/rtc_channels'
import type { LiveRoomShellLogic } from '../../src/logic/live_room/live_room_shell_logic'
import type { Clock } from '../../src/platform/clock/clock'
import { AgoraService } from './agora_service'
import { AppPhone } from './app_phone'
import { BadLine, type LineFaults } from './bad_line'
import { NearAgora } from './near_agora'
import { NearTown } from './near_town'
import type { RongcloudWays } from './rongcloud_service'
import { RoomWindow } from './room_window'

/** By whose services people meet in voice rooms: the sandbox's own, or RongCloud's and Agora's. */
export type RoomWay = 'sandbox' | 'official'

export class RoomTown extends NearTown {
  /** For the kits of its phones. */
  readonly agora: NearAgora | undefined
  /** Who is in which channel for sound. */
  readonly channels: Pick<RtcChannels, 'uidsIn'>

  constructor(clock: Clock, way: RoomWay, ways?: Partial<RongcloudWays>) {
    super(clock, way === 'official' ? 'rongcloud' : 'sandbox', ways)
    this.agora = way === 'official' ? new NearAgora() : undefined
    this.channels = this.agora ? this.sandbox.service(AgoraService) : this.sandbox.service(RtcChannels)
  }
}

/** Somebody with their phone in the voice rooms. The sound has a line of its own. */
export class RoomGuest extends AppPhone<RoomWindow> {
  readonly soundLine: BadLine
  /** The rooms that the back end took them out of, though nobody wanted that. */
  readonly lostRoomIds: string[] = []

  constructor(
    name: string,
    override readonly town: RoomTown,
    dice: Dice,
  ) {
    super(name, town.person(name), town, dice)
    this.soundLine = new BadLine(town, dice, town.clock)
    this.signIn()
  }

  protected createWindow(): RoomWindow {
    return new RoomWindow(this)
  }

  get room(): LiveRoomShellLogic | undefined {
    return this.window?.room
  }
  get isMicrophoneOn(): boolean {
    return this.window!.sound.isMicrophoneOn
  }
  get heard(): readonly number[] {
    return this.window!.sound.heard.toSorted((a, b) => a - b)
  }

  set faults(faults: LineFaults) {
    this.line.faults = faults
    this.soundLine.faults = faults
  }

  /** The app starts anew, and its page had no time to say anything. */
  reload(): void {
    this.window?.vanish()
    this.openWindow()
  }
}
