/*
 * Tests the feed of all posts with a stubbed service, so that paging, prefetching and changes from
 * other pages can be checked without HTTP. Tests of paging call the list directly; the one on
 * changes opens the logic first, because that is when it subscribes.
 */
import { expect, test, vi } from 'vitest'
import { settle } from '../../../lib_base/testing/fake_clock'
import { toasts } from '../../../lib_base/testing/toasts'
import { DynamicFeedResp } from '../../../model/dynamic/dynamic_post'
import { postChanges } from '../../../service/dynamic/post_changes'
import { blockChanges } from '../../../service/social/block_changes'
import { DynamicPlazaLogic } from './dynamic_plaza_logic'

/**
 * Keyed by cursor. Post b is on both pages, and the second promises more but gives a blank cursor.
 */
const pages: Readonly<Record<string, object>> = {
  '': { items: [{ id: 'a', authorUserId: 'ann' }, { id: 'b' }], hasMore: true, nextCursor: '2' },
  2: { items: [{ id: 'b' }, { id: 'c' }], hasMore: true, nextCursor: ' ' },
}

test('pages join, each post once; a failure keeps them and says so, and a blank cursor ends them', async () => {
  const fetchRecommendFeed = vi.fn(async (cursor = '') => DynamicFeedResp.fromJson(pages[cursor] ?? {}))
  const { list } = new DynamicPlazaLogic({ fetchRecommendFeed })
  await list.load()
  fetchRecommendFeed.mockRejectedValueOnce(new Error('人太多了'))
  expect(await list.loadMore()).toBe('fail')
  expect([list.errorMessage, toasts.at(-1)]).toEqual(['人太多了', '加载失败，请稍后重试'])
  // A failed refresh keeps posts and cursor, so the next loadMore still asks for page 2.
  fetchRecommendFeed.mockRejectedValueOnce(new Error('人太多了'))
  await list.refresh()
  expect(toasts.at(-1)).toBe('刷新失败，请稍后重试')
  expect(await list.loadMore()).toBe('noMore')
  expect(list.items.map(({ id }) => id)).toEqual(['a', 'b', 'c'])
  expect(fetchRecommendFeed.mock.lastCall).toEqual(['2'])
})

test('the first four pictures are fetched before their cards are drawn, and those of later pages aren’t', async () => {
  // The first post has an empty cover, which must not use up one of the four places: a to d are
  // fetched, e is the fifth.
  const items = ['', 'a', 'b', 'c', 'd', 'e'].map((name) => ({
    id: name,
    media: { coverUrl: name && `${name}.webp` },
  }))
  const prefetch = vi.fn(async (_: string) => {})
  const fetchRecommendFeed = async () => DynamicFeedResp.fromJson({ items, hasMore: true, nextCursor: '2' })
  const { list } = new DynamicPlazaLogic({ fetchRecommendFeed }, prefetch)
  await list.load()
  // Brings the same pictures again, but under a cursor, so none is fetched ahead.
  await list.loadMore()
  expect(prefetch.mock.calls.join(' ')).toBe('a.webp b.webp c.webp d.webp')
})

test('a like given on another page shows, and a post deleted there is gone, as is what a blocked author wrote', async () => {
  const logic = new DynamicPlazaLogic({ fetchRecommendFeed: async () => DynamicFeedResp.fromJson(pages['']) })
  logic.open()
  await settle()
  postChanges.emit({ postId: 'a', like: { liked: true, likeCount: 4 } })
  // A change without a like stands for a deleted post.
  postChanges.emit({ postId: 'b' })
  expect(logic.list.items).toEqual([expect.objectContaining({ id: 'a', liked: true, likeCount: 4 })])
  blockChanges.emit({ userId: 'ann', isBlocked: true })
  // Only ann's post was left, so blocking her empties the list and its state follows.
  expect(logic.list.state).toBe('empty')
})
