import { beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { toasts } from '../../../lib_base/testing/toasts'
import { ImChatProfile } from '../../../model/im/im_chat_profile'
import { ImSysNotifyMessageContent } from '../../../model/im/im_sys_notify_message_content'
import type { ImConversation } from '../../../platform/im/im_conversation'
import type { ImMessage } from '../../../platform/im/im_message'
import { resolveNoticeTarget } from '../../../routers/app_action_link'
import { FakeRoom } from './fake_room'
import { messagePanelItemsOf } from './message_panel_rows'
import { liveRoomInvitationOf } from './room_invitation'
import { RoomMessagePanel } from './room_message_panel'

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
})

const chatWith = (
  targetId: string,
  sentTime: number,
  fields: Partial<ImConversation> = {},
): ImConversation => ({
  conversationType: targetId === 'VT_SYS_001' ? 'system' : 'private',
  targetId,
  lastMessage: {
    messageType: 'text',
    text: `${targetId}!`,
    sentTime,
    messageUId: `${sentTime}`,
  } as ImMessage,
  ...fields,
})

test('the panel shows the system notice and the latest chats, six in all', () => {
  const chats = [7, 2, 5, 3, 1, 6, 4].map((at) => chatWith(`u${at}`, at))
  const targets = (conversations: readonly ImConversation[]) =>
    messagePanelItemsOf(conversations).map(({ targetUserId }) => targetUserId)
  expect(targets(chats)).toEqual(['u7', 'u6', 'u5', 'u4', 'u3', 'u2'])
  expect(targets([...chats, chatWith('VT_SYS_001', 1)])).toEqual([
    'VT_SYS_001',
    ...['u7', 'u6', 'u5', 'u4', 'u3'],
  ])
  const empty = { lastMessage: undefined, operationTime: 9 }
  const drafts = [chatWith('silent', 0, empty), chatWith('draft', 0, { ...empty, draft: ' 在吗 ' })]
  expect(messagePanelItemsOf(drafts)).toMatchObject([{ targetUserId: 'draft', preview: '[草稿] 在吗' }])
})

function open(json = {}) {
  const room = new FakeRoom({ room: { roomName: '夜谈' }, ...json })
  const clock = new FakeClock()
  const here = {
    room,
    clock,
    chats: [chatWith('bo', 5, { unreadCount: 2 })],
    trouble: false,
    code: 0,
    sent: [] as { readonly to: string; readonly fields: object }[],
  }
  const panel = new RoomMessagePanel({
    room,
    clock,
    users: { isLogin: true, userId: 'me' },
    profiles: {
      prefetchProfiles: async (ids) =>
        new Map(ids.map((id) => [id, ImChatProfile.fromJson({ userId: id, nickname: `小${id}` })])),
    },
    im: {
      conversationRevision: 0,
      hasConfig: true,
      ensureConnected: async () => {},
      async fetchConversations() {
        await new Promise<void>((done) => void clock.after(10, done))
        if (here.trouble) throw new Error('x')
        return here.chats
      },
      async sendNativeCustomMessage({ targetId }, _, fields) {
        await new Promise<void>((done) => void clock.after(10, done))
        here.sent.push({ to: targetId, fields })
        return here.code
      },
    },
  })
  return { here, panel, [Symbol.dispose]: () => panel.close() }
}

test('what was seen doesn’t count as unread until there is something new', async () => {
  using opened = open()
  const { here, panel } = opened
  void panel.refresh()
  expect(panel.isLoading).toBe(true)
  // Something new comes while the first answer is on its way.
  await here.clock.pass(5)
  here.chats = [chatWith('bo', 6, { unreadCount: 3 })]
  void panel.refresh()
  await here.clock.pass(30)
  expect([panel.isLoading, panel.unreadCount, panel.items[0]?.title]).toEqual([false, 3, '小bo'])
  panel.markViewed()
  expect(panel.unreadCount).toBe(0)
  here.chats = [chatWith('bo', 7, { unreadCount: 4 })]
  void panel.refresh()
  await here.clock.pass(30)
  expect(panel.unreadCount).toBe(4)
})

