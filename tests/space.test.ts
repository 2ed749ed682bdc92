import { beforeAll, expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { residentIds } from '../sandbox/accounts/people'
import { Companions } from '../sandbox/companions/companions'
import { Gifts } from '../sandbox/gifts/gifts'
import { Posts } from '../sandbox/posts/posts'
import { Follows } from '../sandbox/social/follows'
import type { CompanionSpaceRouteArgs } from '../src/model/companion_space/companion_space_route_args'
import { atRest } from './support/at_rest'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { openPage } from './support/inside'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
const postsTab = at('companion_space_tab_dynamics')
const firstSkillTab = at('companion_space_tab_skill')
const scroller = `${at('companion_space_scroll_view')} > :first-child`

/** A resident with skills. */
let her = ''
beforeAll(() => {
  her = residentIds(town.sandbox.service(Accounts))[0] ?? ''
})

/** Most phones hold a scroll a little beside the place that it was given: their pixels are no whole parts of a point. */
const holdBeside = (phone: Resident) =>
  phone.locator(scroller).evaluate((element) => {
    const { get, set } = Object.getOwnPropertyDescriptor(Element.prototype, 'scrollTop')!
    Object.defineProperty(element, 'scrollTop', {
      get: () => get!.call(element) - 0.2,
      set: (top) => set!.call(element, Math.round(top)),
    })
  })

async function visit(phone: Resident, args: Partial<CompanionSpaceRouteArgs> = {}): Promise<void> {
  await openPage(phone, '/companion/space', { userId: her, ...args })
  await phone.waitForSelector(at('companion_space_profile_section'), { state: 'attached' })
  // Playwright scrolls what still moves before it taps there.
  await atRest(phone)
}
const placeOf = (phone: Resident) => phone.locator(scroller).evaluate((element) => element.scrollTop)

/** Where something stands once it has followed the finger to its end. */
async function atItsEnd(placeNow: () => Promise<number | undefined>): Promise<number | undefined> {
  for (let before: number | undefined; ; await new Promise((wait) => setTimeout(wait, 200))) {
    const place = await placeNow()
    if (place === before) return place
    before = place
  }
}

/** The last one is the newest. */
function publish(authorUserId: string, count: number): readonly string[] {
  const posts = town.sandbox.service(Posts)
  const texts = Array.from({ length: count }, (_, at) => `第 ${at + 1} 天，${'今晚继续。'.repeat(at % 9)}`)
  return town.sandbox.world.transaction(() =>
    texts.map((text) => posts.publish({ authorUserId, text, imageUrls: [], skillId: '' }).id),
  )
}

test('tabs follow finger and tap, each keeps its place, and the service that shows is the one that is ordered', async () => {
  const phone = await town.resident()
  await visit(phone)
  await holdBeside(phone)
  await phone.tap(firstSkillTab)
  const fingers = await fingersOn(phone)
  await fingers.move([
    [300, 700],
    [300, 100],
  ])
  await fingers.move([
    [300, 700],
    [300, 100],
  ])
  const deep = await atItsEnd(() => placeOf(phone))
  expect(deep).toBeGreaterThan(400)
  // The tabs stay at the top, and what is below them begins at its own top.
  await fingers.move([
    [60, 400],
    [340, 400],
  ])
  await expect.poll(() => placeOf(phone)).toBe(374.8)
  await phone.waitForSelector(`${postsTab}[aria-selected=true]`)
  await fingers.move([
    [340, 400],
    [60, 400],
  ])
  await expect.poll(() => placeOf(phone)).toBe(deep)

  await phone.tap(at('companion_space_tab_profile'))
  await phone.waitForSelector(at('companion_space_order'), { state: 'detached' })
  await phone.locator(scroller).evaluate((element) => element.scrollTo(0, 0))
  await phone.tap(firstSkillTab)
  await atRest(phone)
  const [skill] = town.sandbox.service(Companions).publishedSkillsOf(her)
  const second = skill?.published.serviceItems[1]
  await phone.tap(at(`companion_space_service_chip_${second?.id}`))
  await phone.getByText(`${second?.unitPrice}钻/`).first().waitFor()
  await phone.tap(at('companion_space_order'))
  await phone.waitForSelector(onTop('/orders/confirm'))
})

test('right after a swipe, what shows is what is ordered, and a tapped tab comes', async () => {
  const phone = await town.resident()
  await visit(phone, { initialTab: 'skill' })
  const shown = await phone.locator(`${firstSkillTab} + *`).textContent()
  const fingers = await fingersOn(phone)
  await fingers.move([
    [340, 700],
    [60, 700],
  ])
  await phone.tap(at('companion_space_order'))
  expect(await phone.locator(at('order_confirm_skill_name')).textContent()).toBe(shown)
  await phone.goBack()
  await atRest(phone)

  const [skill] = town.sandbox.service(Companions).publishedSkillsOf(her)
  const service = phone.locator(at(`companion_space_service_chip_${skill?.published.serviceItems[0]?.id}`))
  const placeOfFirst = async () => (await service.boundingBox())?.x
  await phone.tap(firstSkillTab)
  await expect.poll(placeOfFirst).toBe(15)
  // A finger's own tap wouldn't do: the browser ignores those that come too soon after a throw.
  await phone.locator(firstSkillTab).evaluate((tab: HTMLElement) => {
    document.addEventListener('touchend', () => setTimeout(() => tab.click(), 100), { once: true })
  })
  await fingers.throw([340, 700], [120, 700])
  await expect.poll(placeOfFirst).toBe(15)
  expect(await atItsEnd(placeOfFirst)).toBe(15)
})

test('posts that can’t be loaded aren’t asked for at each move of the finger that brings them into sight', async () => {
  const phone = await town.resident()
  await visit(phone)
  town.expectErrors(/ERR_FAILED|connectionError|网络异常/)
  let asked = 0
  await phone.route('**/api/**/dynamics**', (route) => {
    asked++
    return route.abort()
  })
  const fingers = await fingersOn(phone)
  await fingers.move([
    [340, 700],
    [60, 700],
  ])
  await phone.waitForSelector(`${postsTab}[aria-selected=true]`)
  await phone.getByText('重试', { exact: true }).waitFor()
  // Once when they come into sight, and perhaps when their tab is the chosen one.
  expect(asked).toBeLessThanOrEqual(2)
})

test('what one does to the other is there for both, and nobody is unfollowed by one tap', async () => {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  const follows = town.sandbox.service(Follows)
  town.sandbox.world.transaction(() => follows.delete(ann.userId, bo.userId))
  await visit(ann, { userId: bo.userId })
  const { bear: bears = 0 } = town.sandbox.service(Gifts).wallOf(bo.userId)
  const follow = ann.locator(at('companion_space_follow'))
  await follow.tap()
  await expect.poll(() => follow.textContent()).toBe('已关注')
  await visit(bo, { userId: bo.userId, selfView: true })
  const fans = `粉丝：${follows.to(bo.userId).length}`
  await expect.poll(() => bo.locator(at('companion_space_info_row_粉丝')).textContent()).toBe(fans)

  await ann.tap(at('companion_space_gift'))
  await ann.tap(at('chat_gift_item_bear'))
  await ann.tap(at('chat_gift_send_button'))
  await expect.poll(() => town.sandbox.service(Gifts).wallOf(bo.userId).bear).toBe(bears + 1)
  const wall = ann.locator('li', { has: ann.getByRole('img', { name: '抱抱熊' }) })
  await wall.getByText(`x ${bears + 1}`).waitFor()

  await follow.tap()
  await ann.getByText('继续关注').tap()
  expect(follows.has(ann.userId, bo.userId)).toBe(true)
  await ann.tap(at('companion_space_more'))
  await ann.getByText('拉黑', { exact: true }).tap()
  await ann.getByText('已拉黑').waitFor()
  await expect.poll(() => follow.textContent()).toBe('关注')
  expect(follows.has(ann.userId, bo.userId)).toBe(false)
  await bo.goBack()
  await visit(bo, { userId: ann.userId })
  town.expectErrors(/action=follow/)
  await bo.tap(at('companion_space_follow'))
  await readToast(bo, '暂时无法关注对方')
})

test('a post is found among many, of which few exist at a time; its author can take it back', async () => {
  const ann = await town.resident()
  const ids = publish(ann.userId, 90)
  const [wanted = '', oldest = ''] = [ids.at(-8), ids[0]]
  await visit(ann, { userId: ann.userId, initialTab: 'dynamics', initialDynamicId: wanted })
  const post = ann.locator(at(`companion_space_post_${wanted}`))
  await expect.poll(async () => (await post.boundingBox())?.y ?? 844).toBeLessThan(300)
  await post.locator(at('dynamic_post_more')).tap()
  await ann.tap(at('companion_space_dynamic_delete_action'))
  await ann.getByRole('button', { name: '删除' }).tap()
  await post.waitFor({ state: 'detached' })
  expect(town.sandbox.service(Posts).find(wanted)).toBeUndefined()

  const most = await ann.locator(scroller).evaluate(async (element) => {
    let most = 0
    for (let still = 0; still < 20; ) {
      const before = element.scrollTop
      element.scrollTop += 500
      await new Promise((done) => requestAnimationFrame(() => setTimeout(done, 10)))
      still = element.scrollTop === before ? still + 1 : 0
      most = Math.max(most, element.querySelectorAll('article').length)
    }
    return most
  })
  expect(most).toBeLessThanOrEqual(40)
  await ann.locator(at(`companion_space_post_${oldest}`)).waitFor()
})
