import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'
import { habitOf } from '../companions/presence'
import type { Method } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { custom } from '../im/message'
import { InviteOrders } from '../invite_orders/invite_orders'
import { menu } from '../invite_orders/menu'
import { createSandbox } from '../main'
import { Orders } from '../orders/orders'
import { Rooms } from '../rooms/rooms'
import { Follows } from '../social/follows'
import { Diamonds } from '../wallet/diamonds'
import { TownLife } from './town_life'

let now = 0
let folder = ''
let sandbox: Sandbox
let me = ''

/** What the back end does again and again by itself. */
let upkeep: { ms: number; run: () => void }[] = []

const open = () => {
  upkeep = []
  sandbox = createSandbox({
    folder,
    isLively: true,
    now: () => now,
    every: (ms, run) => {
      upkeep.push({ ms, run })
      return () => {}
    },
    print: (line) => faults.push(line),
  })
}
const faults: string[] = []
beforeEach(() => {
  now = Date.UTC(2026, 0, 1, 12)
  folder = mkdtempSync(join(tmpdir(), 'town-'))
  open()
  me = sandbox.service(Accounts).create({ nickname: '小鹿', needCompleteProfile: false }).userId
  sandbox.service(Diamonds).add(me, 1_000_000)
})
afterEach(() => {
  sandbox.close()
  rmSync(folder, { recursive: true })
  expect(faults).toEqual([])
})

const pass = (seconds: number) => {
  for (let second = 0; second < seconds; second++) {
    now += 1000
    for (const { ms, run } of upkeep) if (now % ms < 1000) run()
    sandbox.service(TownLife).live()
  }
}
const ask = (method: Method, path: string, body = {}) =>
  sandbox.world.transaction(() =>
    sandbox.api.ask({ userId: me, deviceId: 'phone', token: '' }, method, `/api/v1/${path}`, body),
  )
const neighbours = () => residentIds(sandbox.service(Accounts)).filter((id) => habitOf(id) !== 'offline')
const write = (to: string, text: string) =>
  sandbox.service(ImService).sendFromClient(me, to, `${to} ${now}`, { messageType: 'text', text })
/** What somebody has written to me, the oldest first. */
const heard = (from: string) =>
  sandbox
    .service(ImService)
    .conversations.history(me, from, 0, 100)
    .flatMap((message) => (message.from === from ? String(message.content.text) : []))
    .reverse()

function order(companionId: string): string {
  const [skill] = sandbox.service(Companions).publishedSkillsOf(companionId)
  const item = skill?.published.serviceItems[0]
  const wish = { companionSkillId: skill?.id, serviceItemId: item?.id, quantity: 1 }
  return (ask('POST', 'service-orders', wish) as { orderId: string }).orderId
}
const stepsOf = (id: string) =>
  sandbox
    .service(Orders)
    .find(id, me)
    .steps.map(({ code }) => code)

test('everybody who is here takes a first order, serves, talks about it and reviews', () => {
  const here = neighbours()
  // Whoever orders twice at once has no earlier order either.
  const ids = [...here, ...here].map(order)
  pass(4)
  expect(ids.flatMap(stepsOf).every((code) => code === 'PLACED')).toBe(true)
  pass(16)
  expect(new Set(ids.map((id) => stepsOf(id).join()))).toEqual(new Set(['PLACED,ACCEPTED']))
  pass(125)
  for (const id of ids) ask('POST', `service-orders/${id}/confirm-complete`)
  pass(40)
  for (const [at, id] of ids.entries()) {
    expect(stepsOf(id).slice(2)).toEqual(['COMPLETE_REQUESTED', 'COMPLETED', 'COMPANION_REVIEWED'])
    expect(heard(here[at % here.length] ?? '')).toHaveLength(4)
  }

  // Later ones are refused now and then, and say why.
  const later = here.map(order)
  pass(30)
  const refused = later
    .map((id) => sandbox.service(Orders).find(id, me))
    .filter(({ status }) => status === 'CANCELED')
  expect(refused.length).toBeGreaterThan(here.length / 10)
  expect(refused.length).toBeLessThan(here.length / 2)
  for (const { steps, companionId } of refused)
    expect(heard(companionId).at(-1)).toContain(steps.at(-1)?.detail)
})

test('a refund is answered, and who is away does nothing', () => {
  const [companion = ''] = neighbours()
  const away = residentIds(sandbox.service(Accounts)).find((id) => habitOf(id) === 'offline') ?? ''
  const [id, forgotten] = [order(companion), order(away)]
  write(away, '在吗')
  pass(25)
  ask('POST', `service-orders/${id}/refunds`, { quantity: 1, reason: '不想下单了' })
  pass(25)
  expect(stepsOf(id).at(-1)).toBe('REFUNDED')
  pass(300)
  expect([stepsOf(forgotten), heard(away)]).toEqual([['PLACED'], []])
})

test('after a new start everything goes on, and nothing happens twice', () => {
  const [companion = '', friend = ''] = neighbours()
  const id = order(companion)
  write(friend, '你好')
  const steps = [2, 30, 50, 125, 30].map((seconds) => {
    pass(seconds)
    sandbox.close()
    now += 600_000
    open()
    return stepsOf(id).length
  })
  // Nobody serves while the sandbox is closed.
  expect(steps).toEqual([1, 2, 2, 3, 3])
  expect(stepsOf(id)).toEqual(['PLACED', 'ACCEPTED', 'COMPLETE_REQUESTED'])
  expect(heard(companion)).toHaveLength(2)
  expect(heard(friend)).toHaveLength(1)
})

