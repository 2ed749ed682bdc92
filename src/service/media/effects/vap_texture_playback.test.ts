/*
 * Drives VapTexturePlayback with a fake clock and a host that writes down what it is asked for.
 * The host holds back its answer to create until the test lets it go, so a test can change inputs
 * or close the view in between. Calls to the host are collected in calls and what the view hears
 * in told; splice(0) reads such a list and empties it for the next step.
 */
import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { EventStream } from '../../../lib_base/util/event_stream'
import { EffectResource } from '../../../model/media/effect_resource'
import type { VapEvent, VapHost } from '../../../platform/vap/vap_host'
import { type VapPlaybackInputs, VapTexturePlayback } from './vap_texture_playback'

/** Notes what it is asked for. */
function setUp(change: Partial<VapPlaybackInputs> = {}, canDraw = true) {
  const clock = new FakeClock()
  const calls: string[] = []
  const told: string[] = []
  const events = new EventStream<VapEvent>()
  let answerCreate = () => {}
  const note = (name: string) => async (params: object) => {
    // Picks out what the tests compare. On create there is no player id yet, hence the two spaces
    // in "create  250x125".
    const { width, height, muted, playerId } = params as Record<string, unknown>
    const size = width === undefined ? '' : ` ${width}x${height}`
    calls.push(`${name} ${playerId ?? ''}${size}${muted ? ' muted' : ''}`)
  }
  const host: VapHost = {
    async create(params) {
      await note('create')(params)
      // Stays open until create() of the set-up calls answerCreate, which must not happen before
      // the host was asked; that is why settle comes first there.
      await new Promise<void>((done) => {
        answerCreate = done
      })
      return { playerId: 3, textureId: canDraw ? 5 : undefined }
    },
    play: note('play'),
    stop: note('stop'),
    resize: note('resize'),
    dispose: note('dispose'),
    eventsOf: () => events,
    show: () => () => {},
    prefetch: async () => true,
    isCached: async () => true,
  }
  const inputs: VapPlaybackInputs = {
    resource: new EffectResource({ url: 'https://cdn.test/vap/a.mp4', width: 200, height: 100 }),
    playing: true,
    playbackId: '',
    muted: false,
    loop: false,
    onReady: () => told.push('ready'),
    onFirstFrame: () => told.push('first frame'),
    onCompleted: () => told.push('completed'),
    onError: (message) => told.push(message),
    ...change,
  }
  const playback = new VapTexturePlayback(inputs, clock, async () => host)
  const create = async () => {
    await settle()
    answerCreate()
    // Lets the one frame pass that the playback waits for between showing the texture and playing.
    await clock.pass(16)
  }
  return { clock, calls, told, events, inputs, playback, create }
}

test('the player gets what the view has room for, and plays once it is there', async () => {
  const { calls, playback, inputs, create } = setUp()
  playback.layOut({ width: 0, height: 0 }, 2.5)
  playback.update(inputs)
  await settle()
  expect(calls).toEqual([])
  playback.layOut({ width: 100, height: 300 }, 2.5)
  await create()
  // The scale is min(100 / 200, 300 / 100) = 0.5, so the effect takes 100x50 logical pixels, times
  // 2.5.
  expect(calls.splice(0)).toEqual(['create  250x125', 'play 3 250x125'])
  playback.layOut({ width: 120, height: 300 }, 2.5)
  // The width still sets the limit, 120 / 200 = 0.6, so the result stays 300x150 and no second
  // resize is sent.
  playback.layOut({ width: 120, height: 200 }, 2.5)
  await settle()
  expect(calls.splice(0)).toEqual(['resize 3 300x150'])
  playback.update({ ...inputs, playing: false })
  await settle()
  playback.close()
  expect(calls).toEqual(['stop 3', 'dispose 3'])
})

test('what changes while the player is made leads to one more pass', async () => {
  const { calls, playback, inputs, create } = setUp()
  playback.layOut({ width: 200, height: 100 }, 1)
  await settle()
  playback.update({ ...inputs, loop: true })
  playback.update({ ...inputs, loop: true, muted: true })
  await create()
  // Two updates during create add one pass, not two. The first play is already muted because
  // inputs are read anew after create.
  expect(calls).toEqual(['create  200x100', 'play 3 200x100 muted', 'play 3 200x100 muted'])
})

test('a player that comes after its view has gone is ended at once', async () => {
  const { calls, playback, create, clock } = setUp()
  playback.layOut({ width: 200, height: 100 }, 1)
  await settle()
  playback.close()
  await create()
  // close found no player to dispose, so the late answer is disposed of on arrival. It never gets
  // to the wait for a frame, which leaves no timer behind.
  expect(calls).toEqual(['create  200x100', 'dispose 3'])
  expect(clock.pendingCount).toBe(0)
})

test('the view hears of each stage, and of an end only without a loop', async () => {
  const { told, events, playback, inputs, create } = setUp()
  playback.layOut({ width: 200, height: 100 }, 1)
  await create()
  for (const type of ['ready', 'firstFrame', 'completed', 'error'] as const) events.emit({ type })
  // An error event without a message gets the general text.
  expect(told.splice(0)).toEqual(['ready', 'first frame', 'completed', 'VAP 播放失败'])
  playback.update({ ...inputs, loop: true })
  events.emit({ type: 'completed' })
  playback.close()
  // Closing has ended the listening, so this reaches nobody.
  events.emit({ type: 'error' })
  expect(told).toEqual([])
})

test('a device that can not draw says so', async () => {
  const { told, calls, playback, create } = setUp({}, false)
  playback.layOut({ width: 200, height: 100 }, 1)
  await create()
  expect(told).toEqual(['VAP Texture 创建失败'])
  // No player is kept without a texture, so the play step of the same pass does nothing.
  expect(calls).toEqual(['create  200x100'])
})
