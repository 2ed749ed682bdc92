import { beforeEach, expect, test, vi } from 'vitest'
import { LiveRoomTown } from './fake_live_room_town'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

/** On the way into room a, let in by the back end but not yet in the chatroom. */
async function atTheDoor() {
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

test('who is put out before the chatroom is joined hears it then', async () => {
  const { town, session } = await atTheDoor()
  const ends: string[] = []
  session.terminations.listen(({ message }) => ends.push(message))
  town.roomOf('a').isMeInside = false
  await town.clock.pass(2_000)
  expect([ends, session.state.phase]).toEqual([['你已被移出房间'], 'idle'])
})
