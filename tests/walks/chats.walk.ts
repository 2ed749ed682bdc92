import { expect, onTestFinished, test } from 'vitest'
import { Dice } from '../../sandbox/core/dice'
import { ImService } from '../../sandbox/im/im_service'
import { goodLine } from '../support/bad_line'
import { NearTown } from '../support/near/near_town'
import { newNearWorld } from '../support/near/near_world'
import { ChatEvening, type ChatPlan, type ChatStep } from './chat_evening'
import { ChatPhone } from './chat_phone'
import { randomPlan } from './chat_plans'
import { fewestSteps, walks } from './walks'

const bothWays = ['sandbox', 'rongcloud'] as const

/** The shortest ways to what has gone wrong before. */
const known: readonly (readonly [what: string, how: Partial<ChatPlan>, ...steps: ChatStep[]])[] = [
  [
    'who opens a deleted chat again and writes has nothing unread there',
    {},
    ['bo', 'is written to', 'ann', 400],
    ['bo', 'deletes', 'ann', 3_000],
    ['bo', 'opens a chat', 'ann', 400],
    ['bo', 'writes', 'ann', 3_000],
  ],
  [
    'frames come twice while the storage is slow',
    { storageMs: 10 },
    ['bo', 'is written to a lot', 'ann', 3_000],
  ],
  [
    'somebody deletes a chat and writes there again before the phone has stored that',
    { delayMs: 800, storageMs: 10 },
    ['bo', 'is written to', 'ann', 20_000],
    ['bo', 'deletes', 'ann', 5],
    ['bo', 'writes', 'ann', 3_000],
  ],
  [
    'somebody pins a chat and starts the app anew at once',
    { storageMs: 10 },
    ['bo', 'is written to', 'ann', 3_000],
    ['bo', 'pins', 'ann', 0],
    ['bo', 'reloads', 'ann', 3_000],
  ],
  [
    'somebody pins and mutes a chat without a line, and doesn’t want it pinned after all',
    {},
    ['bo', 'is written to', 'ann', 3_000],
    ['bo', 'loses the line', 'ann', 50],
    ['bo', 'pins', 'ann', 400],
    ['bo', 'mutes', 'ann', 400],
    ['bo', 'pins', 'ann', 400],
  ],
  [
    'a chat is muted while the phone introduces itself',
    { delayMs: 800 },
    ['bo', 'is written to', 'ann', 3_000],
    ['bo', 'signs out', 'ann', 5_000],
    ['bo', 'signs in', 'ann', 2_000],
    ['bo', 'mutes', 'ann', 20_000],
  ],
  [
    'there is no room for what somebody writes',
    {},
    ['ann', 'writes', 'bo', 3_000],
    ['bo', 'has no room for a moment', 'ann', 0],
    ['ann', 'writes', 'bo', 3_000],
    ['ann', 'writes', 'bo', 3_000],
  ],
  [
    'there is no room for what one writes',
    {},
    ['bo', 'has no room for a moment', 'ann', 0],
    ['bo', 'writes', 'ann', 3_000],
  ],
  [
    'there is no room for what one says without a line',
    {},
    ['bo', 'writes', 'ann', 50],
    ['bo', 'has no room for a moment', 'ann', 0],
    ['bo', 'hears nothing', 'ann', 50],
    ['bo', 'speaks', 'ann', 20_000],
  ],
  [
    'a chat is deleted while there is no room',
    {},
    ['bo', 'is written to', 'ann', 3_000],
    ['bo', 'has no room for a moment', 'ann', 0],
    ['bo', 'deletes', 'ann', 3_000],
  ],
  [
    'a pinned chat that is deleted comes back',
    {},
    ['bo', 'is written to', 'ann', 400],
    ['bo', 'pins', 'ann', 400],
    ['bo', 'deletes', 'ann', 400],
    ['bo', 'is written to', 'ann', 3_000],
    ['bo', 'signs out', 'ann', 3_000],
    ['bo', 'signs in', 'ann', 3_000],
  ],
  [
    'who is offline opens a chat in which something waits for them',
    {},
    ['bo', 'writes', 'ann', 0],
    ['ann', 'loses the line', 'bo', 50],
    ['ann', 'opens a chat', 'bo', 400],
    ['ann', 'closes the chat', 'bo', 400],
  ],
  [
    'more than a page is said on another phone',
    {},
    ['ann', 'writes', 'bo', 3_000],
    ['ann’s other phone', 'signs in', 'bo', 3_000],
    ['ann’s other phone', 'is written to a lot', 'bo', 3_000],
  ],
  [
    'who opens a second window while the first one connects stays signed in',
    { ways: { kicksWindows: true }, delayMs: 3_000 },
    ['bo', 'signs out', 'ann', 5_000],
    ['bo', 'signs in', 'ann', 4_500],
    ['bo', 'opens a window', 'ann', 4_500],
  ],
]

