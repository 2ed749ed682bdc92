import { expect, test, vi } from 'vitest'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import { ImCallMessageContent } from '../../model/im/im_call_message_content'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import { ChatPeerActions } from './chat_peer_actions'
import { chatTown } from './fake_chat_town'

const { push } = noteOpenedPages()

async function actionsIn(args: object = {}) {
  const chat = await (await chatTown()).open(args)
  const blacklist = { blockUser: vi.fn(async () => {}), unblockUser: vi.fn(async () => {}) }
  const startOutgoingCall = vi.fn(async () => true)
  toasts.length = 0
  const actions = new ChatPeerActions(
    chat,
    () => blacklist,
    () => ({ startOutgoingCall }),
  )
  return { actions, blacklist, chat, startOutgoingCall }
}

test('a block closes the field at once, and lasts when it can’t be taken back', async () => {
  const { actions, blacklist, chat } = await actionsIn()
  await Promise.all([actions.setBlocked(true), actions.setBlocked(true)])
  expect([chat.inputNotice, blacklist.blockUser.mock.calls]).toEqual([
    '你已拉黑对方，无法发送消息',
    [['ann']],
  ])
  blacklist.unblockUser.mockRejectedValueOnce(new TypeError('x is not a function'))
  await actions.setBlocked(false)
  expect(chat.statusText).toBe('已拉黑')
  await actions.setBlocked(false)
  expect(chat.inputNotice).toBe('')
  expect(toasts).toEqual(['已拉黑', '解除拉黑失败，请稍后重试', '已解除拉黑'])
})

test('a call that is tapped in the chat is made again in its own way', async () => {
  const { actions, startOutgoingCall } = await actionsIn()
  const row = (mediaMode: string) =>
    ({ callContent: ImCallMessageContent.fromJson({ mediaMode }) }) as unknown as ImChatMessageVm
  await actions.callAgain(row('video'))
  startOutgoingCall.mockRejectedValueOnce(new TypeError('x is undefined'))
  await actions.callAgain(row('audio'))
  const call = (mediaMode: string) => [expect.objectContaining({ mediaMode, targetUserId: 'ann' })]
  expect(startOutgoingCall.mock.calls).toEqual([call('video'), call('audio')])
  expect(toasts).toEqual(['通话服务初始化失败，请稍后重试'])
})

test('nobody calls, visits, blocks or reports the system', async () => {
  const { actions, blacklist, startOutgoingCall } = await actionsIn({ targetUserId: 'VT_SYS_001' })
  await actions.startAudioCall()
  await actions.openCompanionSpace()
  await actions.setBlocked(true)
  await actions.openReport()
  expect(toasts).toEqual([
    '系统通知暂不支持发起通话',
    '系统通知暂不支持查看主页',
    '系统通知暂不支持拉黑',
    '系统通知暂不支持举报',
  ])
  expect([push, blacklist.blockUser, startOutgoingCall].flatMap(({ mock }): unknown[] => mock.calls)).toEqual(
    [],
  )
})
