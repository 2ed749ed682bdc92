import { beforeEach, expect, test, vi } from 'vitest'
import { ApiFailure } from '../../../lib_base/net/api_result'
import { LiveRoomTown } from './live_room_town'

const toast = vi.hoisted(() => vi.fn())
vi.mock('../../../lib_base/widgets/basic/app_toast', () => ({ AppToast: { show: toast } }))
beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

/** In room a, with all that belongs to it. */
async function inRoom(town = new LiveRoomTown()) {
  const session = town.open()
  town.onEventAboutMe = () => void session.refreshSnapshot()
  const bound = session.bindRoom(town.previewOf('a'))
  await town.clock.pass(100)
  return { town, session, state: await bound }
}

test('entering brings the room, its chatroom and its sound; leaving leaves nothing', async () => {
  const { town, session, state } = await inRoom()
  expect(state).toMatchObject({ phase: 'active', chatroomPhase: 'joined', rtcPhase: 'joined' })
  expect(town.whereabouts).toEqual(['room a', 'chatroom a', 'sound a'])
  const left = session.leaveRoom()
  expect(session.leaveRoom()).toBe(left)
  await town.clock.pass(100)
  expect(await left).toMatchObject({ phase: 'idle', snapshot: undefined, lastErrorMessage: '' })
  expect([town.whereabouts, town.clock.pendingCount]).toEqual([[], 0])
})

test('who is refused reads why, and is nowhere', async () => {
  const town = new LiveRoomTown()
  town.trouble = () => new ApiFailure(403, '房间已关播')
  const { state } = await inRoom(town)
  expect(state).toMatchObject({ phase: 'failed', lastErrorMessage: '房间已关播', snapshot: undefined })
  expect([town.whereabouts, town.calls]).toEqual([[], ['join a']])
})
