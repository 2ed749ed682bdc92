/*
 * Checks the room's public feed with the real RoomFeed, RoomEvents and RoomMessages on top of a
 * fake room. Chatroom events go in through room.tell, answers to sent messages through
 * room.answerMessage, and the tests look at the lines that result. Most cases are about one thing
 * being told twice, by an answer, an event or a notice, and still standing there once.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiFailure, LostAnswer } from '../../../lib_base/net/api_result'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { toasts } from '../../../lib_base/testing/toasts'
import { LiveRoomMessageSendResp } from '../../../model/live_room/session/live_room_replies'
import { FakeRoom, quickFrames } from './fake_room'
import { RecentKeys } from './recent_keys'
import { RoomEvents } from './room_events'
import { RoomFeed } from './room_feed'
import { RoomMessages } from './room_messages'

beforeEach(() => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

function open(json = {}) {
  const room = new FakeRoom(json)
  const clock = new FakeClock()
  const feed = new RoomFeed(room)
  const rights = { canViewMicApplicants: false }
  // A fresh one for each test. The default is shared by the whole app, and event 'e' of one test
  // would be a duplicate in the next.
  const knownEverywhere = new RecentKeys(9)
  const events = new RoomEvents({
    room,
    feed,
    rights,
    followers: [feed],
    knownEverywhere,
    clock: quickFrames,
  })
  return { room, clock, feed, events, messages: new RoomMessages(room, feed, clock) }
}

/**
 * The event and the answer share the id 'e', but only the event brings a nickname and only the
 * answer an avatar.
 */
const said = { id: 'e', type: 'SEND_MESSAGE', userId: 'me', payload: { content: '大家好', nickname: '小北' } }
const answer = LiveRoomMessageSendResp.fromJson({ eventId: 'e', content: '大家好', senderAvatar: 'face' })

// Whichever comes first takes the id. If it's the answer, the event is dropped as known; if it's
// the event, the answer is merged into its line and adds 'face' and the badge.
test.each(['answer first', 'event first'])('the user’s own message stands there once: %s', (order) => {
  const { room, feed, events } = open({ role: 'HOST' })
  const steps = [() => feed.addOwnMessage(answer, '大家好', 'a'), () => void room.tell(said)]
  for (const step of order === 'event first' ? steps.reverse() : steps) step()
  expect(room.currentRoom.messageFeed).toMatchObject([
    { id: 'e', text: '大家好', senderUserId: 'me', senderAvatar: 'face', badgeText: '房主' },
  ])
  events.close()
})

test('a message belongs to the room that it was written in', async () => {
  const { room, messages, events } = open()
  let arrive = (_: LiveRoomMessageSendResp) => {}
  room.answerMessage = () => new Promise((done) => (arrive = done))
  const sent = messages.sendRoomMessage('大家好')
  // The same words, trimmed, while the first send is still under way give back the same promise
  // rather than a second message.
  expect(messages.sendRoomMessage(' 大家好')).toBe(sent)
  // The screen moves on to room 'b' while the session stays in the first one. The answer must land
  // in the session's snapshot, and the later event in neither room.
  room.currentRoom = new FakeRoom({ roomId: 'b' }).currentRoom
  arrive(answer)
  expect(await sent).toBe(true)
  await room.tell({ ...said, id: 'later' })
  expect(room.lines).toEqual([])
  expect(room.state.snapshot?.room.messageFeed.map(({ text }) => text)).toEqual(['大家好'])
  events.close()
})

test('a message whose answer is lost counts as sent once the room has told of it', async () => {
  const { room, messages, events } = open()
  // This line has the same words but was there before the send, so it proves nothing and the first
  // send fails. Only 'e2', which arrives during the second send, counts as proof.
  await room.tell(said)
  room.answerMessage = async () => {
    throw new LostAnswer(1006, '请求超时')
  }
  expect(await messages.sendRoomMessage('大家好')).toBe(false)
  room.answerMessage = async () => {
    await room.tell({ ...said, id: 'e2' })
    throw new LostAnswer(1006, '请求超时')
  }
  expect(await messages.sendRoomMessage('大家好')).toBe(true)
  events.close()
})

