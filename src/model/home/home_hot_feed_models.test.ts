/*
 * Checks the way from a raw feed page to its cards. The first tests cover the page and its items:
 * cursor, flag, order, ids and unknown types. The later ones call the card readers, directly or
 * with an item's id and payload, and pin down which field wins when several are present, blank or
 * missing.
 */
import { expect, test } from 'vitest'
import {
  HomeHotBannerItem,
  HomeHotCompanionItem,
  HomeHotDynamicItem,
  HomeHotVoiceRoomItem,
} from './home_hot_feed_items'
import { HomeHotFeedItem, HomeHotFeedResp } from './home_hot_feed_models'

test('a page says whether more follows, by its flag or else by its cursor', () => {
  const read = (json: object) => {
    const page = HomeHotFeedResp.fromJson({ ...json })
    return [page.nextCursor, page.resolvedHasMore]
  }
  expect(read({ cursor: 'c' })).toEqual(['c', true])
  expect(read({ cursor: 'c', hasMore: '0' })).toEqual(['c', false])
  expect(read({ nextCursor: null, cursor: 'c' })).toEqual(['c', true])
  // A blank nextCursor is present, so it hides the cursor beside it and then counts as no cursor.
  expect(read({ nextCursor: ' ', cursor: 'c' })).toEqual([undefined, false])
  // The flag decides even without a cursor, so more can be promised with nothing to continue from.
  expect(read({ hasMore: 1 })).toEqual([undefined, true])
  // A missing list is an empty page, as the cases above show, but a text in its place is an error.
  expect(() => read({ items: 'none' })).toThrow()
})

// Types match whatever their case or surrounding blanks, by the app's name or the server's code.
// The companion takes its id from the payload, the room from beside its type.
test('items keep their order, unknown ones are left out, and each has an id', () => {
  const { items } = HomeHotFeedResp.fromJson({
    items: [
      { type: 'companion', companion: { id: 'a' } },
      { type: 'SOMETHING', id: 'b' },
      7,
      { type: ' voiceroom ', id: 'c', room: { name: ' ' } },
      { type: 'DYNAMIC', payload: {} },
      { type: 'DYNAMIC', payload: {} },
    ],
  })
  expect(items.map((item) => item.type)).toEqual(['companion', 'voiceRoom', 'dynamic', 'dynamic'])
  expect(items.slice(0, 2).map((item) => item.id)).toEqual(['a', 'c'])
  // Compared with each other rather than with fixed texts, because the counter behind them runs on
  // across the whole module.
  expect(items[2]?.id).not.toBe(items[3]?.id)
  expect(() => HomeHotFeedItem.fromJson({ type: 'SOMETHING' })).toThrow('不支持的首页热流类型: SOMETHING')
})

test('a companion beside its type, with numbers for texts', () => {
  const item = HomeHotFeedItem.fromJson({
    type: 'COMPANION',
    id: 'a',
    userId: 7,
    price: 30,
    imageUrl: '',
    coverUrl: 'x',
  })
  // With no payload object, the item itself is the payload. The blank imageUrl wins over coverUrl
  // because it is present.
  expect(HomeHotCompanionItem.fromJson(item.id, item.payload)).toMatchObject({
    userId: '7',
    priceText: '30',
    detailLabel: '30',
    imageUrl: '',
  })
  // Six digits gain full opacity, eight have theirs moved from the front to the end, and the rest
  // turn green.
  const colour = (accentColor: string) => HomeHotCompanionItem.fromJson('', { accentColor }).accentColor
  expect(['#FF8800', '80112233', 'green', ''].map(colour)).toEqual([
    '#ff8800ff',
    '#11223380',
    '#28c76fff',
    '#28c76fff',
  ])
})

test('a post: who wrote it, its picture, and whether that is a film', () => {
  const read = (json: object) => HomeHotDynamicItem.fromJson('a', { ...json })
  expect([read({}).authorName, read({ author: { nickname: ' ' } }).authorName]).toEqual(['匿名用户', ''])
  expect(read({ media: { sourceUrls: ['x', 'y'] } }).imageUrl).toBe('x')
  expect(read({ media: { mimeType: 'video/mp4' } }).hasVideo).toBe(true)
  // An explicit no outweighs the address of a video.
  expect(read({ hasVideo: false, videoUrl: 'x' }).hasVideo).toBe(false)
  expect(read({ contentType: 'videos' }).hasVideo).toBe(false)
})

// The blank entry and the number 3 are skipped without using up a place, so "d" still fits and "e"
// is cut.
test('a voice room has a name, an id and at most four faces', () => {
  const room = HomeHotVoiceRoomItem.fromJson('a', {
    name: ' ',
    speakers: ['a', { headImg: 'b' }, '', 3, 'c', 'd', 'e'],
  })
  expect(room).toMatchObject({
    roomId: 'a',
    title: '语音厅',
    roomType: 'audio11Seat',
    avatarSources: ['a', 'b', 'c', 'd'],
  })
})

// A slide may name its picture and link differently, and an entry that is no object is skipped.
test('a carousel leaves out slides without a picture, and refuses what is no list', () => {
  const read = (slides: unknown) => HomeHotBannerItem.fromJson('a', { slides }).slides
  expect(read([{ image: 'x', url: '/y' }, { imageUrl: ' ' }, 'z'])).toMatchObject([
    { imageUrl: 'x', linkUrl: '/y' },
  ])
  expect(() => read('x')).toThrow()
})
