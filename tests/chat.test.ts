import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { ImService } from '../sandbox/im/im_service'
import type * as Chat from './inside/chat'
import { onTop } from './support/find'
import { inside } from './support/inside'
import { useLines } from './support/line'
import { secondWindow, turnTo } from './support/second_window'
import { signIn } from './support/sign_in'
import { type Resident, useTown } from './support/town'

/** Does something with the session of the person whose phone it is. */
const on = inside<typeof Chat>('chat')
const town = useTown()
const newLine = useLines(town)

const phaseOf = (phone: Page) => on(phone, ({ session }) => session.phase)
const badgeOf = (phone: Page) => on(phone, ({ session }) => session.chatUnreadCount)

async function person(port?: number): Promise<Resident> {
  const resident = await town.resident(port)
  await expect.poll(() => phaseOf(resident)).toBe('connected')
  return resident
}

test('two people sign in and chat; the badge counts, and a draft is there after a restart', async () => {
  const [ann, bo] = await Promise.all([person(), person()])
  expect(await on(ann, (chat, id) => chat.sendText(id, '你好'), bo.userId)).toBe(0)
  expect(await on(ann, (chat, id) => chat.sendPicture(id), bo.userId)).toBe(0)
  await expect.poll(() => badgeOf(bo)).toBe(2)
  const picture = await on(bo, async ({ received, session }) => {
    const message = received.at(-1)
    if (message?.messageType !== 'image') return undefined
    return (await session.downloadMediaMessage(message))?.local
  })
  expect(picture).toMatch(/^\/im\//)
  await on(bo, (chat, id) => chat.session.markConversationRead(chat.chatWith(id)), ann.userId)
  expect(await badgeOf(bo)).toBe(0)
  await on(bo, (chat, id) => chat.session.saveDraft(chat.chatWith(id), '写到一半'), ann.userId)

  await bo.reload()
  await expect.poll(() => phaseOf(bo)).toBe('connected')
  expect(await on(bo, (chat, id) => chat.session.getDraft(chat.chatWith(id)), ann.userId)).toBe('写到一半')
  expect(await on(bo, (chat, id) => chat.historyWith(id), ann.userId)).toEqual(['你好', '[图片]'])
})

test('who signs in next on the same phone sees nothing of the one before', async () => {
  const phone = await person()
  const friendId = town.sandbox.service(Accounts).all()[0]?.userId ?? ''
  town.sandbox.service(ImService).send(friendId, phone.userId, { messageType: 'text', text: '还在吗' })
  await expect.poll(() => badgeOf(phone)).toBe(1)
  await on(phone, (chat, id) => chat.session.saveDraft(chat.chatWith(id), '在'), friendId)
  await on(phone, ({ profiles }, id) => profiles.getSingleProfile(id), friendId)
  await on(phone, ({ users }) => users.clearLogin())

  await phone.reload()
  await signIn(town, phone, '13800000005')
  const seen = () =>
    on(
      phone,
      async ({ chatWith, historyWith, profiles, session }, id) => ({
        conversations: await session.fetchConversations(),
        history: await historyWith(id).catch(() => []),
        draft: await session.getDraft(chatWith(id)).catch(() => ''),
        unread: session.totalUnreadCount,
        profile: profiles.getCachedProfile(id),
      }),
      friendId,
    )
  const nothing = { conversations: [], history: [], draft: '', unread: 0, profile: undefined }
  expect(await seen()).toEqual(nothing)
  await expect.poll(() => phaseOf(phone)).toBe('connected')
  expect(await seen()).toEqual(nothing)
})

test('a sign-in on another phone ends the session here, and says so', async () => {
  // A request that is on its way at that moment is refused.
  town.expectErrors(/ApiUnauthorizedHandledException/)
  const phone = await person()
  const accounts = town.sandbox.service(Accounts)
  const account = accounts.find(phone.userId)
  if (account) accounts.signIn(account, 'another phone')
  await phone.getByText('当前登录账号已过期或在其他设备登录').waitFor()
  await phone.getByRole('button', { name: '确定' }).tap()
  await phone.waitForSelector(onTop('/auth'))
  await expect.poll(() => phaseOf(phone)).toBe('disconnected')
})

test('of two windows side by side, the one that its user turns to can send', async () => {
  const first = await person()
  const second = await secondWindow(first)
  await second.waitForSelector(onTop('/home'))
  await expect.poll(() => phaseOf(second)).toBe('connected')
  await expect.poll(() => phaseOf(first)).toBe('disconnected')
  await turnTo(first, second)
  await expect.poll(() => phaseOf(first)).toBe('connected')
  // The second window takes messaging once more, as if it had something to send, and then gives it back.
  await on(second, ({ session }) => session.ensureConnected())
  await expect.poll(() => phaseOf(first)).toBe('disconnected')
  await expect.poll(() => phaseOf(first)).toBe('connected')
})

test('the network goes off and on, and everything sent meanwhile arrives once, in order', async () => {
  // The request that follows each connection may fail, too.
  town.expectErrors(/net::ERR|WebSocket|\/im|connectionError|日志上报/)
  const line = await newLine()
  const [ann, bo] = await Promise.all([person(line.port), person()])
  line.set('cut')
  await expect.poll(() => phaseOf(ann)).not.toBe('connected')
  const sent = Promise.all(
    ['1', '2', '3'].map((text) =>
      on(ann, (chat, [id, text]) => chat.sendText(id, text), [bo.userId, text] as const),
    ),
  )
  for (const text of ['甲', '乙'])
    await on(bo, (chat, [id, text]) => chat.sendText(id, text), [ann.userId, text] as const)
  line.set('open')
  expect(await sent).toEqual([0, 0, 0])
  const textsOf = (phone: Page) =>
    on(phone, ({ received }) =>
      received.map((message) => (message.messageType === 'text' ? message.text : '')),
    )
  await expect.poll(() => textsOf(bo)).toEqual(['1', '2', '3'])
  await expect.poll(() => textsOf(ann)).toEqual(['甲', '乙'])
  expect(await phaseOf(ann)).toBe('connected')
})

test('a thousand messages at once leave the screen its time', async () => {
  const ann = await person()
  await on(ann, ({ session }) => {
    const { port1, port2 } = new MessageChannel()
    const work = { now: 0, most: 0 }
    port1.onmessage = () => {
      work.now = 0
    }
    session.receivedMessageStream.listen(() => {
      for (const end = performance.now() + 1; performance.now() < end; );
      if (work.now++ === 0) port2.postMessage('')
      work.most = Math.max(work.most, work.now)
    })
    Object.assign(window, { work })
  })
  const service = town.sandbox.service(ImService)
  const boId = town.sandbox.service(Accounts).all()[0]?.userId ?? ''
  for (let at = 0; at < 1000; at++) service.send(boId, ann.userId, { messageType: 'text', text: String(at) })
  await expect.poll(() => on(ann, ({ received }) => received.length)).toBe(1000)
  await expect.poll(() => badgeOf(ann)).toBe(1000)
  const [texts, most] = await on(ann, ({ received }) => [
    received.map((message) => (message.messageType === 'text' ? Number(message.text) : -1)),
    (window as unknown as { work: { most: number } }).work.most,
  ])
  expect(texts).toEqual(Array.from({ length: 1000 }, (_, at) => at))
  // At a millisecond each, this many keep the page busy for well under 50.
  expect(most).toBeLessThan(20)
})
