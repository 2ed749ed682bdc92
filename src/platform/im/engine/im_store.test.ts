import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ImMessage } from '../im_message'
import { ImStore } from './im_store'

const ann = { conversationType: 'private', targetId: 'ann' } as const
let store: ImStore
let seq = 0

beforeEach(async () => {
  store = await ImStore.open(`im_${++seq}`)
})
afterEach(() => store.close())

const text = (sentTime: number, fields: Partial<ImMessage> = {}): ImMessage =>
  ({
    ...ann,
    messageType: 'text',
    text: `${sentTime}`,
    direction: 'receive',
    sentTime,
    messageUId: `uid ${sentTime}`,
    ...fields,
  }) as ImMessage

/** Commands aren't. */
const isKept = ({ messageType }: ImMessage) => messageType !== 'nativeCustom'
const receive = (...times: number[]) =>
  store.receive(
    times.map((time) => ({ seq: time, message: { ...text(time), receivedTime: time } })),
    isKept,
  )
const readTo = (time: number) => store.clearUnread(ann, time, isKept)

const unread = async () => (await store.conversations()).map(({ unreadCount }) => unreadCount)

test.each([
  ['was deleted', () => receive(1, 2).then(() => store.removeConversation(ann, 2))],
  ['comes from the service’s history', () => store.addHistory(ann, [text(1), text(2)], 0)],
])('a chat that %s has nothing unread for who is in it and writes', async (_, prepare) => {
  await prepare()
  await readTo(2)
  await store.saveUnsent(text(3, { direction: 'send', messageUId: undefined }))
  expect(await unread()).toEqual([0])
  await readTo(3)
  expect(await unread()).toEqual([0])
})

test('only what is here counts as read: a phone’s clock may be ahead', async () => {
  await receive(1, 2, 3)
  await readTo(2)
  expect(await unread()).toEqual([1])
  await readTo(1000)
  expect(await unread()).toEqual([0])
  await receive(4)
  expect(await unread()).toEqual([1])
})

test('what came with the service’s history and was read isn’t unread when it is delivered later', async () => {
  await store.addHistory(ann, [text(1)], 0)
  await readTo(1)
  await receive(1)
  expect(await unread()).toEqual([0])
})

test('a command that the service keeps in its history isn’t unread for who has read everything else', async () => {
  await receive(1)
  await store.addHistory(ann, [text(1), text(2, { messageType: 'nativeCustom' })], 0)
  await readTo(1)
  expect(await unread()).toEqual([0])
})

test('a batch in which messages come twice is taken in once', async () => {
  expect(await receive(1, 2, 1, 2, 3)).toHaveLength(3)
  expect(await receive(3, 4)).toHaveLength(1)
  expect(await unread()).toEqual([4])
})

test('after a message for which there was no room the service is asked again, until its list has come', async () => {
  const start = { sync: { store: 'a', seq: 0, completeFrom: 1 }, conversations: [] }
  await store.takeIn(start)
  await store.addHistory(ann, [], 0)
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  await expect(receive(2)).rejects.toThrow('full')
  put.mockRestore()
  await receive(3)
  const asks = async () => [(await store.syncState()).store, await store.completeFrom(ann)]
  expect(await asks()).toEqual(['', Number.POSITIVE_INFINITY])
  await store.takeIn(start)
  expect(await asks()).toEqual(['a', 1])
})

test.each([false, true])(
  'what the user did with chats stays, though the service’s list is older (goesOn: %s)',
  async (goesOn) => {
    const bo = { ...ann, targetId: 'bo' }
    await store.addMark(ann, { top: true })
    await store.addMark(ann, { muted: true })
    await store.addMark(ann, { readTime: 2 })
    await store.addMark(bo, { removedTime: 1, readTime: 1 })
    const cy = { ...ann, targetId: 'cy' }
    await store.changeConversation(cy, { draft: '写到一半' }, 1)
    await store.addMark(cy, { top: true })
    const conversations = [
      { ...ann, unreadCount: 2, lastMessage: text(2) },
      { ...bo, unreadCount: 1, lastMessage: text(1, bo) },
    ]
    await store.takeIn({ goesOn, sync: { store: 'a', seq: 0, completeFrom: 3 }, conversations })
    expect(await store.conversations()).toMatchObject([
      { targetId: 'ann', top: true, notificationLevel: 'blocked', unreadCount: 0 },
      { targetId: 'cy', top: true, draft: '写到一半' },
    ])
  },
)

test('a chat whose message waits to be sent stays as the user has marked it', async () => {
  await store.saveUnsent(text(1, { direction: 'send', messageUId: undefined }))
  await store.changeConversation(ann, { top: true, notificationLevel: 'blocked' }, 1)
  await store.takeIn({ sync: { store: 'a', seq: 0, completeFrom: 3 }, conversations: [] })
  expect(await store.conversations()).toMatchObject([{ top: true, notificationLevel: 'blocked' }])
})

test('what was done with a chat while there was no room holds until the user changes it', async () => {
  await receive(1)
  const pin = async (top: boolean, write = () => store.changeConversation(ann, { top }, 1, { top })) => {
    await store.unstoredMarks.write(ann, { top }, write)
    return (await store.conversations()).map((chat) => chat.top)
  }
  const full = () => Promise.reject(new DOMException('full', 'QuotaExceededError'))
  expect(await pin(true, full)).toEqual([true])
  expect(await pin(false)).toEqual([false])
})

test.each([false, true])('a chat that the service lists twice is there once (goesOn: %s)', async (goesOn) => {
  const chat = { ...ann, unreadCount: 1, lastMessage: text(1) }
  const sync = { store: 'a', seq: 0, completeFrom: 2 }
  await store.takeIn({ goesOn, sync, conversations: [chat, chat] })
  expect([await unread(), await store.page(ann, 0, 9)]).toMatchObject([[1], [{ text: '1' }]])
})
