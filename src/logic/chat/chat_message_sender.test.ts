import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { RawReply } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import type { ChatDetailLogic } from './chat_detail_logic'
import { type ChatTown, chatTown, fromAnn, historyOf, hold, textsOf } from './fake_chat_town'

const dayMs = 86_400_000

let town: ChatTown
beforeEach(async () => {
  town = await chatTown()
})

const statesOf = (chat: ChatDetailLogic) => chat.messages.rows.map((row) => row.sendState)
const sentBy = (name: string) =>
  town.engine.calls.filter((call) => call.name === name).map(({ args }) => args[0] as Record<string, unknown>)

test('a text stands there at once, goes out once however often one taps, and keeps its row', async () => {
  const chat = await town.open()
  const goOut = hold(town.engine, 'sendMessage')
  const taps = [chat.sending.sendText(' 你好 '), chat.sending.sendText(' 你好 ')]
  expect(chat.sending.isSending).toBe(true)
  await town.clock.pass(0)
  const [echo] = chat.messages.rows
  expect([textsOf(chat), echo?.sendState, chat.sending.localSendCounter]).toEqual(['你好', 'sending', 1])
  goOut()
  expect(await Promise.all(taps)).toEqual([true, false])
  expect([statesOf(chat), chat.messages.rows[0]?.stableKey]).toEqual([['sent'], echo?.stableKey])
  expect([chat.sending.isSending, chat.messages.rows[0]?.message?.messageUId]).toEqual([false, 'uid-1'])
})

test('on a phone whose clock is slow, an answer stands below what it answers', async () => {
  town.engine.messages = historyOf(1).map((message) => ({ ...message, sentTime: town.clock.now() + 60_000 }))
  const chat = await town.open()
  await chat.sending.sendText('好')
  expect(textsOf(chat)).toBe('1 好')
})

test('on a phone whose clock is fast, what failed stands above what comes later', async () => {
  const { clock, engine, http } = town
  const api = new ApiClient(http, clock)
  http.on('GET /time', () => new RawReply('{"code":0}', 200, { date: 'Fri, 02 Jan 1970 00:00:00 GMT' }))
  await clock.pass(3 * dayMs)
  await api.getTyped('/time', String)
  const chat = await town.open({}, { api })
  engine.failures.sendMessage = 1
  await chat.sending.sendText('没发出去')
  engine.onMessageReceived?.(fromAnn({ text: '在吗', sentTime: dayMs + 60_000, messageUId: 'u' }), false)
  await clock.pass(0)
  expect(textsOf(chat)).toBe('没发出去 在吗')
})

test('500 characters go out, however many units each has; 501 and none don’t', async () => {
  const chat = await town.open()
  const send = (text: string) => chat.sending.sendText(text)
  expect([await send(' '), await send('👨‍👩‍👧'.repeat(501)), await send('👨‍👩‍👧'.repeat(500))]).toEqual([
    false,
    false,
    true,
  ])
  expect(toasts).toEqual(['消息最多500字'])
})

test('what fails says so and can be sent again, as the same message in the same place', async () => {
  const { engine } = town
  const chat = await town.open()
  engine.failures.sendMessage = 1
  expect(await chat.sending.sendText('一')).toBe(false)
  engine.failures.sendMessage = 0
  await chat.sending.sendText('二')
  const [failed] = chat.messages.rows
  expect([statesOf(chat), toasts]).toEqual([['failed', 'sent'], ['发送失败，请点击重试']])

  engine.refusals.sendMessage = 7
  if (failed) await chat.sending.resendMessage(failed)
  expect([statesOf(chat), toasts.at(-1)]).toEqual([['failed', 'sent'], '发送消息失败(code=7)'])
  engine.refusals.sendMessage = 0
  const row = chat.messages.rows[0]!
  const { conversationRevision } = town.session
  await Promise.all([chat.sending.resendMessage(row), chat.sending.resendMessage(row)])
  // The list puts the chat where it belongs now.
  expect(town.session.conversationRevision).toBeGreaterThan(conversationRevision)
  expect([statesOf(chat), textsOf(chat), chat.messages.rows[0]?.stableKey]).toEqual([
    ['sent', 'sent'],
    '一 二',
    failed?.stableKey,
  ])
  const sent = sentBy('sendMessage').filter(({ text }) => text === '一')
  expect(sent.map(({ messageId }) => messageId)).toEqual([undefined, 1, 1])
})

