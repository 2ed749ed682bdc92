// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { chatTown, fromAnn } from '../../../logic/chat/fake_chat_town'
import { ChatMessageBubble } from './chat_message_bubble'
import { imageBubbleSize } from './image_bubble_size'

/**
 * Vitest moves vi.mock above the imports, so its factory could not reach an ordinary const.
 * vi.hoisted moves this one up as well.
 */
const openNoticeButton = vi.hoisted(() => vi.fn())
vi.mock('../../../routers/app_link_navigation', () => ({ openNoticeButton }))

/**
 * Wraps fields in the form of a custom message, for gifts, calls and notices alike.
 */
const custom = (name: string, fields: object) => ({
  messageType: 'nativeCustom',
  messageIdentifier: `KQ:${name}`,
  fields,
})
const own = { direction: 'send', senderUserId: 'me' }

/** A row of a real chat, and every tap that comes from it. */
async function show(message: object, targetUserId = 'ann') {
  // Each call makes a town of its own, so no messages or spies carry over from one case to the
  // next.
  const town = await chatTown()
  const chat = town.make({ targetUserId })
  const taps: string[] = []
  const note = (name: string) => async () => void taps.push(name)
  vi.spyOn(chat.sending, 'resendMessage').mockImplementation(note('retry'))
  vi.spyOn(chat.voice, 'toggle').mockImplementation(note('voice'))
  vi.spyOn(chat.giftEffects, 'replay').mockImplementation(note('gift'))
  vi.spyOn(chat.actions, 'callAgain').mockImplementation(note('call'))
  vi.spyOn(chat.actions, 'openCompanionSpace').mockImplementation(note('space'))
  vi.spyOn(chat.actions, 'openMySpace').mockImplementation(note('my space'))
  openNoticeButton.mockImplementation(note('notice'))
  const root = document.createElement('div')
  const row = chat.messages.rowOf(fromAnn(message))
  await act(() => render(<ChatMessageBubble chat={chat} message={row} showTime={false} />, root))
  // Buttons are clicked in document order. The avatar comes before the content, which is why
  // 'space' leads the expected taps, and in a failed message 'retry' follows 'my space'.
  for (const button of root.querySelectorAll('button')) button.click()
  // The article's last child is the row, and the row's last child is the content, so neither the
  // time nor the avatar adds to the text. It has to be read before the row is unmounted.
  const { textContent: text } = root.querySelector('article > :last-child > :last-child')!
  render(null, root)
  town.session.close()
  return { text, taps }
}

const order = '{"bizType":"ORDER_STATUS","serviceOrderId":"7"}'

// Texts of neighbouring elements run together: two gifts at 5 each give the name, `x2` and `10钻`,
// read as `玫瑰x210钻`. The gift with no fields counts as one and shows a word in place of its price.
test.each([
  ['a text', { text: ' 在吗 ' }, '在吗', ['space']],
  ['one that failed', { ...own, text: '在', sentStatus: 'failed' }, '在', ['my space', 'retry']],
  ['a voice message', { messageType: 'voice', duration: 3 }, '3"', ['space', 'voice']],
  ['one too short to count', { messageType: 'voice', duration: 0 }, '语音', ['space', 'voice']],
  [
    'a gift',
    custom('Gift', { giftName: '玫瑰', giftPriceDiamond: 5, giftCount: 2 }),
    '玫瑰x210钻',
    ['space', 'gift'],
  ],
  ['a gift without a price', custom('Gift', {}), '礼物x1礼物', ['space', 'gift']],
  ['a call', custom('CallSummary', { outcome: 'CALLER_CANCELLED' }), '语音通话对方已取消', ['space', 'call']],
  ['news of an order', { text: '退款已通过', extra: order }, '退款已通过查看详情', ['space', 'notice']],
  ['a kind that nobody knows', { messageType: 'unknown', objectName: 'X' }, '[暂不支持的消息]', ['space']],
])('%s says what it is, and its taps lead on', async (_, message, text, taps) => {
  expect(await show(message)).toEqual({ text, taps })
})

// The blank path is a single space, and it gives no button at all. In the chat with the system
// sender even a plain text has no avatar to tap.
test('a notice has a bell that leads nowhere, and a button only when it says where to', async () => {
  const notice = (path: string) => ({
    ...custom('SysNotify', { content: '已接单', button: { text: '查看', path } }),
    senderUserId: 'VT_SYS_001',
  })
  expect(await show(notice('/orders/center'))).toEqual({ text: '已接单查看', taps: ['notice'] })
  expect(await show(notice(' '))).toEqual({ text: '已接单', taps: [] })
  expect(await show({ text: '你好' }, 'VT_SYS_001')).toEqual({ text: '你好', taps: [] })
})

// Each row holds ratio, width and height. At 0.5 a width of 150 would need a height of 300, so the
// height stops at 210 and the width becomes 105. At 3 the height would be 50 and is raised to 72,
// and at 0.2 the width would be 42 and is raised likewise.
test.each([
  [1, 150, 150],
  [0.5, 105, 210],
  [3, 150, 72],
  [0.2, 72, 210],
])('a picture of the ratio %d stands there at %d × %d', (ratio, width, height) => {
  expect(imageBubbleSize(ratio)).toEqual({ width, height })
})
