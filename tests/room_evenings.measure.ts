/*
 * Plays random evenings of five guests in two rooms over bad lines, and then checks that the
 * phones and the sandbox agree on what is going on. The dice choose the faults, the acts and the
 * pauses, and a fake clock moves the time, so nothing waits for real seconds. After the acts the
 * lines are mended, failed entries and sound are tried again, and beliefs are compared twice: soon
 * for those in a room, and later for all. Last, everyone leaves, and nobody may be left behind.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Dice } from '../sandbox/core/dice'
import { emptySeats } from '../sandbox/rooms/room'
import { Rooms } from '../sandbox/rooms/rooms'
import { FakeClock } from '../src/lib_base/testing/fake_clock'
import '../src/lib_base/testing/toasts'
import type { LiveRoom } from '../src/logic/live_room/live_room'
import { isTaken, seatsOf } from '../src/model/live_room/room/live_room_seats'
import { goodLine } from './support/bad_line'
import { NearBackEnd } from './support/near_back_end'
import { disagreementsOf } from './support/room_beliefs'
import { RoomGuest } from './support/room_guest'
import { type Acts, chance, walks } from './support/walks'

beforeEach(() => {
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockReturnValue()
})

const seconds = 1_000

/** What people do with their phones. */
const withPhone: Acts<RoomGuest> = {
  leaves: [1, (guest) => guest.leave()],
  reloads: [1, (guest) => guest.reload()],
  'looks at the app again': [1, (guest) => guest.look('resumed')],
  'loses the line': [1, ({ line }) => line.set('cut')],
  'hears nothing any more': [1, ({ line }) => line.set('dead')],
  'has a line again': [3, ({ line }) => line.set('open')],
}

/** What they do in a room. */
function inRoom(dice: Dice, roomIds: readonly string[]) {
  // Picks among the taken or the free seats of the room as this phone sees it, which may be out of
  // date. There may be no such seat, and toSomebody then does nothing.
  const seatOf = ({ currentRoom }: LiveRoom, isSomebodys: boolean) =>
    dice.pick(seatsOf(currentRoom).filter((seat) => isTaken(seat) === isSomebodys))
  const toSomebody =
    (act: (room: LiveRoom, seat: ReturnType<typeof seatOf>) => unknown) => (room: LiveRoom) => {
      const seat = seatOf(room, true)
      return seat && act(room, seat)
    }
  const everybody: Acts<LiveRoom> = {
    'switches the microphone': [2, ({ audio }) => audio.toggleSelfMicrophone()],
    'says something': [1, ({ messages }) => messages.sendRoomMessage('大家好')],
    'taps the large button': [1, ({ mic }) => mic.handleApplyMicTap()],
    'goes to the other room': [
      1,
      ({ pager, currentRoomId }) => pager.openRoom(roomIds.find((id) => id !== currentRoomId)!),
    ],
  }
  const listeners: Acts<LiveRoom> = {
    ...everybody,
    'asks for a seat': [6, (room) => room.mic.applyMicToSeat(seatOf(room, false))],
  }
  const moderators: Acts<LiveRoom> = {
    ...everybody,
    'takes a seat': [2, ({ mic }) => mic.upSeatSelf(dice.roll(0, 4))],
    'lets somebody up': [
      8,
      ({ applicants }) => applicants.pending.slice(0, 1).map((one) => applicants.approve(one)),
    ],
    'refuses somebody': [
      1,
      ({ applicants }) => applicants.pending.slice(0, 1).map((one) => applicants.reject(one, '')),
    ],
    'mutes or unmutes somebody': [3, toSomebody(({ seats }, seat) => seats.toggleSeatMute(seat))],
    'takes somebody down': [1, toSomebody(({ seats }, seat) => seats.downSeat(seat))],
    'puts somebody out': [1, toSomebody(({ moderation }, seat) => moderation.kickUserFromRoom(seat))],
  }
  return { listeners, moderators }
}

