import { expect, test, vi } from 'vitest'
import { ChatGiftItem } from '../../model/gift/chat_gift_models'
import { memoryPreferences, type Preferences } from '../../platform/preferences/preferences'
import { GiftCatalogManager } from './gift_catalog_manager'

const [rose, whale] = [
  ChatGiftItem.fromJson({ id: 'rose', priceDiamond: 19, animationUrl: 'https://cdn.test/rose.svga' }),
  ChatGiftItem.fromJson({ id: 'whale', availableScenes: ['VOICE_ROOM'] }),
]

function setUp(preferences: Preferences = memoryPreferences()) {
  const fetchGiftList = vi.fn(async () => [rose, whale])
  return {
    fetchGiftList,
    preferences,
    gifts: new GiftCatalogManager({ api: { fetchGiftList }, preferences, clock: { now: () => 0 } }),
  }
}

test('gifts that were seen once are there at the next start', async () => {
  const { gifts, preferences } = setUp()
  expect(gifts.getCachedGifts('')).toEqual([])
  await gifts.refresh(' voice_room ')
  const { gifts: later } = setUp(preferences)
  expect(later.getCachedGifts('VOICE_ROOM').map((gift) => gift.toJson())).toEqual([
    rose.toJson(),
    whale.toJson(),
  ])
  expect(later.getCachedGifts('OUTSIDE_ROOM')).toEqual([])
  const stored = JSON.parse(preferences.get('veltrano_gift_catalog_voice_room_v2') ?? '')
  expect(Object.keys(stored)).toEqual(['scene', 'updatedAt', 'gifts'])
  expect(stored.gifts.map((gift: object) => 'animationResource' in gift)).toEqual([true, false])
})

test('one request serves all who ask, and a failure keeps what is known', async () => {
  const { gifts, fetchGiftList } = setUp()
  const [first, second] = await Promise.all([gifts.refresh(''), gifts.refresh('outside_room')])
  expect([first === second, fetchGiftList.mock.calls]).toEqual([true, [['OUTSIDE_ROOM']]])
  fetchGiftList.mockRejectedValueOnce(new Error('加载礼物失败'))
  await expect(gifts.refresh('')).rejects.toThrow('加载礼物失败')
  expect(gifts.getCachedGifts('')).toHaveLength(2)
  await gifts.refresh('')
  expect(fetchGiftList).toHaveBeenCalledTimes(3)
})

test.each(['{', '[]', '{"gifts":"none"}', '{"gifts":[{"id":" "}]}'])(
  'a spoilt store is no catalogue: %s',
  (text) => {
    const { gifts } = setUp(memoryPreferences({ veltrano_gift_catalog_outside_room_v2: text }))
    expect(gifts.getCachedGifts('')).toEqual([])
  },
)

test('a full store spoils nothing', async () => {
  const full = {
    ...memoryPreferences(),
    set: () => {
      throw new Error('full')
    },
  }
  const { gifts } = setUp(full)
  await gifts.refresh('')
  expect(gifts.getCachedGifts('')).toHaveLength(2)
})
