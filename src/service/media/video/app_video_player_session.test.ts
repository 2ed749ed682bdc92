/*
 * Checks video sessions and the pool that keeps them, with fake players whose loading the tests
 * control. A fake's promise stays open until the test calls load or fail, so a retry or disposal
 * can be placed right in the middle of loading. The engine helper records the players in the order
 * they are made, and the tests tell from that list which were reused and which were released. Time
 * in the pool tests comes from a fake clock.
 */
import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { EffectResource } from '../../../model/media/effect_resource'
import type {
  AppVideoPlayerPlatformController,
  AppVideoPlayerSource,
  VideoPlayerValue,
} from '../../../platform/video/video_player'
import { VideoPlayerAppVideoPlayerEngine } from './app_video_player_engine'
import { AppVideoPlayerSessionPool } from './app_video_player_session_pool'

/** A video that loads when the test says so. */
class FakeVideo implements AppVideoPlayerPlatformController {
  value: VideoPlayerValue = {
    isInitialized: false,
    isPlaying: false,
    width: 0,
    height: 0,
    durationMs: 0,
    positionMs: 0,
  }
  isDisposed = false
  /**
   * These two are declared before the promise below, whose executor assigns them at once. Under
   * standard class field semantics, a declaration placed after it would reset them to undefined.
   */
  load!: () => void
  fail!: (error: Error) => void
  readonly #loaded = new Promise<void>((done, fail) => {
    this.load = () => {
      // The value changes before the promise resolves, so a session that wakes up finds the size
      // and duration in place.
      this.tell({ isInitialized: true, width: 1920, height: 1080, durationMs: 4000 })
      done()
    }
    this.fail = fail
  })
  #listener = () => {}

  constructor(readonly source: AppVideoPlayerSource) {}

  tell(change: Partial<VideoPlayerValue>) {
    this.value = { ...this.value, ...change }
    this.#listener()
  }
  initialize = () => this.#loaded
  play = async () => this.tell({ isPlaying: true })
  pause = async () => this.tell({ isPlaying: false })
  seekTo = async (positionMs: number) => this.tell({ positionMs })
  listen(listener: () => void) {
    this.#listener = listener
    // Ending the subscription puts the empty listener back, so what a released fake tells later
    // reaches no session.
    return () => {
      this.#listener = () => {}
    }
  }
  show = () => () => {}
  async dispose() {
    this.isDisposed = true
  }
}

function videos(prepare: (video: FakeVideo) => void = () => {}) {
  const made: FakeVideo[] = []
  const engine = new VideoPlayerAppVideoPlayerEngine((source) => {
    const video = new FakeVideo(source)
    made.push(video)
    // Runs before the session gets the player. A video loaded here is initialized before anyone
    // listens, and the session picks up its value afterwards.
    prepare(video)
    return video
  })
  return { made, engine }
}

const clip: AppVideoPlayerSource = { type: 'network', path: ' https://cdn.test/a.mp4 ' }

test('a session loads, plays, stops and goes', async () => {
  const { made, engine } = videos()
  const session = engine.createSession(clip)
  const initialized = session.initialize({ autoPlay: true })
  // No waiting is needed here: the session makes its player and shows the loading state before its
  // first pause.
  expect(session.state).toMatchObject({ isLoading: true, isReady: false })
  made[0]!.load()
  await initialized
  expect(made[0]!.source.path).toBe('https://cdn.test/a.mp4')
  expect(session.state).toMatchObject({ isLoading: false, isReady: true, isPlaying: true, durationMs: 4000 })
  // 1920 / 1080 is about 1.778, which matches 1.78 to the two decimals compared.
  expect(session.state.safeAspectRatio).toBeCloseTo(1.78)
  await session.togglePlayback()
  expect(session.state.isPlaying).toBe(false)
  made[0]!.tell({ errorDescription: '视频解码失败' })
  expect(session.state).toMatchObject({ isReady: false, errorMessage: '视频解码失败' })
  await session.dispose()
  expect(made[0]!.isDisposed).toBe(true)
  // After disposal there is no controller to play and retry returns early, so the list of players
  // does not grow.
  await session.play()
  await session.retry()
  expect(made).toHaveLength(1)
})

