import { expect, test, vi } from 'vitest'
import { toasts } from '../../lib_base/testing/toasts'
import { LiveRoomUserItem } from '../../model/live_room/people/live_room_user_item'
import type { LiveRoomUserListArgs } from '../../model/live_room/people/live_room_user_list_args'
import { RoomUserListLogic } from './room_user_list_logic'

const user = (userId: string) => new LiveRoomUserItem({ userId, nickname: userId, avatar: '' })

async function open(remove: LiveRoomUserListArgs['remove'], load = async () => [user('ann'), user('bo')]) {
  const logic = new RoomUserListLogic({ list: 'blacklist', load, remove })
  logic.open()
  await Promise.resolve()
  return logic
}
const ids = ({ users }: RoomUserListLogic) => users.map(({ userId }) => userId)

test('one is let in again at a time, and stays on the list when that fails', async () => {
  const answers: ((error?: Error) => void)[] = []
  const remove = () =>
    new Promise<void>((done, fail) => {
      answers.push((error) => (error ? fail(error) : done()))
    })
  const logic = await open(remove)
  const failing = logic.remove(user('ann'))
  await logic.remove(user('bo'))
  expect([answers.length, [...logic.removingIds]]).toEqual([1, ['ann']])
  answers[0]?.(new Error('权限不足'))
  await failing
  expect([ids(logic), toasts]).toEqual([['ann', 'bo'], ['权限不足']])

  const removing = logic.remove(user(' ann '))
  answers[1]?.()
  await removing
  expect([ids(logic), toasts.at(-1)]).toEqual([['bo'], '已解除'])

  toasts.length = 0
  const late = logic.remove(user('bo'))
  logic.close()
  answers[2]?.()
  await late
  expect(toasts).toEqual([])
})

test('a list that fails to load is there after another try', async () => {
  const load = vi.fn(async () => [user('ann')]).mockRejectedValueOnce(new Error('offline'))
  const logic = await open(undefined, load)
  await Promise.resolve()
  expect(logic.state).toBe('error')
  await logic.load()
  expect([logic.state, ids(logic)]).toEqual(['idle', ['ann']])
})
