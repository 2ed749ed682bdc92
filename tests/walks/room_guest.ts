import type { Dice } from '../../sandbox/core/dice'
import type { LiveRoomShellLogic } from '../../src/logic/live_room/live_room_shell_logic'
import { BadLine, type LineFaults } from '../support/bad_line'
import { AppPhone } from '../support/near/app_phone'
import type { SoundTown } from '../support/near/sound_town'
import { RoomWindow } from './room_window'

/** Somebody with their phone in the voice rooms. The sound has a line of its own. */
export class RoomGuest extends AppPhone<RoomWindow> {
  readonly soundLine: BadLine
  /** Who goes to another room in one window is out of the first one's. */
  hadWindows = false
  /** The rooms that the back end took them out of, though nobody wanted that. */
  readonly lostRoomIds: string[] = []

  constructor(
    name: string,
    override readonly town: SoundTown,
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

  openOtherWindow(): void {
    if (this.windows.length > 1) return
    this.hadWindows = true
    this.openWindow()
  }
  turnToOtherWindow(): void {
    const other = this.windows.find(({ page }) => !page.isFocused)
    other?.page.focus()
    other?.look('resumed')
  }
  closeOtherWindow(): void {
    this.windows.find(({ page }) => !page.isFocused)?.vanish()
  }

  /** Of two windows one may have taken the other's sound for good. */
  stayInOneWindow(): void {
    this.closeOtherWindow()
    if (this.hadWindows && this.room) this.window?.enter(this.room.currentRoomId)
  }

  /** The app starts anew, and its page had no time to say anything. */
  reload(): void {
    this.window?.vanish()
    this.openWindow()
  }
}
