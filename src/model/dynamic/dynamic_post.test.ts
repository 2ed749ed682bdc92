/*
 * Checks how feed posts and their media cope with incomplete or odd answers: lists, authors,
 * preview pictures, ratios and flags.
 */
import { expect, test } from 'vitest'
import { DynamicFeedItem, DynamicFeedResp, DynamicMedia } from './dynamic_post'

test('a list that is none spoils the page, what is no post in a list is skipped', () => {
  // A missing list reads as empty; only a value of the wrong kind throws.
  expect(DynamicFeedResp.fromJson({}).items).toEqual([])
  expect(DynamicFeedResp.fromJson({ items: ['a', 1, { id: 7 }] }).items.map(({ id }) => id)).toEqual(['7'])
  expect(() => DynamicFeedResp.fromJson({ items: {} })).toThrow()
})

test('the author is found in the place where the back end left it', () => {
  const item = DynamicFeedItem.fromJson({ author: { userId: 9, avatar: '/a', nickname: '晚晚' } })
  expect([item.authorUserId, item.authorSnapshot.avatarUrl]).toEqual(['9', '/a'])
  // The first place that holds anything wins, even if it can't be read: 'x' hides the proper
  // author behind it.
  const broken = DynamicFeedItem.fromJson({ authorSnapshot: 'x', author: { nickname: '晚晚' } })
  expect(broken.authorSnapshot.nickname).toBe('')
})

// Blank addresses are dropped, and the thumbnail goes before the cover.
test.each([
  [{ sourceUrls: [' ', '/a '], coverUrl: '/c' }, ['/a']],
  [{ coverUrl: '/c' }, ['/c']],
  [{ thumbUrl: '/t', coverUrl: '/c' }, ['/t']],
  [{}, []],
])('the previews of %o', (json, urls) => {
  expect(DynamicMedia.fromJson(json).previewUrls).toEqual(urls)
})

test.each([
  [undefined, 1],
  ['abc', 1],
  [0, 1],
  [-2, 1],
  [Number.POSITIVE_INFINITY, 1],
  [3, 1.45],
  [0.3, 0.65],
])('a ratio of %s is drawn as %s', (aspectRatio, drawn) => {
  expect(DynamicMedia.fromJson({ aspectRatio }).safeAspectRatio).toBe(drawn)
})

test('only a clear no hides a post, only a clear yes is a like', () => {
  // Both flags read alike and differ only in their default: 'yes' is unclear, so the post stays
  // visible and isn't liked.
  const flags = (value: unknown) => {
    const { feedVisible, liked } = DynamicFeedItem.fromJson({ feedVisible: value, liked: value })
    return [feedVisible, liked]
  }
  expect(['yes', '0', ' False', 1, undefined].map(flags)).toEqual([
    [true, false],
    [false, false],
    [false, false],
    [true, true],
    [true, false],
  ])
})
