/*
 * Tests HomeFeedLogic through HomeApiService and ApiClient on top of a fake HTTP layer, to which
 * each test gives its own feed answers. start makes a feed, opens it and lets pending work settle,
 * so with an answer that comes at once the first page is already there or has failed. Opened
 * pages, links, toasts and reloads of the content above the feed are noted by fakes and compared
 * afterwards.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { leavesNothing } from '../../lib_base/testing/leaves_nothing'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import { postChanges } from '../../service/dynamic/post_changes'
import { HomeApiService } from '../../service/home/home_api_service'
import { blockChanges } from '../../service/social/block_changes'
import { HomeFeedLogic } from './home_feed_logic'

const { push } = noteOpenedPages()

const feedPath = 'GET /api/v1/home/hot-feed'
const rooms = (...ids: string[]) => ids.map((id) => ({ id, type: 'VOICE_ROOM', room: { name: id } }))
const openLink = vi.fn(async () => true)
const reloadTopContent = vi.fn()
let http = new FakeHttp()

/**
 * Uses the fake that http holds at this moment, so a test registers its answers before it calls
 * this.
 */
async function start(): Promise<HomeFeedLogic> {
  const homeApi = new HomeApiService(new ApiClient(http))
  const feed = new HomeFeedLogic({ homeApi, openLink, reloadTopContent })
  feed.open()
  await settle()
  return feed
}

/**
 * Joined without a separator, which stays readable because the ids compared this way have one
 * letter.
 */
const idsOf = (feed: HomeFeedLogic) => feed.cards.map(({ id }) => id).join('')

beforeEach(() => {
  for (const fake of [openLink, reloadTopContent]) fake.mockClear()
  http = new FakeHttp()
})

test('page follows page by its cursor, and an item that comes again shows once', async () => {
  http.on(feedPath, ({ query: { cursor, pageSize } }) => {
    expect(pageSize).toBe('10')
    // The second page begins with b again, as when the order moved between two requests; only c is
    // new.
    return cursor ? { items: rooms('b', 'c') } : { items: rooms('a', 'b'), nextCursor: ' 2 ' }
  })
  const feed = await start()
  expect([idsOf(feed), feed.refreshController.footer]).toEqual(['ab', 'idle'])
  // The page that has no next cursor is still appended, and the same call already reports the end.
  expect(await feed.loadMoreFeed()).toBe('noMore')
  expect(idsOf(feed)).toBe('abc')
  expect(await feed.loadMoreFeed()).toBe('noMore')
  // The end is remembered: the third call answered without a request.
  expect(http.requests).toHaveLength(2)
})

test('a room and a post may have the same number', async () => {
  http.on(feedPath, () => ({ items: [...rooms('7', '7'), { id: '7', type: 'DYNAMIC' }] }))
  const feed = await start()
  // The room that came twice shows once. The post stays beside it because the row ids carry the
  // kind: voiceRoom_7 and textPost_7.
  expect(feed.cards.map(({ kind }) => kind)).toEqual(['voiceRoom', 'textPost'])
  expect(new Set(feed.rows.map(({ id }) => id)).size).toBe(2)
})

test('more is promised without a cursor: there is no more', async () => {
  // Going on without a cursor would ask for the first page again, so the promise of more is not
  // followed.
  http.on(feedPath, () => ({ items: rooms('a'), hasMore: true }))
  const feed = await start()
  expect(feed.refreshController.footer).toBe('noMore')
})

test('pulling down while a page comes changes nothing, otherwise the header is loaded too', async () => {
  // The first page comes at once; a request with a cursor hangs until the test calls answer.
  let answer = (_page: object) => {}
  http.on(feedPath, ({ query }) =>
    query.cursor ? new Promise((done) => (answer = done)) : { items: rooms('a'), nextCursor: '2' },
  )
  const feed = await start()
  const more = feed.loadMoreFeed()
  expect(await feed.refreshHomeContent()).toBe('refused')
  expect(reloadTopContent).not.toHaveBeenCalled()
  // Lets the request reach the fake, which sets answer. Before that it is still the empty
  // function, and calling it would leave the page hanging.
  await settle()
  answer({ items: rooms('b') })
  await more
  expect(idsOf(feed)).toBe('ab')
  expect(await feed.refreshHomeContent()).toBe('success')
  // Refreshing replaces the cards instead of adding to them, so b from the second page is gone.
  expect([idsOf(feed), reloadTopContent.mock.calls.length]).toEqual(['a', 1])
})

