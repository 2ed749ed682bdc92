import { signal } from '@preact/signals'
import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { LiveRoomEffectResource } from '../../../model/media/live_room_effect'
import { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import type { AppVideoPlayerSession } from '../../../service/media/video/app_video_player_session'
import { LiveRoomEffectPlaybackManager } from './live_room_effect_playback_manager'

const gift = (url: string, id = url, cacheKey = '') =>
  LiveRoomEffectOverlayItem.giftFullScreen(id, LiveRoomEffectResource.fromJson({ url, cacheKey }), 0)

/** Videos that load when the test says so, and play as far as it says. */
function studio() {
  const clock = new FakeClock()
  const ended: string[] = []
  const released: string[] = []
  const loads: (() => void)[] = []
  const video = signal({ durationMs: 4000, positionMs: 0, hasError: false })
  const session = {
    get state() {
      return video.value
    },
  } as AppVideoPlayerSession
  const manager = new LiveRoomEffectPlaybackManager({
    prepareTimeoutMs: 2000,
    onCompleted: (id) => ended.push(id),
    clock,
    videos: {
      acquire: () => new Promise((done) => loads.push(() => done(session))),
      release: ({ url }) => released.push(url),
      dispose: async () => {},
    },
  })
  const load = async () => {
    loads.shift()?.()
    await settle()
  }
  return { clock, ended, released, load, video, manager }
}

test('a picture shows for its time; an animation ends when its player says so', async () => {
  const { clock, ended, manager } = studio()
  manager.playItem(gift('a.gif'))
  await clock.pass(3599)
  expect([manager.state?.channel, ended]).toEqual(['image', []])
  await clock.pass(1)
  expect([manager.state, ended.splice(0)]).toEqual([undefined, ['a.gif']])

  manager.playItem(gift('a.svga'))
  manager.handleFirstFrame('a.svga')
  await clock.pass(9000)
  expect([manager.state?.channel, ended]).toEqual(['svga', []])
  manager.complete('a.svga')
  manager.complete('a.svga')
  expect(ended).toEqual(['a.svga'])
})

test('what doesn’t start in time, or never ends, holds nobody up', async () => {
  const { clock, ended, manager } = studio()
  manager.playItem(gift('vap/a.mp4'))
  manager.handleReady('vap/a.mp4')
  await clock.pass(2000)
  expect(ended.splice(0)).toEqual(['vap/a.mp4'])
  manager.playItem(gift('b.svga'))
  manager.handleFirstFrame('b.svga')
  await clock.pass(18_000)
  manager.playItem(gift('c.gif').copyWith({ expiresAtMillis: clock.now() }))
  expect(ended).toEqual(['b.svga', 'c.gif'])
})

test('a video ends at its end or with an error, and one that comes too late is given back', async () => {
  const { clock, ended, released, load, video, manager } = studio()
  manager.playItem(gift('a.mp4'))
  await load()
  await clock.pass(3000)
  expect(ended).toEqual([])
  video.value = { ...video.value, positionMs: 4000 }
  expect([ended.splice(0), released.splice(0)]).toEqual([['a.mp4'], ['a.mp4']])

  manager.playItem(gift('b.mp4'))
  await load()
  expect(ended.splice(0)).toEqual(['b.mp4'])

  video.value = { durationMs: 4000, positionMs: 0, hasError: false }
  released.length = 0
  manager.playItem(gift('c.mp4'))
  manager.playItem(gift('d.mp4?signed=1', 'first', 'd'))
  manager.playItem(gift('d.mp4?signed=2', 'second', 'd'))
  released.length = 0
  await load()
  await load()
  expect(released).toEqual(['c.mp4'])
  await load()
  expect(manager.state).toMatchObject({ itemId: 'second', channel: 'video' })
  video.value = { ...video.value, hasError: true }
  expect(ended).toEqual(['second'])
})

test('an effect that gives way to another one ends unheard', async () => {
  const { clock, ended, manager } = studio()
  manager.playItem(gift('a.gif'))
  manager.playItem(gift('b.svga'))
  manager.complete('a.gif')
  manager.handleFirstFrame('a.gif')
  await clock.pass(2000)
  expect(ended).toEqual(['b.svga'])
  manager.playItem(gift('c.gif'))
  manager.stop()
  await clock.pass(5000)
  expect(ended).toEqual(['b.svga'])
})
