/*
 * Pins down the conversation keys, message identities, preview texts, order routes and time
 * labels, and how leniently profiles and chat infos are read. Messages are plain objects cast to
 * ImMessage, holding just the fields a case needs, and times are passed in, so no engine or
 * running clock is involved.
 */
import { expect, test } from 'vitest'
import type { ImConversation } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'
import { ImChatInfoVm } from './im_chat_info_vm'
import { ImChatProfile } from './im_chat_profile'
import { buildImChatDetailLogicTag, ImChatRouteArgs } from './im_chat_route_args'
import { buildImConversationKey, normalizeImConversation } from './im_conversation_identity'
import { orderStatusActionButtonForMessage } from './im_message_action_util'
import { messageSendStateForMessage, messageStableId, previewTextForMessage } from './im_message_util'
import { formatChatTime, formatConversationTime, shouldShowMessageTime } from './im_time_util'
import { ImChatMessageVm } from './im_view_models'

/**
 * The given fields override the defaults, messageType included, so this also makes custom
 * messages. The blanks around 你好 show whether a result was trimmed.
 */
const text = (fields: Partial<ImMessage> = {}): ImMessage =>
  ({
    messageType: 'text',
    text: ' 你好 ',
    conversationType: 'private',
    targetId: '42',
    ...fields,
  }) as ImMessage

test('a conversation has one name, whoever opens it', () => {
  expect(buildImConversationKey('private', ' 42 ')).toBe('1:42')
  expect(buildImConversationKey('private', '')).toBe('1:unknown')
  // No conversation type is passed: the account's id, once trimmed, is enough to make this a
  // system conversation.
  const notices = new ImChatRouteArgs({ targetUserId: ' VT_SYS_001' })
  expect(buildImChatDetailLogicTag(notices)).toBe('chat_detail_4:VT_SYS_001')
  expect(notices.buildSdkConversation()).toEqual({ conversationType: 'system', targetId: 'VT_SYS_001' })
  expect(buildImChatDetailLogicTag(undefined)).toBe('chat_detail_missing')

  const padded: ImConversation = { conversationType: 'private', targetId: ' 42 ', unreadCount: 3, top: true }
  const sound = normalizeImConversation('private', '42', { conversation: padded })
  expect(sound).toEqual({ ...padded, targetId: '42' })
  // toBe asks for the very same object: a conversation that needs no repair is handed back as it
  // is, and its own type and id win over 'group' and '7'.
  expect(normalizeImConversation('group', '7', { conversation: sound })).toBe(sound)
})

test('a message keeps its identity from its making to the copy of the service', () => {
  const localExtra = 'veltrano_im_local_key:g1'
  // Both ids are there, and the local key wins, so the arrival of the uid doesn't change the
  // identity.
  expect(messageStableId(text({ localExtra, messageUId: 'abc' }))).toBe(localExtra)
  expect(messageStableId(text({ messageUId: ' abc ', messageId: 3 }))).toBe('message_uid:abc')
  expect(messageStableId(text({ messageId: 3 }))).toBe('message_id:3')
  // Without any id the parts are joined: 1 for 'receive', target 42, sender 7, receivedTime 9 as
  // there is no sentTime, and the trimmed text.
  expect(messageStableId(text({ direction: 'receive', senderUserId: '7', receivedTime: 9 }))).toBe(
    'message_fallback:1:42:7:9:你好',
  )
  // With 'nativeCustom' the message itself isn't searched for a payload, so the content has to
  // come from fields.
  const call = (fields: object) =>
    text({ messageType: 'nativeCustom', messageIdentifier: 'KQ:CallSummary', fields } as Partial<ImMessage>)
  expect(messageStableId(call({ callId: 'c1' }))).toBe('call_summary:c1')
  expect(messageStableId(call({ initiatorUserId: '1', peerUserId: '2', sentAtMillis: 5 }))).toBe(
    'call_summary:1:2:5',
  )
})

test('what a message says of itself', () => {
  expect(previewTextForMessage(text({ text: '  ' } as Partial<ImMessage>))).toBe('[暂不支持的消息]')
  const states = (['sending', 'canceled', 'read', 'sent', undefined] as const).map((sentStatus) =>
    messageSendStateForMessage(text({ sentStatus, direction: 'send' })),
  )
  // 'read' gives 'received' although the message is outgoing; the missing status gives 'sent'
  // because the direction is 'send'.
  expect(states).toEqual(['sending', 'failed', 'received', 'sent', 'sent'])
})

