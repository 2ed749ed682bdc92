import { emptySeats } from '../../sandbox/rooms/room'
import { Rooms } from '../../sandbox/rooms/rooms'
import type { LiveRoom } from '../../src/logic/live_room/live_room'
import type { LiveRoomSeatData } from '../../src/model/live_room/room/live_room_records'
import { isTaken, seatsOf } from '../../src/model/live_room/room/live_room_seats'
import type { LiveRoomMicApplicant } from '../../src/model/live_room/session/live_room_realtime_records'
import { AgoraService } from '../support/agora/agora_service'
import type { BadLine } from '../support/bad_line'
import type { RoomGuest } from './room_guest'
import type { Acts } from './walks'

/** Who does something, and which of several things that it can mean. */
export interface RoomTurn {
  readonly guest: RoomGuest
  /** The one in which the evening begins, and the other one. */
  readonly roomIds: readonly [string, string]
  readonly number: number
}

function blink({ town }: RoomGuest, line: BadLine, ms: number): void {
  line.set('cut')
  town.clock.after(ms, () => line.set('open'))
}
/** What is asked for is done or not, and nobody hears which. */
function loseAnswers({ guest: { line, town }, number }: RoomTurn): void {
  const { faults } = line
  const deaf = { ...faults, losesOneIn: 1 }
  line.faults = deaf
  town.clock.after(number * 5, () => {
    if (line.faults === deaf) line.faults = faults
  })
}
function setLines({ guest }: RoomTurn, state: Parameters<BadLine['set']>[0]): void {
  for (const line of [guest.line, guest.soundLine]) line.set(state)
}
function expire({ guest }: RoomTurn, ms: number): void {
  if (guest.town.agora) guest.town.sandbox.service(AgoraService).expire(guest.userId, ms)
}

const withPhone = {
  'enters a room': [
    6,
    ({ guest, roomIds, number }) => guest.room ?? guest.window?.enter(roomIds[number % 4 === 0 ? 1 : 0]),
  ],
  'enters a room on a shaky line': [
    3,
    ({ guest, roomIds, number }) => {
      guest.window?.enter(roomIds[0])
      guest.town.clock.after(number * 3, () => blink(guest, guest.soundLine, 300))
    },
  ],
  leaves: [3, ({ guest }) => guest.window?.leave()],
  'leaves and comes back': [3, ({ guest }) => guest.room && guest.window?.enter(guest.room.currentRoomId)],
  'loads the app anew': [2, ({ guest }) => guest.reload()],
  'opens another window': [
    3,
    ({ guest, roomIds, number }) => {
      guest.openOtherWindow()
      if (number % 4 > 0) guest.window?.enter(roomIds[number % 4 === 1 ? 1 : 0])
    },
  ],
  'turns to the other window': [3, ({ guest }) => guest.turnToOtherWindow()],
  'closes the other window': [2, ({ guest }) => guest.closeOtherWindow()],
  'looks at the app again': [2, ({ guest }) => guest.window?.look('resumed')],
  'turns to another app': [1, ({ guest }) => guest.window?.look('hidden')],
  'loses the lines': [2, (turn) => setLines(turn, 'cut')],
  'hears nothing any more': [2, (turn) => setLines(turn, 'dead')],
  'has lines again': [8, (turn) => setLines(turn, 'open')],
  'loses the line for a moment': [3, ({ guest, number }) => blink(guest, guest.line, number * 3)],
  'gets no answers for a moment': [2, loseAnswers],
  'loses the sound’s line for a moment': [
    4,
    ({ guest, number }) => blink(guest, guest.soundLine, number * 3),
  ],
  'loses the sound’s line': [3, ({ guest }) => guest.soundLine.set('cut')],
  'hears nothing of the sound’s service': [2, ({ guest }) => guest.soundLine.set('dead')],
  'has a token that is nearly over': [2, (turn) => expire(turn, 31_000)],
  'has a token that is over': [1, (turn) => expire(turn, 0)],
  'looks at a phone that slept': [
    2,
    (turn) => {
      expire(turn, 0)
      loseAnswers(turn)
    },
  ],
} satisfies Acts<RoomTurn>

/** Does nothing while the guest is in no room. */
const inRoom =
  (act: (room: LiveRoom, turn: RoomTurn) => unknown) =>
  async (turn: RoomTurn): Promise<void> => {
    const { room, window } = turn.guest
    if (room?.canUseRoomInteractions(room.currentRoomId))
      await window?.run(async () => act(room, turn)).catch(() => {})
  }
const onSeat = (isSomebodys: boolean, act: (room: LiveRoom, seat: LiveRoomSeatData) => unknown) =>
  inRoom((room, { number }) => {
    const seats = seatsOf(room.currentRoom).filter((seat) => isTaken(seat) === isSomebodys)
    const seat = seats[number % seats.length]
    return seat && act(room, seat)
  })
const toApplicant = (act: (applicants: LiveRoom['applicants'], one: LiveRoomMicApplicant) => unknown) =>
  inRoom(({ applicants }) => {
    const [one] = applicants.pending
    return one && act(applicants, one)
  })

/** What people do in voice rooms, and with their phones meanwhile. */
export const roomActs = {
  ...withPhone,
  'switches the microphone': [6, inRoom(({ audio }) => audio.toggleSelfMicrophone())],
  'says something': [
    4,
    inRoom(({ messages }, { guest, number }) =>
      messages.sendRoomMessage(`${guest.name} ${guest.clock.now()} ${number}`),
    ),
  ],
  'taps the large button': [3, inRoom(({ mic }) => mic.handleApplyMicTap())],
  'goes to the other room': [
    4,
    inRoom(({ pager, currentRoomId }, { roomIds }) =>
      pager.openRoom(roomIds.find((id) => id !== currentRoomId)!),
    ),
  ],
  'asks for a seat': [16, onSeat(false, ({ mic }, seat) => mic.applyMicToSeat(seat))],
} satisfies Acts<RoomTurn>

/** What those do who keep order there. */
export const moderatorActs = {
  ...roomActs,
  'takes a seat': [12, inRoom(({ mic }, { number }) => mic.upSeatSelf(number % 5))],
  'lets somebody up': [22, toApplicant((applicants, one) => applicants.approve(one))],
  'refuses somebody': [2, toApplicant((applicants, one) => applicants.reject(one, ''))],
  'mutes or unmutes somebody': [8, onSeat(true, ({ seats }, seat) => seats.toggleSeatMute(seat))],
  'takes somebody down': [3, onSeat(true, ({ seats }, seat) => seats.downSeat(seat))],
  'puts somebody out': [2, onSeat(true, ({ moderation }, seat) => moderation.kickUserFromRoom(seat))],
  'sees the room closed': [
    1,
    inRoom(({ currentRoomId }, { guest, number }) => {
      const { sandbox } = guest.town
      const closed = { isOpen: false, members: [], seats: emptySeats }
      if (number % 4 === 0)
        sandbox.world.transaction(() => sandbox.service(Rooms).change(currentRoomId, closed))
    }),
  ],
} satisfies Acts<RoomTurn>
