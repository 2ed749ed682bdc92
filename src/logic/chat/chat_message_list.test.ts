/*
 * Runs the message list of a chat against a fake town, whose engine stands in for the message
 * service and whose clock moves when a test says so. A test gives the engine its messages, opens a
 * chat, lets more arrive or holds a call back, and then compares the rows. Passing zero time on
 * the clock lets pending work reach the rows before they are looked at. The cases cover merging,
 * paging, filtering, downloads and gift effects.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toasts } from '../../lib_base/testing/toasts'
import type { ImMessage } from '../../platform/im/im_message'
import { type ChatTown, chatTown, fromAnn, historyOf, hold, textsOf } from './fake_chat_town'

let town: ChatTown
beforeEach(async () => {
  town = await chatTown()
})

const gift = (fields: object, message: object = {}) =>
  fromAnn({ messageType: 'nativeCustom', messageIdentifier: 'KQ:Gift', fields, ...message })

test('a message that comes during the first read stays, in its place and once', async () => {
  const { clock, engine } = town
  engine.messages = historyOf(2)
  const answer = hold(engine, 'getMessages')
  const chat = await town.open()
  engine.onMessageReceived?.(fromAnn({ text: '新', sentTime: 2500, messageUId: 'new' }), false)
  // This message is also in the page that is still held back, so it arrives twice and must end as
  // one row: first "2 新", then "1 2 新".
  engine.onMessageReceived?.(historyOf(2)[1], false)
  await clock.pass(0)
  expect([textsOf(chat), chat.conversation.lastMessage?.messageUId]).toEqual(['2 新', 'new'])
  answer()
  await clock.pass(0)
  expect(textsOf(chat)).toBe('1 2 新')
})

test('what is read renews the rows, but none that has changed since the read began', async () => {
  const { clock, engine } = town
  engine.messages = historyOf(2)
  const chat = await town.open()
  const answer = hold(engine, 'getMessages')
  const reading = chat.messages.refreshLatest()
  const [first, second] = historyOf(2)
  engine.onMessageReceived?.({ ...first, text: '新' } as ImMessage, false)
  // The changed row has to be in the list before the page is answered. The list keeps it because
  // it wasn't there when the read began, while the untouched second row takes the page's "改".
  await clock.pass(0)
  engine.messages = [first!, { ...second, text: '改' } as ImMessage]
  answer()
  await reading
  expect(textsOf(chat)).toBe('新 改')
})

test('a gift that is shown before the service tells of it keeps its key, also after a reload', async () => {
  const chat = await town.open()
  const shown = { sentTime: 5, localExtra: 'veltrano_im_local_key:gift' }
  const { messages } = chat
  expect(
    messages.upsertMessage(messages.rowOf(gift({ giftRecordId: 'r', clientRequestId: 'c' }, shown))),
  ).toBe(true)
  expect(
    messages.upsertMessage(messages.rowOf(gift({ clientRequestId: 'd' }, { sentTime: 6, messageUId: 'v' }))),
  ).toBe(true)
  const keys = messages.rows.map((row) => row.stableKey)
  // Each shown gift shares just one id with what the service tells: the first its giftRecordId
  // "r", the second its clientRequestId "d". The other ids differ, even the messageUId, which goes
  // from "v" to "w".
  town.engine.receive(gift({ giftRecordId: 'r', clientRequestId: 'x' }, { sentTime: 5, messageUId: 'u' }))
  town.engine.receive(gift({ giftRecordId: 'q', clientRequestId: 'd' }, { sentTime: 6, messageUId: 'w' }))
  await town.clock.pass(0)
  await chat.retryInitialize()
  await town.clock.pass(0)
  expect(messages.rows.map((row) => row.stableKey)).toEqual(keys)
  expect(messages.rows.map(({ message }) => message?.messageUId)).toEqual(['u', 'w'])
})

test('older messages come page by page until there are none', async () => {
  const { engine } = town
  engine.messages = historyOf(45)
  const { messages } = await town.open()
  // The second call finds the first still loading and is ignored, so 20 rows become 40 and not 60.
  await Promise.all([messages.loadMoreHistory(), messages.loadMoreHistory()])
  expect([messages.rows.length, messages.hasMoreHistory]).toEqual([40, true])
  engine.failures.getMessages = 1
  await messages.loadMoreHistory()
  expect([messages.hasMoreHistory, messages.isLoadingMore, toasts]).toEqual([
    true,
    false,
    ['获取消息失败(code=1)'],
  ])
  // Only 5 of the 45 are left. A page shorter than 20, read with a connection, ends the history.
  engine.failures.getMessages = 0
  await messages.loadMoreHistory()
  expect([messages.rows.length, messages.rows[0]?.previewText, messages.hasMoreHistory]).toEqual([
    45,
    '1',
    false,
  ])
})

const newestAndOldest = (all: readonly ImMessage[]) => [...all.slice(0, 10), ...all.slice(-1)]
const unsent = () => [fromAnn({ text: '0', sentTime: 1, direction: 'send', sentStatus: 'failed' })]

test.each([
  ['before a newest message that is here already', newestAndOldest],
  ['after one that wasn’t sent', unsent],
])('what was said on another phone fills the gap %s', async (_, known) => {
  const { engine } = town
  const all = historyOf(60)
  engine.messages = known(all)
  const chat = await town.open()
  engine.messages = all
  // Reading goes on in pages of 20 until a page's oldest message is known or no later than the
  // earliest known row. Message 60 being known already must not stop it, or 11 to 40 would stay
  // missing.
  await chat.messages.refreshLatest()
  // A part is compared, not the whole, since the unsent "0" keeps its row beside the sixty.
  expect(textsOf(chat)).toContain(all.map((_, at) => at + 1).join(' '))
})

test('what belongs to another chat, or to nobody’s eyes, is no row', async () => {
  const signal = { messageType: 'nativeCustom', messageIdentifier: 'VT:CallSignal', fields: {} }
  town.engine.messages = [fromAnn(signal), fromAnn({ text: '1', sentTime: 1 })]
  const chat = await town.open()
  for (const fields of [signal, { targetId: 'bo' }, { conversationType: 'group' }])
    town.engine.receive(fromAnn(fields))
  await town.clock.pass(0)
  expect(textsOf(chat)).toBe('1')
})

test('a picture is fetched once, and its row then has the file', async () => {
  const { engine } = town
  engine.messages = [fromAnn({ messageType: 'image', remote: '/a.jpg', sentTime: 1, messageUId: 'a' })]
  const arrive = hold(engine, 'downloadMediaMessage')
  const { messages } = await town.open()
  // The picture comes by again while its download is held, and the key of the running download
  // prevents a second one.
  await messages.refreshLatest()
  const paths = () => messages.imagePreviewMessages.map((row) => row.localPath)
  expect(paths()).toEqual([''])
  arrive()
  await town.clock.pass(0)
  expect([paths(), engine.countOf('downloadMediaMessage')]).toEqual([['/downloaded'], 1])
})

test('only a gift that comes now plays its effect', async () => {
  const chat = await town.open()
  const played = vi.spyOn(chat.giftEffects, 'playNew')
  // The flag marks a gift that isn't coming just now, so its effect must not play.
  town.engine.receive(gift({ giftRecordId: 'old' }), true)
  town.engine.receive(gift({ giftRecordId: 'new' }))
  await town.clock.pass(0)
  expect(played.mock.calls.map(([row]) => row.giftContent?.giftRecordId)).toEqual(['new'])
})
