import { expect, test } from 'vitest'
import { AppBannerItem, AppBannerListResp, readBannerPosition } from './app_banner'

const images = (value: unknown) => AppBannerListResp.fromDynamic(value).items.map((item) => item.imageUrl)

test('banners are found in a list, alone, or wrapped', () => {
  expect(images([{ image: ' a ' }, 'x', { title: 'no picture' }, { picUrl: 'b' }])).toEqual(['a', 'b'])
  expect(images({ data: { list: [{ coverUrl: 'a' }] } })).toEqual(['a'])
  expect(images({ bannerUrl: 'a', url: '/x' })).toEqual(['a'])
  for (const value of [{ data: 'text' }, { actionUrl: '/x' }, { title: 'x' }, 'text', null]) {
    expect(images(value)).toEqual([])
  }
})

test('the first key that is there counts, even when its text is empty', () => {
  const banner = AppBannerItem.fromJson({ imageUrl: null, image: 'a', actionUrl: '', url: '/x' })
  expect(banner).toMatchObject({ imageUrl: 'a', linkUrl: '', title: '' })
  expect(banner.id).toBe(AppBannerItem.fromJson({ picUrl: 'a' }).id)
  expect(AppBannerItem.fromJson({}).id).toBe('app_banner_empty')
})

test.each([
  [true, true],
  ['TRUE', true],
  [' 1 ', true],
  ['yes', false],
  [2, false],
  [undefined, false],
])('injectAppTokenCookie %j reads as %s', (injectAppTokenCookie, read) => {
  expect(AppBannerItem.fromJson({ injectAppTokenCookie }).injectAppTokenCookie).toBe(read)
})

test('positions are known by wire value and by name', () => {
  expect(['message', ' LIVE_ROOM_FLOATING', 'liveRoomFloating', 'x'].map(readBannerPosition)).toEqual([
    'message',
    'liveRoomFloating',
    'liveRoomFloating',
    undefined,
  ])
})
