/*
 * The tests build events from plain JSON and check where each field is taken from and what the
 * getters derive from the message and payload. The last one sends chat messages through a real
 * EventStream, to see which of them come out as room events and with which chatroom and time.
 */
import { expect, test } from 'vitest'
import { EventStream } from '../../../lib_base/util/event_stream'
import type { ImMessage } from '../../../platform/im/im_message'
import type { ImReceivedMessage } from '../../im/im_session'
import { LiveRoomChatroomEvent } from './live_room_chatroom_event'
import { liveRoomChatroomEventStreamFromImMessages } from './live_room_event_message'

/**
 * Goes past the check in tryParse, so that events without id, type or message can be built too.
 */
const event = (json: object) => LiveRoomChatroomEvent.fromJson(json as Record<string, unknown>)

test('an event is read from its top or its payload', () => {
  const approved = event({
    id: 5,
    opType: ' approve-apply ',
    payload: '{"applicantUserId":"u","requestId":"a","revision":"3","rtc_grant_required":1}',
  })
  // The type is trimmed, its hyphen becomes an underscore, and case doesn't count, so "
  // approve-apply " meets APPROVE_APPLY.
  expect(approved).toMatchObject({ eventId: '5', type: 'approveApply', targetUserId: 'u', applyId: 'a' })
  expect([approved.sessionRevision, approved.rtcGrantRequired]).toEqual([3, true])
  // This type may have a line, but the event has no message, so none is added.
  expect([approved.shouldRefreshSnapshot, approved.shouldAppendSystemMessage]).toEqual([true, false])
  // Types are matched by the names they travel under: CLOSE_ROOM is known, the key closeRoom
  // isn't.
  expect(event({ type: 'closeRoom', sessionRevision: 0 })).toMatchObject({ type: 'unknown' })
  expect(event({ sessionRevision: -1 }).sessionRevision).toBeUndefined()
  // A message within the payload alone doesn't make an event.
  expect(LiveRoomChatroomEvent.tryParse({ payload: { message: '只有内容' } })).toBeUndefined()
})

test('an effect beside the payload wins over the one in it', () => {
  const gift = event({ animationUrl: 'new.svga', payload: { animationUrl: 'old.svga' } })
  expect(gift.effectBundle.fullScreenResource.url).toBe('new.svga')
  // The merge serves the effects only; the payload itself stays as it came.
  expect(gift.payload).toEqual({ animationUrl: 'old.svga' })
})

test.each([
  ['小北：你好: 大家', '小北', '你好: 大家'],
  ['大家好', '', '大家好'],
])('who said what in "%s"', (message, name, words) => {
  const said = event({ type: 'SEND_MESSAGE', message })
  expect([said.publicMessageSenderNickname, said.publicMessageContent]).toEqual([name, words])
  expect(said.shouldAppendSystemMessage).toBe(false)
})

// Ids may come as a list, as text with commas or as a JSON list in text. "[a,b" is no JSON, so it
// is split at its comma and keeps the bracket.
test.each([
  [
    [1, ' ', 'b'],
    ['1', 'b'],
  ],
  ['a, ,b', ['a', 'b']],
  ['["a",2]', ['a', '2']],
  ['[a,b', ['[a', 'b']],
  [undefined, []],
])('record ids from %j', (recordIds, ids) => {
  expect(event({ payload: { recordIds } }).giftRecordIds).toEqual(ids)
})

test('only the chatroom of a room tells of it', () => {
  const messages = new EventStream<ImReceivedMessage>()
  const heard: LiveRoomChatroomEvent[] = []
  const stop = liveRoomChatroomEventStreamFromImMessages(messages).listen((each) => heard.push(each))
  const say = (message: object) =>
    messages.emit({
      message: { conversationType: 'chatroom', targetId: 'c', sentTime: 9, ...message } as ImMessage,
      offline: false,
    })
  const custom = { messageType: 'nativeCustom', messageIdentifier: 'VT:LiveRoomEvent' }
  // The chatroom that the message came through replaces "elsewhere", and its sentTime of 9 fills
  // in for the time that the event lacks.
  say({ ...custom, fields: { type: 'CLOSE_ROOM', chatroomId: 'elsewhere' } })
  say({ ...custom, fields: { type: 'JOIN_ROOM', createdAtMillis: 5 } })
  // Neither this nor the next message is heard: one has another identifier, the other comes from a
  // private conversation although its text would parse.
  say({ ...custom, messageIdentifier: 'KQ:Gift', fields: { type: 'CLOSE_ROOM' } })
  say({ messageType: 'text', text: '{"type":"CLOSE_ROOM"}', conversationType: 'private' })
  stop()
  expect(heard.map(({ type, chatroomId, createdAtMillis }) => [type, chatroomId, createdAtMillis])).toEqual([
    ['closeRoom', 'c', 9],
    ['joinRoom', 'c', 5],
  ])
})
