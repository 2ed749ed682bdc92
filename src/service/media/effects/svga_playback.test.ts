/*
 * Tests `SvgaPlayback` with a fake clock and with loads that finish when the test says so. `setUp`
 * opens a playback and collects the callbacks in `told`, in order; `arrive` completes a load and
 * returns its animation. That lets a test deliver animations late or out of turn and check which
 * one is kept and which are disposed.
 */
import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { EffectResource } from '../../../model/media/effect_resource'
import type { SvgaRun } from '../../../platform/svga/svga_loader'
import { SvgaPlayback, type SvgaPlaybackInputs } from './svga_playback'

/**
 * Plays nothing by itself. It keeps the latest run, whose callbacks the test then calls by hand.
 */
class FakeAnimation {
  muted = false
  isDisposed = false
  run: SvgaRun | undefined
  show = () => () => {}
  play(run: SvgaRun) {
    this.run = run
  }
  dispose() {
    this.isDisposed = true
  }
}

function setUp(change: Partial<SvgaPlaybackInputs> = {}) {
  const clock = new FakeClock()
  const told: string[] = []
  // One entry for each load, oldest first, with the means to settle its promise.
  const loads: { address: string; done: (animation: FakeAnimation) => void; fail: (error: Error) => void }[] =
    []
  const inputs: SvgaPlaybackInputs = {
    resource: new EffectResource({ url: ' https://cdn.test/rose.svga ' }),
    playbackId: '',
    muted: true,
    loop: false,
    prepareTimeoutMs: 2000,
    onReady: () => told.push('ready'),
    onFirstFrame: () => told.push('first frame'),
    onCompleted: () => told.push('completed'),
    onError: (message) => told.push(message),
    ...change,
  }
  const playback = new SvgaPlayback(
    inputs,
    clock,
    (address) => new Promise((done, fail) => loads.push({ address, done, fail })),
  )
  playback.open()
  // Completes the newest load unless told which. Settling lets the code that awaits the animation
  // run before the test looks at it.
  const arrive = async (load = loads.length - 1) => {
    const animation = new FakeAnimation()
    loads[load]?.done(animation)
    await settle()
    return animation
  }
  return { clock, told, loads, inputs, playback, arrive }
}

test('an animation reports ready, its first frame and its end', async () => {
  const { told, loads, inputs, playback, arrive, clock } = setUp({ loop: true })
  const animation = await arrive()
  expect(loads[0]?.address).toBe('https://cdn.test/rose.svga')
  expect(playback.animation).toBe(animation)
  expect(animation.muted).toBe(true)
  animation.run?.onFirstFrame()
  // Without the loop it starts once more, and this time it ends.
  playback.update({ ...inputs, loop: false, muted: false })
  expect(animation.muted).toBe(false)
  // `run` is now the second run, begun by the change of `loop`. Its first frame adds nothing to
  // `told`, as a load reports that once.
  animation.run?.onFirstFrame()
  animation.run?.onCompleted()
  expect(told).toEqual(['ready', 'first frame', 'completed'])
  playback.close()
  expect(animation.isDisposed).toBe(true)
  // The timeout has to be gone as well, or it could fire after the close.
  expect(clock.pendingCount).toBe(0)
})

test('what comes too late is thrown away', async () => {
  const { told, clock, playback, inputs, arrive, loads } = setUp()
  // Exactly the limit of 2000 ms, so the load fails first and its animation arrives afterwards.
  // `splice(0)` empties `told` for the next part.
  await clock.pass(2000)
  expect((await arrive()).isDisposed).toBe(true)
  expect(told.splice(0)).toEqual(['SVGA 加载超时'])

  playback.update({ ...inputs, playbackId: 'again' })
  playback.update({ ...inputs, playbackId: 'and again' })
  // Load 1 was overtaken by load 2 before it arrived, so its animation is disposed without a
  // 'ready'.
  expect((await arrive(1)).isDisposed).toBe(true)
  const newest = await arrive(2)
  expect(playback.animation).toBe(newest)
  playback.update({ ...inputs, playbackId: 'the last' })
  expect(newest.isDisposed).toBe(true)
  playback.close()
  expect((await arrive()).isDisposed).toBe(true)
  // The first load and three new playback ids make 4. Just load 2 arrived while it was current,
  // hence the single 'ready'.
  expect(loads).toHaveLength(4)
  expect(told).toEqual(['ready'])
})

test('a blank address and a broken file are told once', async () => {
  const blank = setUp({ resource: EffectResource.empty })
  // Told already during `open`, as the blank address is found before anything is awaited.
  expect(blank.told).toEqual(['SVGA 资源地址为空'])
  const { told, loads, playback, clock } = setUp()
  loads[0]?.fail(new Error('no SVGA movie'))
  // Goes past the limit of 2000 ms to show that the timeout adds no second error.
  await clock.pass(5000)
  expect(told).toEqual(['no SVGA movie'])
  expect(playback.animation).toBeUndefined()
})