test('the feed keeps its newest lines, and notices that say the same stand there once', () => {
  const { room, feed, events } = open({ messageFeedLimit: 3 })
  for (const text of ['1', '2', '2', '3', '2']) feed.addNotice({ text })
  // The second '2' repeats the line right above it and is dropped. That leaves 1, 2, 3, 2, and the
  // limit of 3 pushes out the '1'.
  expect(room.lines).toEqual(['2', '3', '2'])
  // The second 'k' is dropped for its key, although mayRepeat lets equal text through. Two lines
  // are added, and the limit keeps the last three.
  for (const key of ['k', 'k', 'l']) feed.addNotice({ text: '2', key, mayRepeat: true })
  expect(room.lines).toEqual(['2', '2', '2'])
  feed.addAnnouncement('x /y', '新公告')
  feed.addAnnouncement('z', '新公告')
  expect(room.currentRoom.messageFeed.at(-1)?.id).toBe('local_announcement_update_x_y')
  // The chat line pushes one '2' out of the full feed. Clearing then removes only the chat line,
  // so a notice and the announcement remain.
  void room.tell(said)
  feed.clearPublicMessages()
  expect(room.lines).toEqual(['2', '新公告'])
  events.close()
})

test('what a moderator does is told once, whatever the room calls the other one', () => {
  const { room, feed, events } = open()
  feed.addOwnNotice('10012 已被踢出房间', '10012', 'a')
  // Without the names, all three texts are the same. The first notice uses up the user's own
  // untold line and adds nothing; the second finds none left and gets its own line.
  for (const name of ['小北', '小南']) {
    feed.addNotice({ text: `${name} 已被踢出房间`, highlightText: name, key: name, mayRepeat: true })
  }
  expect(room.lines).toEqual(['10012 已被踢出房间', '小南 已被踢出房间'])
  events.close()
})

test('what can’t be sent says why, and only sent messages count as many', async () => {
  const { room, clock, messages, events } = open()
  // The toast is the latest one so far, perhaps from an earlier failure, so successful sends are
  // checked for true alone.
  const send = async (text: string) => [await messages.sendRoomMessage(text), toasts.at(-1)]
  expect(await send('  ')).toEqual([false, '请输入消息内容'])
  expect(await send('一'.repeat(51))).toEqual([false, '消息最多50字'])
  const { answerMessage } = room
  // A reply that names both a violation and a mute is shown as a mute. Text that isn't recognised
  // is shown as it came.
  for (const [said, shown] of [
    ['含有敏感词', '内容包含违规信息，请修改后再发送'],
    ['违规，已禁言', '你已被禁言，暂时无法发送'],
    ['请先绑定手机', '请先绑定手机'],
  ] as const) {
    room.answerMessage = () => Promise.reject(new ApiFailure(400, said))
    expect(await send('你好')).toEqual([false, shown])
  }
  room.answerMessage = answerMessage
  messages.composerDraft = ' 你好'
  // Each family is one visible character made of several code points, so 50 of them are still
  // within the limit. The draft stays because other words were sent.
  expect(await send('👨‍👩‍👧'.repeat(50))).toContain(true)
  expect(messages.composerDraft).toBe(' 你好')
  expect(await send(' 你好')).toContain(true)
  expect(messages.composerDraft).toBe('')
  await clock.pass(1_000)
  expect(await send('再见')).toContain(true)
  // Three sends have gone through, two at 0 ms and one at 1,000 ms, and a fourth is too many. The
  // refused ones before them didn't count. At 5,000 ms there is space again.
  expect(await send('晚安')).toEqual([false, '发送太快了，请稍后再试'])
  await clock.pass(4_000)
  expect(await send('晚安')).toContain(true)
  room.hasClosed = true
  expect(await send('还在吗')).toEqual([false, '房间已关播，暂时无法发送'])
  events.close()
})