test.each(
  bothWays.flatMap((messaging) =>
    known.map(([what, how, ...steps]) => [messaging, what, { ...how, steps }] as const),
  ),
)('over %s: %s', async (messaging, _, plan) => {
  expect(await new ChatEvening({ messaging, ...plan }).live()).toEqual([])
})

/** A phone whose user was written to by so many. */
async function withChats(messaging: NearTown['messaging'], count: number) {
  const clock = newNearWorld()
  const town = new NearTown(clock, messaging)
  const ann = town.person('ann')
  const others = Array.from({ length: count }, (_, at) => town.person(`${at}`))
  const phone = new ChatPhone('ann', ann, town, Dice.for('lines', '1'))
  phone.signIn()
  for (const other of others)
    town.sandbox.service(ImService).send(other, ann, { messageType: 'text', text: '你好' })
  await clock.pass(5_000)
  onTestFinished(() => {
    phone.window?.vanish()
    town.sandbox.close()
  })
  return { clock, phone, window: phone.window!, others }
}

test.each(bothWays)(
  'over %s, who reads old chats without a network is connected soon afterwards',
  async (messaging) => {
    const { clock, phone, window, others } = await withChats(messaging, 20)
    phone.setNetwork(false)
    for (const other of others) {
      window.openChat(other)
      await clock.pass(5_000)
    }
    phone.line.faults = { ...goodLine, delayMs: 400 }
    phone.setNetwork(true)
    await clock.pass(5_000)
    expect(window.im.isConnected).toBe(true)
  },
)

test.each(bothWays)(
  'over %s, what one does with a chat shows before the service has heard it',
  async (messaging) => {
    const { clock, phone, window } = await withChats(messaging, 1)
    phone.line.set('dead')
    const { actions, items } = window.list!
    const [chat] = items
    void window.run(() => actions.togglePinned(chat!))
    void window.run(() => actions.toggleMuted(chat!))
    await clock.pass(100)
    expect(window.list!.items).toMatchObject([{ isPinned: true, isMuted: true }])
    void window.run(() => actions.delete(chat!))
    await clock.pass(100)
    expect(window.list!.items).toEqual([])
  },
)

test.each(bothWays)(
  'over %s, whatever people do, each phone shows in the end what was said',
  {
    timeout: 3_600_000,
  },
  async (messaging) => {
    const evening = async (dice: Dice) => {
      const plan = randomPlan(messaging, dice)
      const live = (steps: ChatPlan['steps']) => new ChatEvening({ ...plan, steps }).live()
      const found = await live(plan.steps)
      if (found.length === 0) return []
      const steps = await fewestSteps(plan.steps, async (steps) => (await live(steps)).length > 0)
      return [...found, `at the shortest: ${JSON.stringify({ ...plan, steps })}`]
    }
    expect(await walks(`chats over ${messaging}`, evening, { few: 6 })).toEqual([])
  },
)