/** Five people, two of whom keep order, over lines that lose, delay and double what they carry. */
async function evening(dice: Dice): Promise<readonly string[]> {
  const clock = new FakeClock()
  const backEnd = new NearBackEnd(clock)
  const { sandbox } = backEnd
  const rooms = sandbox.service(Rooms)
  rooms.tellsEntriesFirst = dice.roll(0, 1) === 0
  const guests = ['房主', '管理员', '小北', '阿文', '路人'].map(
    (name) => new RoomGuest(name, backEnd, clock, dice),
  )
  const [owner, helper] = guests as [RoomGuest, RoomGuest]
  const nobody = { seats: emptySeats, members: [], ownerUserId: owner.userId }
  const staff = { [helper.userId]: 'admin' } as const
  // Each room is a copy of the first one there. The people and the staff come later in the object,
  // so they replace those of the copy.
  const roomIds = [1, 2].map(() => rooms.add({ ...rooms.all()[0]!, ...nobody, staff }).id)
  const faults = {
    delayMs: dice.pick([20, 200, 1_500, 6_000]),
    losesOneIn: dice.pick([10, 30, Number.POSITIVE_INFINITY]),
    doublesOneIn: 10,
  }
  // All five lines share the same faults for the whole evening, until they are mended below.
  for (const { line } of guests) line.faults = faults

  const story: string[] = []
  const { listeners, moderators } = inRoom(dice, roomIds)
  const live = async (guest: RoomGuest) => {
    const { room, name } = guest
    // Noted before the act is done, so the story also holds acts that fail or never finish.
    const does = (what: string) => story.push(`${name} ${what}`)
    if (!room) {
      does('enters')
      // The first room stands twice among the three choices, which favours it, so that people
      // meet.
      guest.enter(dice.pick([roomIds[0]!, ...roomIds]))
    } else if (dice.roll(1, 3) === 1 || !room.canUseRoomInteractions(room.currentRoomId)) {
      const [what, act] = chance(dice, withPhone)
      does(what)
      act(guest)
    } else {
      const [what, act] = chance(dice, guest === owner || guest === helper ? moderators : listeners)
      does(what)
      await act(room)
    }
  }
  for (const guest of guests) guest.enter(roomIds[0]!)
  for (let step = dice.roll(10, 100); step > 0; step--) {
    // Not awaited: an act may need the fake clock to go on, and that happens only in the next
    // line, so waiting here could last forever. It also lets acts overlap. Acts that fail are a
    // part of the evening and don't end it.
    live(dice.pick(guests)).catch(() => {})
    await clock.pass(dice.pick([0, 50, 400, 3 * seconds, 10 * seconds]))
  }

  // The lines are good again, and people try again what has failed.
  for (const { line } of guests) {
    line.faults = goodLine
    line.set('open')
  }
  // A beat is 15 seconds, so 2 beats are half a minute and the 7 later ones 105 seconds. Each beat
  // ends with new tries, which need the next passing of time to finish; that is why they aren't
  // awaited.
  const goOn = async (beats: number) => {
    for (let beat = 0; beat < beats; beat++) {
      await clock.pass(15 * seconds)
      for (const { room } of guests) {
        if (room?.audio.canRetryRtcRecovery) void room.audio.retryRtcRecovery()
        if (room?.entry.errorText && !room.state.snapshot) void room.entry.retryCurrentRoom()
      }
    }
  }
  /** What has only just happened may still be on its way. */
  const judge = async (when: string, some: readonly RoomGuest[]) => {
    // Only what is wrong at both looks, two seconds apart, is reported. A seat that one phone has
    // not heard of yet at the first look but knows at the second is no disagreement.
    const look = () => some.flatMap((guest) => disagreementsOf(guest, guests, sandbox))
    const first = look()
    await clock.pass(2 * seconds)
    return look().flatMap((what) => (first.includes(what) ? `${when}, ${what}` : []))
  }
  await goOn(2)
  // Those without a room are left out of the first judgement: the back end may still count them as
  // present until it gives up on them.
  const there = guests.filter(({ room }) => room)
  const soon = await judge('soon', there)
  // By then the back end has given up on those who went without a word.
  await goOn(7)
  const late = await judge('in the end', guests)
  for (const guest of guests) guest.close()
  await clock.pass(2 * seconds)
  // All guests have closed by now, so each member that a room still lists is one that was not
  // taken out.
  const left = roomIds.flatMap((id) =>
    rooms.find(id)!.members.map(({ userId }) => `${userId} is still there`),
  )
  sandbox.close()
  const lost = guests.flatMap(({ name, lostRoomIds }) =>
    lostRoomIds.map((id) => `${name} was put out of ${id} unasked`),
  )
  const wrong = [...soon, ...late, ...left, ...lost]
  // A good evening gives an empty list. Otherwise the last entry holds the faults and all acts in
  // their order, to tell how it came about.
  return wrong.length === 0 ? [] : [...wrong, `${JSON.stringify(faults)} ${story.join(', ')}`]
}

test('after whatever evening in whatever rooms, all agree who sits where, who may what, and who is heard', {
  timeout: 3_600_000,
}, async () => {
  expect(await walks('room evenings', evening)).toEqual([])
})
