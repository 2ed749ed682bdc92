import { expect, test } from 'vitest'
import type * as Messages from './support/chat_messages'
import { useWorkbench } from './support/workbench'

const workbench = useWorkbench()

async function open() {
  const window = await workbench.open()
  return <Result>(work: (messages: typeof Messages) => Result | Promise<Result>) =>
    window.use<typeof Messages, Result>('/tests/support/chat_messages.tsx', work)
}

test('who reads older messages stays there, is told of new ones, and comes back by writing', async () => {
  const use = await open()
  await use(({ show }) => show())
  await use(({ scrollTo }) => scrollTo(900))
  const state = () => use((messages) => messages.state())
  await expect.poll(state).toMatchObject({ mode: 'browsing_history' })
  expect(await use(({ drawnRows }) => drawnRows())).toBeLessThan(60)
  expect(await use(({ moveBy }) => moveBy(25))).toBeLessThan(2)
  await expect.poll(state).toEqual({ isAtEnd: false, mode: 'browsing_history', tip: '25 条新消息' })
  await use(({ chat }) => chat.say(true))
  await expect.poll(state).toEqual({ isAtEnd: true, mode: 'follow_tail', tip: undefined })
  // The list scrolls as far as a new row is high when it comes in, so the row must not grow later.
  const [first, later] = await use(({ nextHeights }) => nextHeights())
  expect(first).toBe(later)
})

test('all messages in one worn bubble share its picture; without it they are plain', async () => {
  const use = await open()
  await use(({ showBubbles }) => showBubbles())
  await expect
    .poll(() => use(({ bubbles }) => bubbles()))
    .toEqual({ worn: 30, pictures: 1, cut: '19 29 fill', colours: ['rgb(0, 255, 0)', 'rgb(23, 24, 26)'] })
})
