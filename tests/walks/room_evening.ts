import { Dice } from '../../sandbox/core/dice'
import { ImService } from '../../sandbox/im/im_service'
import { emptySeats, memberOf, type Room, withSeat } from '../../sandbox/rooms/room'
import { Rooms } from '../../sandbox/rooms/rooms'
import { goodLine } from '../support/bad_line'
import { newNearWorld } from '../support/near/near_world'
import { SoundTown, type SoundWay } from '../support/near/sound_town'
import { moderatorActs } from './room_acts'
import { disagreementsOf } from './room_beliefs'
import { RoomGuest } from './room_guest'
import { disagreements, putOut } from './walks'

/** The first two keep order. */
export const guestNames = ['房主', '管理员', '小北', '阿文', '路人'] as const

/** Who does what, which of several things that means, and how many milliseconds pass then. */
export type RoomStep = readonly [
  name: (typeof guestNames)[number],
  act: keyof typeof moderatorActs,
  number: number,
  ms: number,
]

export interface RoomPlan {
  readonly way: SoundWay
  readonly delayMs?: number
  readonly losesOneIn?: number
  /** How long microphones take to open. */
  readonly microphoneMs?: number
  /** Everybody has a seat to begin with. */
  readonly isFull?: boolean
  /** The back end may tell of what has changed before or after it has changed. */
  readonly tellsEntriesFirst?: boolean
  /** Who is put out of a voice room can't be in its chatroom either. */
  readonly blocks?: boolean
  /** A second window of a browser throws the first one out of messaging. */
  readonly kicksWindows?: boolean
  readonly steps: readonly RoomStep[]
}

const seconds = 1_000

/** Five people in two voice rooms, on a clock of their own. */
export class RoomEvening {
  readonly #clock = newNearWorld()
  readonly #town: SoundTown
  readonly #rooms: Rooms
  readonly #guests: readonly RoomGuest[]
  readonly #roomIds: readonly [string, string]
  readonly #wrong: string[] = []

  constructor(private readonly plan: RoomPlan) {
    const { way, blocks = true, kicksWindows = false, tellsEntriesFirst = false, microphoneMs = 0 } = plan
    this.#town = new SoundTown(this.#clock, way, { blocks, kicksWindows })
    this.#rooms = this.#town.sandbox.service(Rooms)
    this.#rooms.tellsEntriesFirst = tellsEntriesFirst
    const dice = Dice.for('lines', '1')
    this.#guests = guestNames.map((name) => new RoomGuest(name, this.#town, dice))
    const [owner, helper] = this.#guests as [RoomGuest, RoomGuest]
    const { id: _, ...template } = this.#rooms.all()[0]!
    const empty = { seats: emptySeats, members: [], ownerUserId: owner.userId }
    const room: Omit<Room, 'id'> = { ...template, ...empty, staff: { [helper.userId]: 'admin' } }
    this.#roomIds = [this.#rooms.add(room).id, this.#rooms.add(room).id]
    // RongCloud's and Agora's kits take in all that comes.
    const doublesOneIn = way === 'sandbox' ? 10 : goodLine.doublesOneIn
    const { delayMs = goodLine.delayMs, losesOneIn = goodLine.losesOneIn } = plan
    for (const guest of this.#guests) {
      guest.microphoneMs = microphoneMs
      guest.faults = { delayMs, losesOneIn, doublesOneIn }
    }
  }

