/*
 * Lets four residents send random requests and messages to the sandbox, then measures on Ann's
 * phone how long pages take to open amid what that left. The pictures are uploaded first, as the
 * vandals need their paths, and the ids in the links are looked up after the vandals are done.
 * Faults from both halves of a walk come together in one set, which the walk returns and the test
 * expects to be empty. The slowest opening of all walks is printed, whether or not it was too
 * slow.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { residentIds } from '../sandbox/accounts/people'
import { InviteOrders } from '../sandbox/invite_orders/invite_orders'
import { Orders } from '../sandbox/orders/orders'
import { Posts } from '../sandbox/posts/posts'
import { Rooms } from '../sandbox/rooms/rooms'
import { Uploads } from '../sandbox/uploads/uploads'
import { Diamonds } from '../sandbox/wallet/diamonds'
import type { PageName } from '../src/lib_base/routers/open_page'
import type * as Pages from './inside/pages'
import { at, onTop } from './support/find'
import { inside } from './support/inside'
import { useTown } from './support/town'
import { Vandal } from './support/vandal'
import { vastPng } from './support/vast_png'
import { walks } from './walks/walks'

const town = useTown()
const on = inside<typeof Pages>('pages')

test('whatever people send, by whatever way, every page still opens within a second', {
  timeout: 3_600_000,
}, async () => {
  const { sandbox } = town
  // Some messages name a file that isn't there.
  town.expectErrors(/media\/im\/gone/)
  const ann = await town.resident()
  // Extreme shapes: a huge square, a line one pixel wide, one a single pixel high, and a lone
  // pixel.
  const pictures = await Promise.all(
    [
      [7000, 7000],
      [1, 30_000],
      [30_000, 1],
      [1, 1],
    ].map(([width, height]) => uploaded(vastPng(width!, height!))),
  )

  const vandalIds = residentIds(sandbox.service(Accounts)).slice(5, 9)
  // Stands outside the walks, so it holds the slowest page of them all.
  let slowest: readonly [ms: number, page: string] = [0, '']
  // All walks go through one world: what the earlier ones left is still there.
  const wrong = await walks('absurd sizes', async (dice) => {
    // New vandals for each walk, since they take its dice, but the same four users. Their diamonds
    // add up from walk to walk, because the world is shared.
    const vandals = vandalIds.map((userId) => {
      sandbox.world.transaction(() => sandbox.service(Diamonds).add(userId, 10_000))
      const companionIds = [...vandalIds, ann.userId]
      return new Vandal({ sandbox, userId, otherId: ann.userId, companionIds, pictures, dice })
    })
    // A set, so that a fault met a thousand times is told once.
    const faults = new Set<string>()
    for (let count = 0; count < 10_000; count++) {
      const vandal = dice.pick(vandals)
      const fault = vandal.request()
      if (fault) faults.add(fault)
      // Comes at 0, 20, 40 and so on up to 9,980: 500 messages beside 10,000 requests.
      if (count % 20 === 0) vandal.message()
      // Lets the event loop turn between two requests. Without it the loop would hold the process,
      // and timers and sockets would have to wait until its end.
      await new Promise((done) => setImmediate(done))
    }
    const somebody = dice.pick(vandalIds)
    // The post with the longest text is the hardest one for the detail page.
    const [longest] = sandbox
      .service(Posts)
      .all()
      .toSorted((a, b) => b.text.length - a.text.length)
    await ann.reload()
    // The tabs come first and end with 首页, so the links after them open from the home tab. A name
    // without a slash is a tab, which is how `opening` tells them apart.
    const pages = [
      ...['首页', '约单', '语音房', '聊天', '我的', '首页'],
      '/dynamics/plaza',
      `/dynamics/detail?dynamicId=${longest?.id}`,
      `/companion/space?userId=${somebody}`,
      `/chat/detail?targetUserId=${somebody}`,
      `/live-room?roomId=${sandbox.service(Rooms).all()[0]?.id}`,
      `/invite-order/detail?inviteOrderId=${sandbox.service(InviteOrders).open().at(-1)?.id}`,
      '/home/leaderboard',
      '/social/visit-records',
      '/gift/records',
      '/orders/center',
      `/orders/detail?serviceOrderId=${sandbox.service(Orders).of(ann.userId, 'companion').at(-1)?.id}`,
      '/social/follows',
      '/home/all-skills',
    ]
    for (const page of pages) {
      // The best of up to three tries counts, and the first one within the limit ends the search:
      // 1,400 ms and then 900 ms gives 900, with no third try.
      let best = Number.POSITIVE_INFINITY
      // On a busy machine one try says little.
      for (let tries = 0; best > 1000 && tries < 3; tries++) best = Math.min(best, await opening(ann, page))
      // Sorts the two by time, the longer first, and keeps that one.
      slowest = [slowest, [best, page] as const].sort(([a], [b]) => b - a)[0]!
      if (best > 1000) faults.add(`${page} takes ${Math.round(best)} ms`)
    }
    return [...faults]
  })
  console.log(`the slowest was ${slowest[1]}, with ${Math.round(slowest[0])} ms`)
  expect(wrong).toEqual([])
})

/** The path of a picture that somebody has sent. */
async function uploaded(picture: Buffer): Promise<string> {
  // Two addresses come back: one to send the file to, and one under which it can be read later,
  // which is what the vandals pass on.
  const { uploadUrl, accessUrl } = town.sandbox.service(Uploads).presign('AVATAR', 'png', '')
  const reply = await fetch(`http://localhost:${town.port}${uploadUrl}`, {
    method: 'PUT',
    body: new Uint8Array(picture),
  })
  expect(reply.status).toBe(200)
  return accessUrl
}

/** What a page's content needs to come, in milliseconds; whatever stands still is over later. */
const restMs = 1000

/** How long a tab or page takes to open and to close, without the rest in between. */
async function opening(phone: Page, page: string): Promise<number> {
  // Links are opened from inside the page and are there once their route is on top; the query is
  // cut off for that, so `/chat/detail?targetUserId=7` is awaited as `/chat/detail`.
  const isTab = !page.startsWith('/')
  const start = performance.now()
  if (isTab) {
    await phone.tap(at(`bottom_tab_${page}`))
  } else {
    await on(phone, ({ openLink }, path) => openLink(path), page)
    const name = page.split('?')[0] as PageName
    await phone.locator(onTop(name)).first().waitFor()
  }
  // The timer runs in the page itself. If the main thread is blocked beyond the second, it fires
  // late, and the excess stays in the result: blocked for 1,400 ms, the page is charged 400 ms for
  // it.
  await phone.evaluate((ms) => new Promise((done) => setTimeout(done, ms)), restMs)
  // A page is closed again, so that the next one starts from the home; a tab has nothing to close.
  if (!isTab) await phone.goBack()
  await phone.waitForSelector(onTop('/home'))
  return performance.now() - start - restMs
}
