/*
 * Checks how a session joins a room's chatroom and keeps its seats current from the chatroom's
 * entries when answers are slow, fail or arrive out of order. A fake town stands for the back end,
 * the chatroom and the sound, and its clock moves only when a test passes time, so the delays
 * decide what is still on its way at each step. The tests change the town, let time pass and then
 * compare the session's state with what the town knows.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { inRoom } from './fake_live_room_stay'
import { LiveRoomTown } from './fake_live_room_town'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

/** On the way into room a, let in by the back end but not yet in the chatroom. */
async function atTheDoor() {
  // With 300 ms for an answer, 700 ms bring the session to joining but not yet into the chatroom.
  // The expectation below stops a test here if that timing shifts, rather than letting it pass for
  // the wrong reason.
  const town = new LiveRoomTown()
  const session = town.open()
  town.delayMs = () => 300
  void session.bindRoom(town.previewOf('a'))
  await town.clock.pass(700)
  expect([session.state.chatroomPhase, town.chatrooms.size]).toEqual(['joining', 0])
  return { town, session }
}

test('who is put on a seat before the chatroom is joined is heard as soon as it is', async () => {
  const { town } = await atTheDoor()
  town.seatMe('a', 2)
  await town.clock.pass(3_000)
  expect(town.isMeHeardIn('a')).toBe(true)
})

test('who gets a seat is heard until they lose it, also where the entries come one by one', async () => {
  const { town, session } = await inRoom()
  const { clock, services, chatrooms } = town
  const tellOneByOne = async () => {
    chatrooms.add('a')
    const reading = services.chatrooms!.getAllEntries('a')
    await clock.pass(0)
    // One update for each entry, so the seats and whatever belongs with them reach the session in
    // separate events.
    for (const entry of await reading)
      town.entryChanges.emit({ operationType: 'update', roomId: 'a', entries: new Map([entry]) })
    await clock.pass(100)
  }
  // The answer comes first.
  chatrooms.clear()
  void session.commands.upSeat('t', 2)
  await clock.pass(100)
  await tellOneByOne()
  expect(town.isMeHeardIn('a')).toBe(true)
  chatrooms.clear()
  town.seatMe('a', -1)
  await tellOneByOne()
  expect(town.isMicrophoneOn).toBe(false)
})

test('who is put out before the chatroom is joined hears it then', async () => {
  const { town, session } = await atTheDoor()
  const ends: string[] = []
  session.terminations.listen(({ message }) => ends.push(message))
  // The room itself is already open, so it is the refused chatroom that makes the session find
  // out.
  town.roomOf('a').isMeInside = false
  await town.clock.pass(2_000)
  expect([ends, session.state.phase]).toEqual([['你已被移出房间'], 'idle'])
})

test('a chatroom that answers too late is joined soon after it no longer does, however long it did', async () => {
  const town = new LiveRoomTown()
  town.delayMs = () => 1_200
  const session = town.open()
  void session.bindRoom(town.previewOf('a'))
  await town.clock.pass(300_000)
  expect([session.state.phase, session.state.chatroomPhase]).toEqual(['active', 'failed'])
  town.delayMs = () => 0
  // Each failed attempt lengthens the rest before the next one. After five minutes of failures a
  // try still has to come within 20 seconds, which rests growing without a bound would miss.
  await town.clock.pass(20_000)
  expect([session.state.chatroomPhase, town.whereabouts]).toEqual([
    'joined',
    ['room a', 'chatroom a', 'sound a'],
  ])
  void session.leaveRoom()
  await town.clock.pass(100)
  // No timer may outlive the visit, neither one for another attempt nor one for reading the
  // entries.
  expect([town.whereabouts, town.clock.pendingCount]).toEqual([[], 0])
})

test('entries that change while they are read, or before the sound is there, aren’t undone', async () => {
  const town = new LiveRoomTown()
  const session = town.open()
  town.delayMs = () => 300
  void session.bindRoom(town.previewOf('a'))
  await town.clock.pass(1_300)
  expect(session.state.chatroomPhase).toBe('joining')
  town.delayMs = () => 0
  // The seat changes while the session is still joining. Seat 4 is at position 3 of the list that
  // is checked below.
  town.seatMe('a', 4)
  await town.clock.pass(5_000)
  const { room } = session.state.snapshot!
  expect(room instanceof Audio11SeatRoomViewData && room.seats[3]?.userId).toBe('me')
})

test('what was still on its way from an earlier visit to the chatroom isn’t taken for new', async () => {
  const { town, session } = await atTheDoor()
  town.delayMs = () => 0
  const { chatrooms } = town.services
  const readEntries = async () => {
    const reading = chatrooms!.getAllEntries('a')
    await town.clock.pass(0)
    return reading
  }
  const update = { operationType: 'update', roomId: 'a' } as const
  town.seatMe('a', 4)
  // This reading still has the user on seat 4, and it is delivered only after they have lost the
  // seat.
  const before = await readEntries()
  town.seatMe('a', -1)
  town.entryChanges.emit({ ...update, entries: before })
  await town.clock.pass(5_000)
  // Something else changes: the seats aren't told again.
  town.roomOf('a').revision++
  // Without the seats entry this update can't repair anything: had the old reading been taken for
  // new, the user would still be on seat 4 here.
  const entries = new Map([...(await readEntries())].filter(([key]) => key !== 'vt-seats'))
  town.entryChanges.emit({ ...update, entries })
  const { room } = session.state.snapshot!
  expect(room instanceof Audio11SeatRoomViewData && room.seats[3]?.userId).toBe('')
})

test('entries that can’t be read are read again', async () => {
  const town = new LiveRoomTown()
  const chatrooms = town.services.chatrooms!
  // Only the first reading fails; later ones go to the fake chatroom again and find the seat.
  vi.spyOn(chatrooms, 'getAllEntries').mockImplementationOnce(async () => {
    // The user gets a seat while the chatroom can't tell them.
    town.chatrooms.clear()
    town.seatMe('a', 4)
    town.chatrooms.add('a')
    throw new Error('不行')
  })
  const { session } = await inRoom(town)
  await town.clock.pass(2_000)
  const { room } = session.state.snapshot!
  expect(room instanceof Audio11SeatRoomViewData && room.seats[3]?.userId).toBe('me')
})

test('entries that couldn’t be read for minutes are read soon after they can be', async () => {
  const town = new LiveRoomTown()
  const reading = vi.spyOn(town.services.chatrooms!, 'getAllEntries').mockRejectedValue(new Error('不行'))
  await inRoom(town)
  await town.clock.pass(300_000)
  // Forgets the calls so far but keeps the readings failing, so what counts is that another
  // attempt is made within 15 seconds, not that it succeeds.
  reading.mockClear()
  await town.clock.pass(15_000)
  expect(reading).toHaveBeenCalled()
})