  /** What is wrong in the end. */
  async live(): Promise<readonly string[]> {
    await this.#begin()
    for (const [name, act, number, ms] of this.plan.steps) {
      const guest = this.#guests[guestNames.indexOf(name)]!
      void moderatorActs[act][1]({ guest, roomIds: this.#roomIds, number })
      await this.#clock.pass(ms)
    }
    // The lines are good again, and people try again what has failed.
    for (const guest of this.#guests) {
      guest.faults = goodLine
      for (const line of [guest.line, guest.soundLine]) line.set('open')
    }
    // What was on its way over the bad lines arrives before anything over the good ones.
    await this.#clock.pass(10 * seconds)
    for (const guest of this.#guests) guest.stayInOneWindow()
    await this.#goOn(30)
    await this.#judge(
      'soon',
      this.#guests.filter(({ room }) => room?.state.snapshot),
    )
    // By then the back end has given up on those who went without a word.
    await this.#goOn(105)
    await this.#judge('in the end', this.#guests)
    await this.#talk()
    await this.#changeRooms()
    await this.#leave()
    this.#wrong.push(...putOut(this.#guests))
    this.#town.sandbox.close()
    return this.#wrong
  }

  async #begin(): Promise<void> {
    for (const { window } of this.#guests) window!.enter(this.#roomIds[0])
    await this.#clock.pass(3 * seconds)
    if (!this.plan.isFull) return
    for (const [seatIndex, { userId }] of this.#guests.entries()) {
      const room = this.#rooms.find(this.#roomIds[0])!
      const payload = { seatIndex, rtcGrantRequired: true }
      const news = { type: 'MIC_UP', actorUserId: userId, targetUserId: userId, payload } as const
      if (memberOf(room, userId))
        this.#town.sandbox.world.transaction(() =>
          this.#rooms.change(room.id, withSeat(room, seatIndex, userId), news),
        )
    }
    await this.#clock.pass(5 * seconds)
  }

  async #goOn(forSeconds: number): Promise<void> {
    for (let left = forSeconds; left > 0; left -= 15) {
      await this.#clock.pass(15 * seconds)
      for (const { window } of this.#guests)
        window!.run(() => {
          const { room } = window!
          if (room?.audio.canRetryRtcRecovery) void room.audio.retryRtcRecovery()
          if (room?.entry.errorText && !room.state.snapshot) void room.entry.retryCurrentRoom()
        })
    }
  }

  /** What has only just happened may still be on its way. */
  async #judge(when: string, some: readonly RoomGuest[]): Promise<void> {
    const look = () => some.flatMap((guest) => disagreementsOf(guest, this.#guests))
    const first = look()
    await this.#clock.pass(2 * seconds)
    for (const what of look()) if (first.includes(what)) this.#wrong.push(`${when}, ${what}`)
  }

  /** What is said now is on every screen in the room, once. */
  async #talk(): Promise<void> {
    const said: { readonly text: string; readonly roomId: string }[] = []
    for (const { name, room, window } of this.#guests) {
      if (!room?.canUseRoomInteractions(room.currentRoomId)) continue
      said.push({ text: `${name}在`, roomId: room.currentRoomId })
      window!.run(() => void room.messages.sendRoomMessage(`${name}在`).catch(() => {}))
      await this.#clock.pass(500)
    }
    await this.#clock.pass(3 * seconds)
    for (const { name, room } of this.#guests) {
      if (!room?.state.snapshot) continue
      const feed = room.currentRoom.messageFeed.filter(({ kind }) => kind === 'publicChat')
      const texts = feed.map(({ text }) => text)
      const doubled = texts.find((text, at) => texts.indexOf(text) !== at)
      if (doubled) this.#wrong.push(`talk: ${name} reads “${doubled}” again`)
      for (const { text, roomId } of said) {
        const count = texts.filter((each) => each === text).length
        if (roomId === room.currentRoomId && count !== 1)
          this.#wrong.push(`talk: ${name} reads “${text}” ${count} times`)
      }
    }
  }

  /** Each phone is told of what changes in the room it is in, and in no other one. */
  async #changeRooms(): Promise<void> {
    const { sandbox } = this.#town
    for (const { window } of this.#guests) window!.changedRoomIds.clear()
    sandbox.world.transaction(() => {
      for (const roomId of this.#roomIds) sandbox.service(ImService).writeRoomEntries(roomId, { change: '1' })
    })
    await this.#clock.pass(2 * seconds)
    for (const { name, room, window } of this.#guests) {
      const changes = [...window!.changedRoomIds]
      const roomId = room?.state.snapshot?.roomId
      this.#wrong.push(...disagreements(name, { changes }, { changes: roomId ? [roomId] : [] }))
    }
  }

  async #leave(): Promise<void> {
    for (const { window } of this.#guests) window!.leave()
    await this.#clock.pass(5 * seconds)
    for (const guest of this.#guests) {
      const { name, userId, isMicrophoneOn, lostRoomIds, hadWindows } = guest
      if (isMicrophoneOn) this.#wrong.push(`left: the microphone of ${name} is on`)
      for (const roomId of this.#roomIds)
        if (memberOf(this.#rooms.find(roomId)!, userId))
          this.#wrong.push(`left: ${name} is still in ${roomId}`)
      for (const roomId of hadWindows ? [] : lostRoomIds)
        this.#wrong.push(`lost: ${name} was put out of ${roomId} unasked`)
    }
    for (const { window } of this.#guests) window!.vanish()
    await this.#clock.pass(0)
  }
}