test('every wish gets two to four bids within half a minute, some by voice', () => {
  const wishes = sandbox.service(InviteOrders)
  for (const { skillId, levelOneOptions } of menu) {
    for (const { levelOneId, levelTwoOptions } of levelOneOptions) {
      const [{ levelTwoId = '', priceOptions = [] } = {}] = levelTwoOptions
      const choice = { skillId, levelOneId, levelTwoId, priceOptionId: priceOptions[0]?.id, quantity: 1 }
      ask('POST', 'invite-orders', choice)
    }
  }
  pass(30)
  for (const { bids } of wishes.of(me)) {
    expect([2, 3, 4]).toContain(bids.length)
    expect(new Set(bids.map(({ companionId }) => companionId)).size).toBe(bids.length)
    expect(bids.filter(({ type }) => type === 'VOICE')).toHaveLength(1)
    const texts = bids.filter(({ type }) => type === 'TEXT').map(({ message }) => message)
    expect(new Set(texts).size).toBe(texts.length)
  }
})

test('who is written to answers twice at most, and declines a call', () => {
  const here = neighbours()
  for (const to of here) write(to, '你好，多少钱？')
  pass(10)
  const prices = here.map((from) => heard(from).join())
  expect(prices.every((text) => /\d钻/.test(text))).toBe(true)
  expect(new Set(prices).size).toBeGreaterThan(here.length * 0.8)
  for (const text of ['你会什么？', '还有呢？', '人呢？']) {
    for (const to of here) write(to, text)
    pass(10)
  }
  expect(new Set(here.map((from) => heard(from).length))).toEqual(new Set([2]))

  // Nobody takes a gift without thanks.
  const im = sandbox.service(ImService)
  for (const to of here) im.sendGift(me, to, { giftName: '棒棒糖' })
  pass(10)
  expect(here.every((from) => heard(from).at(-1)?.includes('棒棒糖'))).toBe(true)

  const signals: unknown[] = []
  im.written.listen(
    ({ to, content }) => to === me && signals.push((content.fields as { type?: string })?.type),
  )
  now += 3_600_000
  for (const to of here)
    im.sendFromClient(me, to, `call ${to}`, custom('VT:CallSignal', { type: 'invite', callId: to }))
  pass(10)
  const declined = signals.filter((type) => type === 'reject').length
  expect(declined).toBeGreaterThan(here.length / 2)
  expect(declined).toBeLessThan(here.length)
  // Who signs in as one of them now isn't rung up by a call that was declined.
  expect(here.filter((id) => im.mailboxes.waiting(id).length === 0)).toHaveLength(declined)
  // A call that says nothing harms nobody.
  im.sendFromClient(me, here[0] ?? '', 'nothing', {
    messageType: 'nativeCustom',
    messageIdentifier: 'VT:CallSignal',
  })
})

test('what somebody answers is about what was said, and no two say the same', () => {
  const talks: readonly (readonly [string, RegExp])[] = [
    ['你好，你是成都人吗？', /成都/],
    ['你会玩什么？', /云峡争锋、连麦聊天/],
    ['狼人杀来不来', /狼人夜话.+云峡争锋/],
    ['哄睡晚安多少钱', /哄睡晚安/],
    ['今晚八点可以吗', /到时候|到点/],
    ['今天被老板骂了', /慢慢说|辛苦/],
    ['[微笑]', /^(嘿嘿|嗯嗯)～$/],
    ['可以打个电话吗', /打字/],
  ]
  for (const [text, answer] of talks) {
    write('10001', text)
    pass(10)
    expect(heard('10001').at(-1)).toMatch(answer)
    now += 3_600_000
  }

  const here = neighbours().slice(0, 8)
  for (const to of here) write(to, '在吗')
  pass(10)
  expect(new Set(here.map((from) => heard(from).at(-1))).size).toBe(here.length)
})

test('some return a follow, and somebody greets who comes into a room', () => {
  const frames: string[] = []
  const im = sandbox.service(ImService)
  im.attach(me, { deviceId: 'phone', push: (frame) => frames.push(JSON.stringify(frame)), end: () => {} })
  const rooms = sandbox.service(Rooms).all()
  for (const { id } of rooms) {
    ask('POST', `live-rooms/${id}/join`)
    // The phone is slow, and nobody talks to who can't hear it yet.
    pass(8)
    im.rooms.join(id, me)
    pass(31)
  }
  const countOf = (type: string) => frames.filter((frame) => frame.includes(type)).length
  // In a few rooms everybody is away, and nobody speaks.
  expect(countOf('SEND_MESSAGE')).toBeGreaterThan(rooms.length * 0.8)
  expect(countOf('SEND_GIFT')).toBeGreaterThan(rooms.length / 5)

  const here = neighbours()
  for (const id of here) ask('POST', `social/follows/${id}`)
  pass(90)
  const followers = sandbox.service(Follows).to(me).length
  expect(followers).toBeGreaterThan(here.length / 2)
  expect(followers).toBeLessThan(here.length)
})

test('from the sign-in on nothing happens that the player didn’t do', () => {
  const [companion = ''] = neighbours()
  const id = order(companion)
  write(companion, '在吗')
  pass(2)
  const accounts = sandbox.service(Accounts)
  const account = accounts.find(companion)
  if (account) accounts.signIn(account, 'phone')
  pass(300)
  write(companion, '你好')
  pass(30)
  expect([stepsOf(id), heard(companion)]).toEqual([['PLACED'], []])
})
