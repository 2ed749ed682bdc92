/*
 * Exercises the voice service with an in-memory file store and a fake recorder and player that
 * write their calls into one shared list. `setUp` builds a fresh set, and its `state` steers the
 * fakes: the path being recorded, the length that a player reports and the calls that fail. The
 * tests then compare results, error messages and the order of the calls.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { memoryFileStore } from '../../../platform/files/file_store'
import { DefaultProfileVoiceMediaService } from './default_profile_voice_media_service'

beforeEach(() => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

function setUp() {
  const calls: string[] = []
  const files = memoryFileStore()
  // `failing` names the calls that throw, separated by ', '. A call is put on the list before it
  // throws, so failed steps can be counted too.
  const state = { path: '', durationMs: undefined as number | undefined, failing: '' }
  const called = async (name: string, argument = '') => {
    calls.push(argument ? `${name} ${argument}` : name)
    if (state.failing.split(', ').includes(name)) throw new Error(`${name} failed`)
  }
  const recorder = {
    async start(path: string) {
      state.path = path
      // The file has to exist, so that the release test can see it deleted.
      await files.write(path, 'sound')
      await called('record')
    },
    async stop() {
      await called('stop recorder')
      // Clearing the path makes a second stop without a start give undefined, which the service
      // must report as a failed recording.
      const { path } = state
      state.path = ''
      return path || undefined
    },
    dispose: () => called('dispose recorder'),
  }
  const player = {
    loadUrl: (url: string) => called('load', url),
    loadFile: (path: string) => called('open', path),
    duration: async () => state.durationMs,
    play: () => called('play'),
    stop: () => called('stop player'),
    dispose: () => called('dispose player'),
  }
  // A meter shares the player's list and length, but its disposal isn't noted: 'dispose player'
  // always means the main player.
  const newMeter = () => ({ ...player, dispose: async () => {} })
  const service = new DefaultProfileVoiceMediaService({ recorder, player, newMeter, files })
  return { service, calls, state, files }
}

const message = (work: Promise<unknown>) =>
  work.then(
    () => undefined,
    (error: Error) => error.message,
  )

test('a recording gives its file, its length and a fixed type, and fails without a file', async () => {
  const { service, state } = setUp()
  await service.startRecording()
  const path = state.path
  // `state.durationMs` is still undefined here, and the service turns that into 0.
  expect(await service.stopRecording()).toEqual({ path, durationMs: 0, mimeType: 'audio/mp4' })
  state.durationMs = 1_500
  await service.startRecording()
  expect((await service.stopRecording()).durationMs).toBe(1_500)
  expect(await message(service.stopRecording())).toBe('录音失败，请重试')
})

test('a source is a remote address or a file, and a blank one is refused before anything plays', async () => {
  const { service, calls, state } = setUp()
  expect(await message(service.play('  '))).toBe('语音文件不存在')
  expect([await service.probeDuration(' '), calls]).toEqual([undefined, []])
  // A player that can't be stopped mustn't keep the next clip from loading.
  state.failing = 'stop player'
  for (const source of [' https://a/b.m4a ', '/tmp/a.m4a', 'HTTP://a']) await service.play(source)
  expect(calls.filter((call) => /^(load|open)/.test(call))).toEqual([
    'load https://a/b.m4a',
    'open /tmp/a.m4a',
    'open HTTP://a',
  ])
  state.failing = 'open'
  expect(await service.probeDuration('/tmp/a.m4a')).toBeUndefined()
})

test('a clip that another one overtakes while it loads never plays', async () => {
  const { service, calls } = setUp()
  // Both calls begin before either has loaded, so the first finds itself overtaken and gives up
  // without playing.
  await Promise.all([service.play('/a'), service.play('/b')])
  expect(calls.filter((call) => call === 'play')).toHaveLength(1)
  await Promise.all([service.play('/a'), service.stopPlayback()])
  expect(calls.filter((call) => call === 'play')).toHaveLength(1)
})

test('a clip plays on while another one is measured', async () => {
  const { service, calls, state } = setUp()
  state.durationMs = 900
  const measured = service.probeDuration('/a')
  // The probe cancels playback before its first await, so `/b` is a newer attempt that the
  // measuring leaves alone.
  await Promise.resolve()
  await service.play('/b')
  expect([await measured, calls.at(-1)]).toEqual([900, 'play'])
})

test('the release happens once, goes through all its steps and fails with the first error', async () => {
  const { service, calls, state, files } = setUp()
  await service.startRecording()
  state.failing = 'dispose player, dispose recorder'
  const releases = [service.dispose(), service.dispose()]
  expect(await Promise.all(releases.map(message))).toEqual(['dispose player failed', 'dispose player failed'])
  expect(calls.slice(-3)).toEqual(['stop recorder', 'dispose player', 'dispose recorder'])
  expect(await files.list('/tmp')).toEqual([])
  const refusal = '语音能力已释放，请重新进入后重试'
  const refused = [service.startRecording(), service.stopRecording(), service.play('/a')]
  expect(await Promise.all(refused.map(message))).toEqual([refusal, refusal, refusal])
  await Promise.all([service.cancelRecording(), service.stopPlayback(), service.probeDuration('/a')])
  // Five calls: stop player, record, stop recorder, dispose player, dispose recorder. Nothing
  // after the release adds another.
  expect(calls).toHaveLength(5)
})
