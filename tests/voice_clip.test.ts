import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type * as VoiceClip from './support/voice_clip'
import { useWorkbench } from './support/workbench'

const bench = useWorkbench()
const page = '/tests/support/voice_clip.ts'

/** A second of silence, as a WAV file. */
const wave = Buffer.alloc(44 + 8_000, 128)
wave.write('RIFF\0\0\0\0WAVEfmt ', 0, 'latin1')
wave.writeUInt32LE(wave.length - 8, 4)
for (const [at, value] of [16, 0x10001, 8_000, 8_000, 0x80001].entries())
  wave.writeUInt32LE(value, 16 + at * 4)
wave.write('data', 36, 'latin1')
wave.writeUInt32LE(8_000, 40)
const host = createServer((request, response) => {
  if (request.url === '/a.wav') response.writeHead(200, { 'Content-Type': 'audio/wav' }).end(wave)
  else response.writeHead(404).end()
})
beforeAll(() => new Promise<void>((done) => host.listen(0, done)))
afterAll(() => host.close())

test('a voice clip is recorded, measured and played, and the microphone is on only while it records', async () => {
  const window = await bench.open()
  const clip = await window.use(page, ({ recordAndPlay }: typeof VoiceClip) => recordAndPlay(2_000))
  // Before 126 Chromium records WebM alone.
  const canDoM4a = await window.page.evaluate(() => MediaRecorder.isTypeSupported('audio/mp4'))
  const [mimeType, ending] = canDoM4a ? ['audio/mp4', 'm4a'] : ['audio/webm', 'webm']
  expect(clip).toMatchObject({ mimeType, whileRecording: 1, afterwards: 0 })
  expect(clip.path.replace(/\d{16}/, '…')).toBe(`/tmp/profile_voice_….${ending}`)
  expect(clip.size).toBeGreaterThan(10_000)
  expect(clip.durationMs).toBeGreaterThan(clip.spokenMs - 500)
  expect(clip.durationMs).toBeLessThan(clip.recordedMs + 500)
  expect(clip.playedMs).toBeGreaterThan(clip.durationMs - 300)
})

test('a recording that ends at once is short, not broken', async () => {
  const window = await bench.open()
  const clip = await window.use(page, ({ recordNothing }: typeof VoiceClip) => recordNothing())
  expect(clip.durationMs).toBeLessThan(clip.recordedMs + 200)
})

test('a recording that is given up leaves no file and no microphone on', async () => {
  const window = await bench.open()
  expect(await window.use(page, ({ giveUp }: typeof VoiceClip) => giveUp())).toEqual({
    afterCancel: 0,
    afterDispose: 0,
    newFiles: 0,
    refusal: '语音能力已释放，请重新进入后重试',
  })
})

test('a remote sound is measured and played to its end', async () => {
  const window = await bench.open()
  const url = `http://localhost:${(host.address() as AddressInfo).port}/a.wav`
  const heard = await window.use(page, ({ playRemote }: typeof VoiceClip, url) => playRemote(url), url)
  expect(heard.durationMs).toBe(1_000)
  expect(heard.playedMs).toBeGreaterThan(900)
  expect([heard.missing, heard.foreign]).toEqual(['语音播放失败', '此浏览器不能播放这段语音'])
})
