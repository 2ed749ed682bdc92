/*
 * Opens chats against a fake town and checks what they show, send and mark as read. A test first
 * sets the fake engine's messages, status or failures and the answer about the other person, then
 * opens the chat, because the opening reads them. The town is built anew before each test, so such
 * changes don't carry over. `clock.pass(0)` lets answers that are due arrive before the next
 * check, and `hold` keeps an engine call waiting until the function it returns is called.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { leavesNothing } from '../../lib_base/testing/leaves_nothing'
import { toasts } from '../../lib_base/testing/toasts'
import { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import { blockChanges } from '../../service/social/block_changes'
import { type ChatTown, chatTown, fromAnn, historyOf, hold, textsOf } from './fake_chat_town'

let town: ChatTown
beforeEach(async () => {
  town = await chatTown()
})

test('a chat of ten thousand messages reads as little as one of ten', async () => {
  town.engine.messages = historyOf(10_000)
  const chat = await town.open()
  expect([chat.messages.rows.length, chat.messages.hasMoreHistory, chat.isInitializing]).toEqual([
    20,
    true,
    false,
  ])
  const reads = town.engine.calls.filter(({ name }) => name === 'getMessages')
  // Two reads of twenty leave 20 rows, not 40, and neither their number nor their size follows the
  // 10,000 messages.
  expect(reads.map(({ args }) => args[3])).toEqual([20, 20])
})

// The cases also pin the order of the checks: the last one is a companion and blocked, and blocked
// wins. In the third the role comes from the chat info and there is no skill card, hence no
// orders.
test.each([
  ['在线', true, {}, {}],
  ['离线', false, { available: false }, {}],
  ['不可接单', false, {}, { roles: ['COMPANION'] }],
  ['已拉黑', false, { isCompanion: true }, { isBlocked: true }],
])('below the name stands %s', async (status, isReachable, profile, info) => {
  Object.assign(town, { profile, info })
  const chat = await town.open()
  expect([chat.pageTitle, chat.statusText, chat.isPeerReachable]).toEqual(['安', status, isReachable])
})

test('nobody answers the system account', async () => {
  // The info allows input, so what hides the panel here is the conversation's type alone.
  town.info = { showInput: true }
  const chat = await town.open({ targetUserId: 'VT_SYS_001' })
  expect([chat.conversationType, chat.statusText, chat.shouldShowInputPanel]).toEqual([
    'system',
    '官方通知',
    false,
  ])
  // Writing is closed, reading isn't: a message from the system account still becomes a row.
  town.engine.receive(fromAnn({ targetId: 'VT_SYS_001', conversationType: 'system' }))
  await town.clock.pass(0)
  expect(textsOf(chat)).toBe('在吗')
})

// The first case is banned and has blocked the other one as well; the ban is named, as it is
// checked first.
test.each([
  ['您当前暂不可发送消息', { banSendMsg: true, isBlocked: true }],
  ['你已拉黑对方，无法发送消息', { isBlocked: true }],
  ['当前会话不支持输入', { showInput: false }],
])('%s', async (reason, info) => {
  town.info = info
  const chat = await town.open()
  expect(await chat.sending.sendText('你好')).toBe(false)
  // The reason is shown once as a toast, and the text never gets as far as the engine.
  expect([chat.sendUnavailableReason, toasts]).toEqual([reason, [reason]])
  expect(town.engine.countOf('sendMessage')).toBe(0)
})

test('an answer from before a block doesn’t take it back', async () => {
  const answers: ((info: ImChatInfoVm) => void)[] = []
  // Every request stays open until the test answers it, so a block can fall between question and
  // answer.
  const fetchChatInfo = () => new Promise<ImChatInfoVm>((answer) => answers.push(answer))
  const chat = await town.open({}, { imApi: { fetchChatInfo } })
  blockChanges.emit({ userId: 'ann', isBlocked: true })
  for (const isBlocked of [false, true]) {
    // The oldest request was made before the block, so its `false` is out of date and must not
    // lift the notice. The next answer, `true`, agrees with the block.
    answers.shift()?.(ImChatInfoVm.fromJson({ isBlocked }))
    await town.clock.pass(0)
    expect(chat.inputNotice).toBe('你已拉黑对方，无法发送消息')
  }
})

test('where messaging is not set up, nobody writes for nothing', async () => {
  vi.spyOn(town.session, 'hasConfig', 'get').mockReturnValue(false)
  const chat = town.make()
  // There is no wait after opening, so the first check meets the chat while it still loads and the
  // missing configuration isn't told yet.
  chat.open()
  expect(chat.inputNotice).toBe('')
  await town.clock.pass(0)
  expect(chat.inputNotice).toBe('聊天服务配置缺失，请稍后重试')
})

test('nobody waits for the history to say something', async () => {
  const { engine, session } = town
  // Sending needs a connection, so it is made first; what stays open below is then the history
  // alone.
  await session.ensureConnected()
  engine.messages = historyOf(2)
  const go = hold(engine, 'getMessages')
  const chat = await town.open()
  expect([chat.isInitializing, await chat.sending.sendText('在吗')]).toEqual([true, true])
  go()
  await town.clock.pass(0)
  // The history comes after the sent text but is placed above it, by time and not by arrival.
  expect([chat.isInitializing, textsOf(chat)]).toEqual([false, '1 2 在吗'])
})

test('a chat that was opened without a connection is made good when there is one', async () => {
  const { engine } = town
  engine.messages = historyOf(30)
  engine.status = 'networkUnavailable'
  town.info = undefined
  const chat = await town.open()
  await chat.messages.loadMoreHistory()
  // All 30 messages are there, yet the list doesn't claim to have reached the end while it is
  // offline. It does so further down, once it could ask with a connection.
  expect([chat.messages.rows.length, chat.messages.hasMoreHistory]).toEqual([30, true])
  expect([chat.state, chat.connectionHint]).toEqual(['idle', '网络不可用，聊天能力已离线'])
  // The notice at the input stays empty without a connection; only an attempt to send is told of
  // it.
  expect([chat.inputNotice, chat.sendUnavailableReason]).toEqual(['', '聊天服务连接中，请稍后再试'])

  // The new info has to be in place before the status changes, since the connection makes the chat
  // ask again.
  town.info = { isBlocked: true }
  engine.changeStatus('connected')
  await town.clock.pass(0)
  expect([chat.connectionHint, chat.statusText]).toEqual(['', '已拉黑'])
  await chat.messages.loadMoreHistory()
  expect(chat.messages.hasMoreHistory).toBe(false)
})

test('who the other one is gets known also when the connection comes while the chat waits for it', async () => {
  const { clock, engine } = town
  engine.status = 'suspend'
  town.info = undefined
  const chat = await town.open()
  // In this state the chat goes on waiting instead of settling for what it has, as it does without
  // a network.
  expect([chat.isInitializing, chat.chatInfo.roles.size]).toEqual([true, 0])
  town.info = { roles: ['COMPANION'] }
  // With the history held, the connection arrives in the middle of the first load, the moment at
  // which asking for the info again could be missed.
  const go = hold(engine, 'getMessages')
  engine.changeStatus('connected')
  await clock.pass(0)
  go()
  await clock.pass(0)
  expect([chat.isInitializing, chat.isPeerCompanion]).toEqual([false, true])
})

// The opening shows 11 to 30. With 75 messages the 45 new ones are joined to them, which gives 11
// to 75. With 500 the gap is too wide: only the newest hundred, 401 to 500, stay, and the older
// rows go rather than leave a hole.
test.each([
  [75, 11],
  [500, 401],
])(
  'of %i messages that another window of this device got meanwhile, those from %i on are there',
  async (last, first) => {
    const { clock, engine } = town
    engine.messages = historyOf(30)
    const chat = await town.open()
    engine.changeStatus('unconnected')
    engine.messages = historyOf(last)
    engine.changeStatus('connected')
    await clock.pass(0)
    // For 75 and 11 the length is 65, which gives the numbers 11 to 75.
    const texts = Array.from({ length: last - first + 1 }, (_, at) => at + first)
    expect([textsOf(chat), chat.messages.hasMoreHistory]).toEqual([texts.join(' '), true])
  },
)

test('a connection that fails is told; a retry or the next connection ends it', async () => {
  const { engine } = town
  engine.failures.connect = 30002
  const chat = await town.open()
  const message = '聊天服务连接失败(code=30002)'
  // The error has a code of its own, 9999; the engine's 30002 appears only in the text.
  expect([chat.viewStateError, chat.initErrorMessage]).toEqual([{ code: 9999, message }, message])

  engine.messages = historyOf(1)
  // The connection still fails on this retry, but now there is a message to show, so the chat is
  // usable for reading. Both failures together give a single toast.
  await chat.retryInitialize()
  expect([chat.state, textsOf(chat), toasts]).toEqual(['idle', '1', [message]])
  engine.failures.connect = 0
  await chat.retryInitialize()
  expect([chat.initErrorMessage, chat.sendUnavailableReason]).toEqual(['', ''])
})

test('who has seen a chat and leaves before the connection is there has read it', async () => {
  const { clock, engine } = town
  engine.messages = historyOf(2)
  const go = hold(engine, 'connect')
  const chat = town.make()
  chat.open()
  // The page has to count as showing the chat when the history is there, or nothing would be
  // marked.
  const hide = chat.show()
  await clock.pass(0)
  hide()
  const reads = engine.calls.filter(({ name }) => name === 'clearUnreadCount').map(({ args }) => args[1])
  // The mark went out although `connect` is still held, so reading doesn't depend on the
  // connection.
  expect([chat.isInitializing, reads]).toEqual([true, [2000]])
  go()
  await clock.pass(0)
})

test('what comes while nobody looks at the chat is read when the user is back', async () => {
  const { clock, engine } = town
  const chat = town.make()
  chat.open()
  let hide = chat.show()
  await clock.pass(0)
  const reads = () =>
    engine.calls.filter(({ name }) => name === 'clearUnreadCount').map(({ args }) => args[1])
  // Each entry is a pair, how to leave and how to come back. Coming back to the page replaces
  // `hide`, since the old one has been used up.
  const looksAway = {
    'to another app': [() => town.move('hidden'), () => town.move('resumed')],
    'to another page': [
      async () => hide(),
      async () => {
        hide = chat.show()
      },
    ],
  } as const
  let sentTime = 0
  for (const [leave, comeBack] of Object.values(looksAway)) {
    await leave()
    const before = reads().length
    // Time and id differ from round to round, so the second message isn't taken for the first.
    engine.receive(fromAnn({ sentTime: ++sentTime, messageUId: `${sentTime}` }))
    await clock.pass(0)
    expect(reads()).toHaveLength(before)
    await comeBack()
    await clock.pass(0)
    // Coming back sends exactly one mark, and it carries the time of the message that came
    // meanwhile.
    expect(reads().slice(before)).toEqual([sentTime])
  }
})

test('a chat that closes at any moment leaves nothing, and nothing moves it afterwards', async () => {
  town.engine.messages = historyOf(30)
  // The numbers are turns of the microtask queue, so the chat is closed at different points of its
  // opening, the first before any answer could arrive.
  for (const turns of [0, 1, 5, 20, 60]) {
    await leavesNothing(async (clock) => {
      const chat = town.make({}, { clock })
      chat.open()
      for (let turn = 0; turn < turns; turn++) await Promise.resolve()
      // An unsaved draft gives the closing something to write, and that write must come to an end
      // too.
      chat.draft.onDraftChanged('写到一半')
      chat.close()
      const { rows } = chat.messages
      town.engine.receive(fromAnn())
      await town.clock.pass(0)
      expect([chat.messages.rows, chat.isAlive]).toEqual([rows, false])
    })
  }
  // Loads that were cut short by closing are no failures to tell the user about.
  expect(toasts).toEqual([])
})
