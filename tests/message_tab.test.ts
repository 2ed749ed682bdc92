import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { ImService } from '../sandbox/im/im_service'
import type * as Chat from './inside/chat'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { inside } from './support/inside'
import { type Resident, useTown } from './support/town'

const on = inside<typeof Chat>('chat')
const town = useTown()

const row = (userId: string) => at(`conversation_item_1:${userId}`)
const list = `${at('conversation_list_easy_refresh')} > :first-child`

const say = (from: string, to: string, text: string) =>
  town.sandbox.service(ImService).send(from, to, { messageType: 'text', text })

const strangers = (count: number): readonly string[] =>
  Array.from({ length: count }, (_, at) => {
    const { userId } = town.sandbox.service(Accounts).create({ nickname: `路人${at}` })
    return userId
  })

async function atMessages(): Promise<Resident> {
  const phone = await town.resident()
  await phone.tap(at('bottom_tab_聊天'))
  await phone.waitForSelector(at('conversation_list_page'))
  await expect.poll(() => on(phone, ({ session }) => session.isConnected)).toBe(true)
  return phone
}

/** Whose rows stand there, from the top. */
const order = (phone: Page) =>
  phone.locator('[data-press]').evaluateAll((rows) =>
    rows
      .map(
        (each) => [each.getBoundingClientRect().top, (each as HTMLElement).dataset.press?.slice(2)] as const,
      )
      .sort(([a], [b]) => a - b)
      .map(([, userId]) => userId),
  )

const press = async (phone: Page, userId: string): Promise<void> => {
  const fingers = await fingersOn(phone)
  const { x, y } = (await phone.locator(row(userId)).boundingBox())!
  await fingers.drag([x + 90, y + 40], [x + 90, y + 40])
}

test('what one writes stands on the other’s list, which leads to the chat and keeps what was begun there', async () => {
  const [ann, bo] = await Promise.all([atMessages(), atMessages()])
  await ann.getByText('还没有聊天记录').waitFor()
  await on(bo, (chat, id) => chat.sendText(id, '今晚开黑吗'), ann.userId)
  const [onAnns, onBos] = [ann.locator(row(bo.userId)), bo.locator(row(ann.userId))]
  await expect.poll(() => onAnns.textContent()).toMatch(/今晚开黑吗1$/)

  await onAnns.tap()
  await ann.getByRole('article').getByText('今晚开黑吗').waitFor()
  await on(ann, (chat, id) => chat.sendText(id, '开'), bo.userId)
  await expect.poll(() => onBos.textContent()).toMatch(/开1$/)
  await ann.fill(at('chat_detail_input'), '等我[微笑]')
  await ann.goBack()
  await expect.poll(() => onAnns.textContent()).toMatch(/\[草稿\] 等我$/)
  await onAnns.getByRole('img', { name: '微笑' }).waitFor()
})

test('a long press pins, mutes and deletes; a finger that scrolls does nothing, and a tap means the row that it touched', async () => {
  const ann = await atMessages()
  const people = strangers(12)
  for (const id of people) say(id, ann.userId, '在吗')
  const [first, second, last] = [people[11]!, people[10]!, people[0]!]
  await expect.poll(() => order(ann)).toEqual(people.toReversed())

  await press(ann, second)
  await ann.tap(at('conversation_action_pin'))
  await expect.poll(async () => (await order(ann))[0]).toBe(second)
  await press(ann, second)
  await ann.tap(at('conversation_action_mute'))
  await ann.waitForSelector(`${row(second)} ${at('conversation_muted_unread_dot')}`)
  await press(ann, second)
  await ann.tap(at('conversation_action_delete'))
  await ann.waitForSelector(row(second), { state: 'detached' })

  const fingers = await fingersOn(ann)
  await fingers.move([
    [200, 600],
    [200, 300],
  ])
  await expect.poll(() => ann.locator(list).evaluate((element) => element.scrollTop)).toBeGreaterThan(100)
  expect(await ann.locator(at('conversation_action_sheet')).count()).toBe(0)
  // A touch on a list that moves only stops it.
  await ann.locator(list).evaluate(async (element) => {
    element.scrollTop = 0
    await new Promise((done) => element.addEventListener('scroll', done, { once: true }))
    await new Promise((done) => setTimeout(done, 100))
  })

  const { x, y } = (await ann.locator(row(first)).boundingBox())!
  await fingers.tap([x + 90, y + 40], () =>
    on(
      ann,
      async ({ chatWith, session }, id) => {
        const sentTime = Date.now() + 100_000
        session.publishLocalMessage({ ...chatWith(id), messageType: 'text', text: '看我', sentTime })
        while (!document.querySelector(`[data-index="0"] [data-press$=":${id}"]`))
          await new Promise((done) => requestAnimationFrame(done))
      },
      last,
    ),
  )
  await ann.locator(onTop('/chat/detail')).getByText('路人11').waitFor()
})

test('of three hundred conversations few rows exist at a time, few people are asked after, and new messages don’t move them', async () => {
  const ann = await town.resident()
  const people = strangers(300)
  for (const id of people) say(id, ann.userId, '在吗')
  await expect
    .poll(() => on(ann, async ({ session }) => (await session.fetchConversations()).length))
    .toBe(300)
  const asked: string[] = []
  ann.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await ann.tap(at('bottom_tab_聊天'))
  await ann.getByText('路人299').waitFor()
  expect(asked.filter((path) => path === '/api/v1/im/get-simple-info').length).toBeLessThanOrEqual(20)

  const scroller = ann.locator(list)
  await scroller.evaluate((element) => {
    element.scrollTop = 2000
  })
  const inSight = ann.locator('[data-index]', { has: ann.locator(row(people[275]!)) })
  await expect.poll(() => inSight.getAttribute('data-index')).toBe('24')
  for (const id of strangers(3)) say(id, ann.userId, '在吗')
  await expect.poll(() => inSight.getAttribute('data-index')).toBe('27')
  // A touch on a list that moves by itself would tap nothing.
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(2000)
  await scroller.evaluate((element) => {
    element.scrollTop = 0
  })

  const seen = await ann.evaluate(async (list) => {
    const scroller = document.querySelector(list)!
    const ids = new Set<string | undefined>()
    let most = 0
    for (let before = -1; scroller.scrollTop !== before; ) {
      before = scroller.scrollTop
      scroller.scrollTop += scroller.clientHeight * 0.8
      await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
      const rows = [...scroller.querySelectorAll<HTMLElement>('[data-press]')]
      for (const { dataset } of rows) ids.add(dataset.press)
      most = Math.max(most, rows.length)
    }
    return { count: ids.size, most }
  }, list)
  expect(seen).toEqual({ count: 303, most: expect.any(Number) })
  expect(seen.most).toBeLessThanOrEqual(40)
})
