import { beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { EventStream } from '../../../lib_base/util/event_stream'
import { AppBannerItem } from '../../../model/system/app_banner'
import type { LiveRoomSession } from '../live_room_session'
import { RoomFloatingBanner } from './room_floating_banner'

beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue())

const bannerOf = (id: string) => AppBannerItem.fromJson({ id, imageUrl: `https://x/${id}.webp` })

function float() {
  const clock = new FakeClock()
  const versions = new EventStream<string>()
  const here = {
    clock,
    versions,
    room: {
      isActive: true,
      session: { floatingBannerRefreshSignals: versions } as unknown as LiveRoomSession,
    },
    banners: [bannerOf('a')],
    trouble: false,
    takesMs: 0,
    count: 0,
  }
  const banner = new RoomFloatingBanner(
    here.room,
    {
      async fetchBanners() {
        here.count++
        await new Promise<void>((done) => void clock.after(here.takesMs, done))
        if (here.trouble) throw new Error('获取 banner 失败')
        return here.banners
      },
    },
    clock,
  )
  return { here, banner, [Symbol.dispose]: () => banner.close() }
}

test('a banner is fetched once, and again for each new version', async () => {
  using floating = float()
  const { here, banner } = floating
  void banner.loadFirst()
  void banner.loadFirst()
  await here.clock.pass(1)
  expect([here.count, banner.item?.id]).toEqual([1, 'a'])

  here.banners = []
  for (const version of ['1', ' ', '2', '2']) here.versions.emit(version)
  await here.clock.pass(399)
  expect(here.count).toBe(1)
  await here.clock.pass(2)
  here.versions.emit('2')
  await here.clock.pass(1_000)
  expect([here.count, banner.item]).toEqual([2, undefined])
})

test('versions that come during a fetch are one more fetch, right after it', async () => {
  using floating = float()
  const { here, banner } = floating
  here.takesMs = 1_000
  void banner.loadFirst()
  await here.clock.pass(100)
  here.versions.emit('1')
  await here.clock.pass(500)
  here.versions.emit('2')
  here.banners = [bannerOf('b')]
  await here.clock.pass(500)
  expect(here.count).toBe(2)
  await here.clock.pass(5_000)
  expect([here.count, banner.item?.id]).toEqual([2, 'b'])
})

test('a failure leaves what is shown, and who has left the room sees nothing new', async () => {
  using floating = float()
  const { here, banner } = floating
  void banner.loadFirst()
  await here.clock.pass(1)
  here.trouble = true
  here.versions.emit('1')
  await here.clock.pass(500)
  expect([here.count, banner.item?.id]).toEqual([2, 'a'])
  here.room.isActive = false
  here.versions.emit('2')
  await here.clock.pass(500)
  expect(here.count).toBe(2)
})