// The first text holds both 确认完成 and 申请退款, which is checked before 退款 alone; the third speaks of
// no refund and gets no button. The id 'a &b' is encoded, or its & would start another query
// parameter.
test.each([
  ['请确认完成，如有问题可申请退款', '/orders/detail?serviceOrderId=a%20%26b'],
  ['对方已申请退款', '/orders/refund/detail?serviceOrderId=a%20%26b'],
  ['请确认完成', undefined],
])('an order message "%s" leads to %s', (content, path) => {
  const extra = JSON.stringify({ bizType: 'ORDER_STATUS', serviceOrderId: 'a &b' })
  const message = text({ text: content, extra } as Partial<ImMessage>)
  expect(orderStatusActionButtonForMessage(message)?.path).toBe(path)
  // Extra that isn't JSON yields no order id, and so no button, whatever the text says.
  expect(orderStatusActionButtonForMessage({ ...message, extra: 'no json' })).toBeUndefined()
})

// Days are spans of 24 hours: 23:05 is under 9 hours ago and counts as 0 days, 7:00 is 25 hours
// ago and counts as 1. 1 March is 8 days back, past the 7 that still get a weekday. A time of 0
// reads as ''.
test.each([
  // Seen on Tuesday, 10 March 2026, at 8:00.
  [new Date(2026, 2, 9, 23, 5), '23:05', '23:05'],
  [new Date(2026, 2, 9, 7, 0), '昨天', '昨天 7:00'],
  [new Date(2026, 2, 6, 9, 30), '周五', '周五 9:30'],
  [new Date(2026, 2, 1, 9, 30), '3月1日', '3/1 9:30'],
  [new Date(2026, 1, 28, 9, 30), '2月28日', '2/28 9:30'],
  [new Date(2025, 11, 31, 9, 30), '2025年12月31日', '2025/12/31 9:30'],
  [new Date(0), '', ''],
])('%s reads %s in the list and %s in the chat', (date, inList, inChat) => {
  // Built from local parts like the rows above, so the labels don't depend on the time zone of the
  // machine.
  const now = new Date(2026, 2, 10, 8).getTime()
  expect(formatConversationTime(date.getTime(), now)).toBe(inList)
  expect(formatChatTime(date.getTime(), now)).toBe(inChat)
})

test('a time stands between messages that are more than three minutes apart', () => {
  const row = (sentTime: number) => new ImChatMessageVm({ message: text({ sentTime }) } as never)
  expect(shouldShowMessageTime(row(1), undefined)).toBe(true)
  // 180001 - 1 is exactly the gap of 180000 ms, which isn't enough; one millisecond more is.
  expect(shouldShowMessageTime(row(180_001), row(1))).toBe(false)
  expect(shouldShowMessageTime(row(180_002), row(1))).toBe(true)
})

test('profiles and chat infos are read leniently, but for their roles', () => {
  // The null uid gives way to userId, the unknown role 'x' is dropped, 'player' is added, and 0
  // reads as false. With no name given, the id is displayed.
  const profile = ImChatProfile.fromJson({ uid: null, userId: '42', roles: ['companion', 'x'], available: 0 })
  expect(profile).toMatchObject({ userId: '42', isCompanion: true, available: false, displayName: '42' })
  expect([...profile.roles]).toEqual(['companion', 'player'])
  expect(ImChatProfile.fromJson(profile.toJson())).toEqual(profile)
  // Roles given as bare text throw instead of being read as an empty list.
  expect(() => ImChatProfile.fromJson({ roles: 'PLAYER' })).toThrow()

  const info = ImChatInfoVm.fromJson({ isBlocked: 'yes', csOnlineCount: ' 12 ' })
  expect(info).toMatchObject({ showInput: true, banSendMsg: false, csOnlineCount: 12 })
  // 'yes' isn't taken for a boolean and leaves the field undefined, while ' TRUE ' counts despite
  // its blanks and capitals.
  expect([info.isBlocked, ImChatInfoVm.fromJson({ isBlocked: ' TRUE ' }).isBlocked]).toEqual([
    undefined,
    true,
  ])
})