test('only the newest attempt to load counts', async () => {
  const { made, engine } = videos()
  const session = engine.createSession(clip)
  const first = session.initialize({ autoPlay: true })
  const second = session.retry({ autoPlay: true })
  // The retry first waits for the old player's release, so the second player exists only after
  // this.
  await settle()
  made[0]!.load()
  await first
  expect(made[0]!.isDisposed).toBe(true)
  // The first video has loaded by now, but its attempt is stale: the state still belongs to the
  // second one.
  expect(session.state.isLoading).toBe(true)
  made[1]!.load()
  await second
  expect(session.state.isPlaying).toBe(true)

  const third = session.initialize()
  // Disposal comes while the third video is loading. It waits for that attempt, so the video must
  // be loaded below before both promises can settle.
  const gone = session.dispose()
  made[2]!.load()
  await Promise.all([third, gone])
  expect(made.every((video) => video.isDisposed)).toBe(true)
  expect(session.state.isReady).toBe(false)
})

test('a video that can not load gives an error, and a retry starts anew', async () => {
  const { made, engine } = videos()
  const session = engine.createSession(clip)
  const initialized = session.initialize()
  made[0]!.fail(new TypeError('developers only'))
  await initialized
  // The text of the TypeError does not reach the state; users see the general message.
  expect(session.state).toMatchObject({ isLoading: false, errorMessage: '视频加载失败' })
  expect(session.controller).toBeUndefined()
  await session.play()
  const retried = session.retry({ autoPlay: true })
  await settle()
  made[1]!.load()
  await retried
  expect(session.state).toMatchObject({ isPlaying: true, errorMessage: undefined })
})

test('a player that can not even be made gives the same error', async () => {
  // The factory throws before there is any controller, a different path from a player that fails
  // while loading.
  const engine = new VideoPlayerAppVideoPlayerEngine(() => {
    throw new Error('no decoder left, try again after a while, this is long')
  })
  const session = engine.createSession(clip)
  await session.initialize()
  expect(session.state).toMatchObject({ isLoading: false, errorMessage: '视频加载失败' })
})

const effect = (name: string, cacheKey = '') =>
  new EffectResource({ url: `https://cdn.test/${name}.mp4`, format: 'mp4', cacheKey })

test('the pool keeps the two latest videos for a minute', async () => {
  const clock = new FakeClock()
  // Each video is loaded as soon as it is made, so that only the fake clock decides what happens
  // in this test.
  const { made, engine } = videos((video) => video.load())
  const pool = new AppVideoPlayerSessionPool({ engine, clock })
  const [a, b, c] = ['a', 'b', 'c'].map((name) => effect(name)) as [
    EffectResource,
    EffectResource,
    EffectResource,
  ]
  const first = await pool.acquire(a)
  made[0]!.tell({ positionMs: 3000 })
  pool.release(a)
  expect(first.state.isPlaying).toBe(false)
  // One second short of the 60-second limit, so the session is still there, and acquiring it
  // cancels the pending release.
  await clock.pass(59_000)
  expect(await pool.acquire(a)).toBe(first)
  expect(first.state).toMatchObject({ positionMs: 0, isPlaying: true })
  await clock.pass(120_000)
  await pool.acquire(b)
  await clock.pass(1)
  await pool.acquire(c)
  // The first video was last used at 59 s and the second at 179 s, so the third pushes out the
  // first.
  expect(made.map((video) => video.isDisposed)).toEqual([true, false, false])

  // This one has left the pool already, so releasing it does nothing.
  pool.release(a)
  pool.release(b)
  await clock.pass(61_000)
  expect(made[1]!.isDisposed).toBe(true)
  await pool.acquire(effect('x', 'same'))
  // The addresses differ but the cache key is the same, so the session is reused and the fourth
  // player is the last one made.
  expect((await pool.acquire(effect('y', 'same'))).state.isPlaying).toBe(true)
  expect(made).toHaveLength(4)
  await pool.dispose()
  expect(made.every((video) => video.isDisposed)).toBe(true)
  expect(clock.pendingCount).toBe(0)
})

test('the pool never hands out a broken session twice', async () => {
  const { made, engine } = videos()
  const pool = new AppVideoPlayerSessionPool({ engine, clock: new FakeClock() })
  const failing = pool.acquire(effect('a'))
  made[0]!.fail(new Error('gone'))
  expect((await failing).state.hasError).toBe(true)
  // The failed entry leaves the pool before this call first waits, so the second player is there
  // on the next line.
  const again = pool.acquire(effect('a'))
  made[1]!.load()
  expect((await again).state).toMatchObject({ isPlaying: true, hasError: false })
})