test.each(['refusals', 'failures'] as const)(
  'who signs out while a message is on its way reads nothing of its %s',
  async (how) => {
    const chat = await town.open()
    town.engine[how].sendMessage = 1
    const goOn = hold(town.engine, 'sendMessage')
    const sending = chat.sending.sendText('一')
    await town.users.clearLogin()
    goOn()
    expect([await sending, toasts]).toEqual([false, []])
  },
)

test('who is silenced in the middle of a chat reads why nothing goes out any more', async () => {
  const chat = await town.open()
  town.info = { banSendMsg: true }
  town.engine.failures.sendMessage = 403
  await chat.sending.sendText('一')
  await town.clock.pass(0)
  expect(chat.inputNotice).toBe('您当前暂不可发送消息')
})

test('without a connection a failed message stays failed and no recording goes out, with the reason', async () => {
  const chat = await town.open()
  town.engine.failures.sendMessage = 1
  await chat.sending.sendText('一')
  town.engine.changeStatus('suspend')
  toasts.length = 0
  await chat.sending.resendMessage(chat.messages.rows[0]!)
  await chat.sending.sendVoiceMessage(1000, '/v')
  const reason = '聊天服务连接中，请稍后再试'
  expect([statesOf(chat), toasts]).toEqual([['failed'], [reason, reason]])
})

test('pictures go out in the order in which they were picked, until one can’t be read', async () => {
  const picked = [
    { path: '/1.jpg', mediaType: 'image' },
    { path: '/2.gif', mediaType: 'gif' },
    { path: '/broken', mediaType: 'image' },
    { path: '/4.jpg', mediaType: 'image' },
  ] as const
  const mediaPickerService = { pickImages: vi.fn(async () => picked), captureImage: async () => undefined }
  const chat = await town.open({}, { mediaPickerService })
  const { createImageMessage } = town.engine
  town.engine.createImageMessage = async (id, path) => {
    if (path === '/broken') throw new Error('图片已损坏')
    return createImageMessage.call(town.engine, id, path)
  }
  const { sending } = chat
  await Promise.all([sending.pickAndSendGalleryImages(), sending.pickAndSendGalleryImages()])
  expect(mediaPickerService.pickImages).toHaveBeenCalledOnce()
  expect(sentBy('sendMediaMessage').map(({ local }) => local)).toEqual(['/1.jpg', '/2.gif'])
  expect([sending.isSending, toasts]).toEqual([false, ['图片已损坏']])
  expect(await sending.captureAndSendImage()).toBe(false)
})

test('a voice message lasts at least a second', async () => {
  const chat = await town.open()
  expect([
    await chat.sending.sendVoiceMessage(400, ' /v '),
    await chat.sending.sendVoiceMessage(9, ' '),
  ]).toEqual([true, false])
  expect(chat.messages.rows.map((row) => [row.voiceDurationSeconds, row.localPath])).toEqual([[1, '/v']])
  expect(toasts).toEqual(['语音文件不存在，请重新录制'])
})

test('who leaves while a message goes out and comes back sees how it ended', async () => {
  const goOut = hold(town.engine, 'sendMessage')
  const chat = await town.open()
  const sent = chat.sending.sendText('你好')
  await town.clock.pass(0)
  chat.close()
  const next = await town.open()
  goOut()
  await sent
  await town.clock.pass(0)
  expect([textsOf(next), statesOf(next), toasts]).toEqual(['你好', ['sent'], []])

  town.engine.sendMessage = async () => Promise.reject(new Error('消息未送达'))
  const lost = next.sending.sendText('在吗')
  next.close()
  await lost
  expect(toasts).toEqual(['消息未送达'])
})
