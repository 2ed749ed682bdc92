import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions, cheapestItem } from '../companions/companions'
import { Blacklist } from '../im/blacklist'
import { ImService } from '../im/im_service'
import { Posts } from '../posts/posts'
import { Rooms } from '../rooms/rooms'
import { Diamonds } from '../wallet/diamonds'

let aheadMs = 0
const backEnd = useBackEnd({ now: () => Date.now() + aheadMs })
let me = ''
beforeAll(() => {
  me = backEnd.sandbox.service(Accounts).findBy('mobile', '13800000001')?.userId ?? ''
})

test('the feed goes on page after page, mixed, without repeats, and comes to an end', async () => {
  const get = async (cursor: string) => {
    const query = new URLSearchParams({ pageSize: '10', ...(cursor && { cursor }) })
    return (await backEnd.call('GET', `/api/v1/home/hot-feed?${query}`, { as: me })).data
  }
  const first = await get('')
  expect(new Set(first.items.map((item: { type: string }) => item.type)).size).toBe(5)
  const ids: string[] = []
  for (let page = first; ; page = await get(page.nextCursor)) {
    ids.push(...page.items.map((item: { id: string }) => item.id))
    if (!page.hasMore) break
    expect(page.items).toHaveLength(10)
  }
  expect(ids.length).toBeGreaterThan(300)
  expect(new Set(ids).size).toBe(ids.length)
  expect(ids.some((id) => id.startsWith(`COMPANION:${me}-`))).toBe(false)
  expect(await get(first.nextCursor)).toEqual(await get(first.nextCursor))
})

test('what is new comes into the feed and disturbs nobody who reads on; what a blocked author shows leaves it', () => {
  const { sandbox, ask } = backEnd
  const [author = '', reader = ''] = residentIds(sandbox.service(Accounts))
  const get = (cursor = '') => ask(reader, 'GET', `/api/v1/home/hot-feed?cursor=${cursor}`).data
  const idsOf = (page: { items: { id: string }[] }) => page.items.map(({ id }) => id)
  const before = get()
  const next = idsOf(get(before.nextCursor))
  const video = { url: '/media/uploads/a.mp4', coverUrl: '/media/posts/1.webp' }
  const post = { authorUserId: author, text: '刚到家', imageUrls: [], video, skillId: '' }
  const entry = `DYNAMIC:${sandbox.service(Posts).publish(post).id}`
  const room = sandbox
    .service(Rooms)
    .all()
    .find(({ ownerUserId }) => ownerUserId === author)
  const feed = (cursor: string) =>
    ask(reader, 'GET', `/api/v1/home/hot-feed?pageSize=50&cursor=${cursor}`).data
  const shown = () => {
    const first = feed('')
    const ids = [...idsOf(first), ...idsOf(feed(first.nextCursor))]
    return [entry, `VOICE_ROOM:${room?.id}`].map((id) => ids.includes(id))
  }
  expect(shown()).toEqual([true, true])
  expect(feed('').items.find(({ id }: { id: string }) => id === entry).data.hasVideo).toBe(true)
  expect(idsOf(get(before.nextCursor))).toEqual(next)
  sandbox.service(Blacklist).set(reader, author, true)
  expect(shown()).toEqual([false, false])
  sandbox.service(Blacklist).set(reader, author, false)
})

test('a card names the first order’s price to those whose first order it would be, and that is what they pay', () => {
  const { sandbox, ask } = backEnd
  const accounts = sandbox.service(Accounts)
  const [buyer, other] = [accounts.create({}).userId, accounts.create({}).userId]
  sandbox.service(Diamonds).add(buyer, 1000)
  const prices = (as: string): ReadonlyMap<string, string> =>
    new Map(
      ask(as, 'GET', '/api/v1/home/hot-feed?pageSize=50').data.items.map(
        ({ data }: { data: Record<string, string> }) => [data.companionSkillId, data.firstOrderPriceText],
      ),
    )
  const [id = '', price] = [...prices(buyer)].find(([, text]) => text?.startsWith('首单')) ?? []
  const item = cheapestItem(sandbox.service(Companions).findPublishedSkill(id)!.published)
  const wish = { companionSkillId: id, serviceItemId: item?.id, quantity: 1, clientRequestId: '1' }
  const { orderId, payableAmountDiamond } = ask(buyer, 'POST', '/api/v1/service-orders', wish).data
  expect(`首单${payableAmountDiamond}钻`).toBe(price)
  expect([buyer, other].map((as) => prices(as).get(id))).toEqual(['', price])
  ask(buyer, 'POST', `/api/v1/service-orders/${orderId}/cancel`, { reason: '不想要了' })
  expect(prices(buyer).get(id)).toBe(price)
})

test('who has left was here just now for ten minutes', () => {
  const { sandbox, ask } = backEnd
  const card = () =>
    ask(me, 'GET', '/api/v1/home/hot-feed').data.items.find(
      ({ type }: { type: string }) => type === 'COMPANION',
    ).data
  const im = sandbox.service(ImService)
  const phone = { deviceId: 'phone', push: () => {}, end: () => {} }
  im.attach(card().userId, phone)
  expect(card().trailingLabel).toBe('在线')
  im.detach(card().userId, phone)
  aheadMs += 9 * 60_000
  expect(card().trailingLabel).toBe('刚刚在线')
  aheadMs += 2 * 60_000
  expect(card().trailingLabel).toBe('')
})

test('every picture that the first pages show is there, and so are the icons', async () => {
  const pages = await Promise.all(
    [
      '/api/v1/home/hot-feed?pageSize=50',
      '/api/v1/home/spotlight-companion',
      '/api/v1/categories/skill-groups',
      '/api/v1/auth/get-register-info',
    ].map((path) => backEnd.call('GET', path, { as: me })),
  )
  const urls = new Set(JSON.stringify(pages).match(/http:[^"]+\/media\/[^"]+/g))
  expect(urls.size).toBeGreaterThan(80)
  const missing = await Promise.all(
    [...urls].map(async (url) =>
      (await fetch(url, { method: 'HEAD' })).headers.get('Content-Type') === 'image/webp' ? [] : url,
    ),
  )
  expect(missing.flat()).toEqual([])
})

test('a note that is sent again after a lost answer hangs on the wall once', async () => {
  const note = '你唱得真好'
  for (const text of [note, note])
    expect(backEnd.ask(me, 'POST', '/api/v1/activities/confession-wall/notes', { text }).code).toBe(0)
  const wall = await fetch(`http://localhost:${backEnd.sandbox.webPort}/activity/confession-wall`)
  expect((await wall.text()).split(note)).toHaveLength(2)
})
