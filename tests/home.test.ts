import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type * as Chat from './inside/chat'
import { at, onTop } from './support/find'
import { inside, openLink } from './support/inside'
import { openAnew } from './support/open_anew'
import { type Resident, useTown } from './support/town'

const on = inside<typeof Chat>('chat')
const town = useTown()

const cards = `${at('home_recommend_grid_2')} > *`

/** The list of the home feed, as a path for the browser. */
const list = `${at('home_feed_list')} > :first-child`
const placeOf = (phone: Page) => phone.locator(list).evaluate((element) => element.scrollTop)

let phone: Resident
beforeAll(async () => {
  phone = await town.resident()
  await phone.waitForSelector(cards)
})

test('the badge of one counts what the other writes', async () => {
  const other = await town.resident()
  const badge = phone.locator(at('bottom_tab_badge_聊天'))
  expect(await badge.count()).toBe(0)
  await on(other, (chat, id) => chat.sendText(id, '在吗'), phone.userId)
  await expect.poll(() => badge.textContent()).toBe('1')
  await openLink(phone, `/chat/detail?targetUserId=${other.userId}`)
  await phone.getByText('在吗').waitFor()
  await phone.goBack()
  await badge.waitFor({ state: 'detached' })
})

test('a carousel whose code a bad line lost turns after the next touch', async () => {
  const phone = await town.resident()
  town.expectErrors(/ERR_FAILED/)
  const code = /\/carousel_motion-[^/]*\.js$/
  const failed = phone.waitForEvent('requestfailed', (request) => code.test(request.url()))
  await phone.route(code, (route) => route.abort())
  await phone.reload()
  await failed
  await phone.unroute(code)
  const shown = () => phone.locator('[data-key^=game_poster_indicator_][data-current]').first()
  const first = await shown().getAttribute('data-key')
  await phone.locator('[data-key^=game_poster_swiper_]').first().dispatchEvent('pointerdown')
  await expect.poll(() => shown().getAttribute('data-key')).not.toBe(first)
})

test('pictures in sight pass before those below, and before the code of other pages', async () => {
  const phone = await town.resident()
  let show = () => {}
  const mayShow = new Promise<void>((done) => {
    show = done
  })
  await phone.route('**/media/**', async (route) => {
    await mayShow
    await route.continue().catch(() => {})
  })
  let isAsked = false
  await openAnew(phone, () =>
    phone.on('request', (request) => {
      isAsked ||= /\/ahead-.*\.js$/.test(request.url())
    }),
  )
  await phone.waitForSelector(cards)
  await phone.waitForTimeout(2_000)
  expect(isAsked).toBe(false)
  const priorities = () =>
    phone
      .locator(`${cards} img[src*="/media/"]`)
      .evaluateAll((images: HTMLImageElement[]) =>
        [images.at(0), images.at(-1)].map((image) => image?.fetchPriority),
      )
  await expect.poll(priorities).toEqual(['auto', 'low'])
  show()
  await expect.poll(() => isAsked).toBe(true)
})

test('a thousand cards pass by, each once, and few exist at a time; the place is kept', async () => {
  await phone.route('**/api/v1/home/hot-feed*', async (route) => {
    const place = Number(new URL(route.request().url()).searchParams.get('cursor') ?? 0)
    const items = Array.from({ length: 50 }, (_, offset) => place + offset).map((at) => ({
      id: `n${at}`,
      type: ['DYNAMIC', 'COMPANION', 'VOICE_ROOM', 'ACTIVITY'][at % 4],
      data: { content: '字'.repeat((7 * at) % 60), authorUserId: '10001' },
    }))
    const next = place + items.length
    const data = { items, nextCursor: next < 1000 ? String(next) : '' }
    await route.fulfill({ json: { code: 0, msg: '', data } })
  })
  await phone.reload()
  await phone.waitForSelector(cards)
  const seen = await phone.evaluate(
    async ([list, cards]) => {
      const scroller = document.querySelector(list)!
      const ids = new Set<string>()
      let most = 0
      let emptyScreens = 0
      // The last cards may still be on their way when the end is told.
      for (let still = 0; still < 10; ) {
        const before = scroller.scrollTop
        scroller.scrollTop += scroller.clientHeight * 0.8
        await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
        const isOver = scroller.scrollTop === before && scroller.textContent.endsWith('已经到底了')
        still = isOver ? still + 1 : 0
        const drawn = [...scroller.querySelectorAll<HTMLElement>(cards)]
        for (const card of drawn) ids.add(card.dataset.index ?? '')
        most = Math.max(most, drawn.length)
        const { top, bottom } = scroller.getBoundingClientRect()
        const isSeen = drawn.some((card) => {
          const place = card.getBoundingClientRect()
          return place.bottom > top && place.top < bottom
        })
        if (!isSeen) emptyScreens++
      }
      return { count: ids.size, most, emptyScreens }
    },
    [list, cards] as const,
  )
  expect(seen).toEqual({ count: 1000, most: expect.any(Number), emptyScreens: 0 })
  expect(seen.most).toBeLessThanOrEqual(40)

  const place = await placeOf(phone)
  await phone.tap(at('recommend_card_n996'))
  await phone.waitForSelector(onTop('/companion/space'))
  await phone.goBack()
  await phone.tap(at('bottom_tab_我的'))
  await phone.tap(at('bottom_tab_首页'))
  await expect.poll(() => placeOf(phone)).toBe(place)
  await phone.unroute('**/api/v1/home/hot-feed*')
})

test('behind another tab or page nothing moves and no timer runs', async () => {
  await phone.addInitScript(() => {
    const work = { runs: 0 }
    Object.assign(window, { work })
    for (const name of ['setTimeout', 'setInterval', 'requestAnimationFrame'] as const) {
      const real = window[name] as (run: (...given: unknown[]) => void, ms?: number) => number
      const counted = (run: (...given: unknown[]) => void, ms?: number) =>
        real((...given) => {
          work.runs++
          run(...given)
        }, ms)
      Object.assign(window, { [name]: counted })
    }
  })
  await phone.reload()
  await phone.waitForSelector(cards)
  /** What runs in the time that a poster takes to turn. */
  const runs = () =>
    phone.evaluate(async () => {
      const { work } = window as unknown as { work: { runs: number } }
      const before = work.runs
      await new Promise((done) => addEventListener('counted', done, { once: true }))
      const moving = document.getAnimations().filter(({ playState }) => playState === 'running')
      return work.runs - before + moving.length
    })
  const countRuns = async () => {
    const counted = runs()
    await new Promise((wait) => setTimeout(wait, 3500))
    await phone.evaluate(() => dispatchEvent(new Event('counted')))
    return counted
  }
  expect(await countRuns()).toBeGreaterThan(0)
  await phone.tap(at('bottom_tab_约单'))
  await expect.poll(countRuns).toBe(0)
  await phone.tap(at('bottom_tab_首页'))
  await phone.tap(at('home_heat_button'))
  await expect.poll(countRuns).toBe(0)
})