test('a failure is told only while there is nothing to show', async () => {
  using opened = open()
  const { here, panel } = opened
  here.trouble = true
  void panel.refresh()
  await here.clock.pass(10)
  expect(panel.errorText).toBe('加载失败，请重试')
  here.trouble = false
  void panel.refresh()
  expect(panel.errorText).toBe('')
  await here.clock.pass(10)
  here.trouble = true
  void panel.refresh()
  await here.clock.pass(10)
  expect([panel.errorText, panel.items.length]).toEqual(['', 1])
})

test('somebody is asked into the room once, also by two quick taps', async () => {
  using opened = open()
  const { here, panel } = opened
  void panel.refresh()
  await here.clock.pass(10)
  const invite = async () => {
    const answers = [panel.inviteUser(panel.items[0]!), panel.inviteUser(panel.items[0]!)]
    await here.clock.pass(10)
    return Promise.all(answers)
  }
  here.code = 405
  expect(await invite()).toEqual([false, false])
  expect([here.sent.length, panel.items[0]?.inviteStatus]).toEqual([1, 'available'])
  here.code = 0
  expect(await invite()).toEqual([true, false])
  void panel.refresh()
  await here.clock.pass(10)
  expect(await invite()).toEqual([false, false])
  expect(here.sent.map(({ to }) => to)).toEqual(['bo', 'bo'])
  expect(toasts).toEqual([
    '邀请发送失败，请稍后重试',
    '邀请已发送',
    ...['已邀请过，请稍后再试', '已邀请过，请稍后再试'],
  ])
})

test.each([
  ['oneself', { targetUserId: 'me' }, '不能邀请自己'],
  ['the system', { targetUserId: 'VT_SYS_001' }, '暂未找到可邀请的聊天对象'],
  ['nobody', { targetUserId: ' ' }, '暂未找到可邀请的聊天对象'],
])('nobody invites %s', async (_, fields, words) => {
  using opened = open()
  const [item] = messagePanelItemsOf([chatWith('bo', 1)])
  expect(await opened.panel.inviteUser({ ...item!, ...fields })).toBe(false)
  expect(toasts).toContain(words)
  opened.here.room.hasClosed = true
  await opened.panel.inviteUser(item!)
  expect(toasts.at(-1)).toBe('房间已关播，暂时无法进入')
})

test('the back end’s notices lead to the system’s chat, whoever they name', () => {
  using opened = open()
  const [item] = messagePanelItemsOf([chatWith('VT_SYS_001', 1)])
  expect(opened.panel.chatArgsOf({ ...item!, targetUserId: '' })?.targetUserId).toBe('VT_SYS_001')
  const [chat] = messagePanelItemsOf([chatWith('bo', 1)])
  expect(opened.panel.chatArgsOf({ ...chat!, targetUserId: ' ' })).toBeUndefined()
  expect(toasts).toContain('当前暂无法打开该聊天')
})

test('an invitation leads into the room, and shows it as its card does', () => {
  const header = { ownerAvatar: 'https://x/o.png', visitorAvatars: ['', 'https://x/v.png'] }
  const room = {
    roomName: '夜谈 & 歌',
    coverUrl: 'https://x/c.png',
    heatText: '1.2w',
    tagText: '电台',
    header,
  }
  const { currentRoom } = new FakeRoom({ room })
  const { button, extra } = ImSysNotifyMessageContent.fromJson(liveRoomInvitationOf(currentRoom))
  const target = resolveNoticeTarget(button!.path, extra)
  expect(target).toMatchObject({
    routeArguments: {
      roomId: 'a',
      initialPreviewRoom: {
        summary: { roomName: '夜谈 & 歌', coverUrl: 'https://x/c.png', heatText: '1.2w', tagText: '电台' },
        header: { ownerAvatar: 'https://x/o.png' },
      },
    },
  })
  const { summary } = currentRoom
  const bare = currentRoom.copyWith({
    summary: { ...summary, coverUrl: '', heatText: '', tagText: '' },
    header: { ...currentRoom.header, ownerAvatar: '', visitorAvatars: [] },
  })
  const query = new URLSearchParams(liveRoomInvitationOf(bare).button.path.split('?')[1])
  expect([...query.keys()]).toEqual(['roomId', 'roomType', 'roomName'])
})