test('a failure keeps the cards and is told; the same page can be tried again', async () => {
  let isDown = true
  http.on(feedPath, ({ query }) => {
    // Read at each request, so the test can turn the failure on and off between calls.
    if (isDown) return new ApiResult(500, undefined, '推荐服务正在休息')
    return query.cursor ? { items: rooms('b') } : { items: rooms('a'), nextCursor: '2' }
  })
  const feed = await start()
  expect([feed.refreshController.footer, feed.lastLoadFailedMessage]).toEqual(['fail', '推荐服务正在休息'])
  isDown = false
  // The failed start left no cards, so loading more asks for the first page, and the old message
  // is cleared.
  expect([await feed.loadMoreFeed(), feed.lastLoadFailedMessage]).toEqual(['success', ''])
  isDown = true
  expect([await feed.loadMoreFeed(), await feed.refreshHomeContent()]).toEqual(['fail', 'fail'])
  // The toast comes from the refresh; a next page that fails shows none.
  expect(toasts).toContain('推荐服务正在休息')
  isDown = false
  await feed.loadMoreFeed()
  // Both failures left the card a and the cursor in place, so b is appended to it.
  expect(idsOf(feed)).toBe('ab')
})

/**
 * Matches loosely, so the page may be given further arguments that a case doesn't name.
 */
const space = (args: object) => ['/companion/space', expect.objectContaining(args)]

test.each([
  [
    'a companion',
    { type: 'companion', userId: 7, companionSkillId: 's' },
    space({ userId: '7', initialTab: 'skill' }),
  ],
  ['nobody', { type: 'companion' }, '个人空间暂未配置'],
  ['a post', { type: 'dynamic', dynamicId: 'd', userId: 'u' }, space({ userId: 'u', initialDynamicId: 'd' })],
  ['a post of nobody', { type: 'dynamic', dynamicId: 'd' }, ['/dynamics/detail', { dynamicId: 'd' }]],
  ['a nameless post of nobody', { type: 'dynamic' }, '动态详情暂未配置'],
  ['an activity without a link', { type: 'activity', imageUrl: 'a.webp' }, '链接暂未配置'],
  ['a banner without a link', { type: 'banner', slides: [{ imageUrl: 'a.webp' }] }, '链接暂未配置'],
])('a tap on %s', async (_, item, outcome) => {
  http.on(feedPath, () => ({ items: [item] }))
  const feed = await start()
  await feed.cards[0]?.onTap()
  // A string in the table is the toast expected, an array the path and arguments of the first page
  // pushed. Without a card nothing is tapped, and either check fails.
  if (typeof outcome === 'string') expect(toasts).toContain(outcome)
  else expect(push.mock.calls[0]?.slice(0, 2)).toEqual(outcome)
})

const slide = { imageUrl: 'a.webp' }
const linked = { ...slide, url: 'https://slide', injectAppTokenCookie: 1 }

test.each([
  ['its own link', { actionUrl: 'https://own', slides: [linked] }, 'https://own', false],
  ['that of its first slide with one', { slides: [slide, linked] }, 'https://slide', true],
])('a banner follows %s', async (_, banner, link, injectAppTokenCookie) => {
  // The banner whose only slide is empty makes no card, so cards[0] is the one from the table.
  http.on(feedPath, () => ({
    items: [
      { type: 'banner', slides: [{}] },
      { type: 'banner', ...banner },
    ],
  }))
  const feed = await start()
  expect(feed.cards).toHaveLength(1)
  await feed.cards[0]?.onTap()
  expect(openLink).toHaveBeenCalledWith(link, { title: '活动详情', injectAppTokenCookie })
})

test('a post that was deleted is gone, and so is what somebody shows who was blocked', async () => {
  const item = (id: string, item: object) => ({ id, ...item })
  http.on(feedPath, () => ({
    items: [
      item('a', { type: 'dynamic', dynamicId: 'p', userId: 'me' }),
      item('b', { type: 'dynamic', dynamicId: 'q', userId: 'u' }),
      item('c', { type: 'companion', userId: 'u' }),
      ...rooms('d'),
    ],
  }))
  const feed = await start()
  // A change without a like is taken as a deletion, so the card of post p goes.
  postChanges.emit({ postId: 'p' })
  expect(idsOf(feed)).toBe('bcd')
  blockChanges.emit({ userId: 'u', isBlocked: true })
  // Blocking u removes both the post and the companion card, which name the user in different
  // kinds of item; the room stays.
  expect(idsOf(feed)).toBe('d')
})

test('what comes after the end changes nothing', async () => {
  let answer = (_page: object) => {}
  // No answer comes by itself, so start returns while the first page is still on its way.
  http.on(feedPath, () => new Promise((done) => (answer = done)))
  await leavesNothing(async () => {
    const feed = await start()
    feed.close()
    answer({ items: rooms('a') })
    await settle()
    // The page arrived after close and must not have become cards.
    expect(idsOf(feed)).toBe('')
  })
})
