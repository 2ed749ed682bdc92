import { fileStore } from '../../src/platform/files/browser_file_store'
import { DefaultProfileVoiceMediaService } from '../../src/service/media/voice/default_profile_voice_media_service'
import { lights } from './devices'

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

async function timed(work: Promise<void>): Promise<number> {
  const start = performance.now()
  await work
  return performance.now() - start
}

/** Records a clip of that length and plays it, and says what was seen on the way. Runs in the page. */
export async function recordAndPlay(ms: number) {
  const service = new DefaultProfileVoiceMediaService()
  await service.startRecording()
  const whileRecording = lights()
  const begun = performance.now()
  await pause(ms)
  const spokenMs = performance.now() - begun
  const clip = await service.stopRecording()
  const recordedMs = performance.now() - begun
  const afterwards = lights()
  const size = (await fileStore.read(clip.path))?.size ?? 0
  const playedMs = await timed(service.play(clip.path))
  const playing = service.play(clip.path)
  await pause(300)
  await Promise.all([playing, service.stopPlayback()])
  await service.dispose()
  return { ...clip, spokenMs, recordedMs, size, playedMs, whileRecording, afterwards }
}

/** How long a recording is that ends before anything was said, and how long it took. */
export async function recordNothing() {
  const service = new DefaultProfileVoiceMediaService()
  await service.startRecording()
  const begun = performance.now()
  const { durationMs } = await service.stopRecording()
  const recordedMs = performance.now() - begun
  await service.dispose()
  return { durationMs, recordedMs }
}

/** Cancels while the microphone opens, and disposes while it records. */
export async function giveUp() {
  const files = (await fileStore.list('/tmp')).length
  const service = new DefaultProfileVoiceMediaService()
  await Promise.all([service.startRecording(), service.cancelRecording()])
  await pause(500)
  const afterCancel = lights()
  await service.startRecording()
  await pause(300)
  await service.dispose()
  const refusal = await service.play('/tmp/a').catch((error: Error) => error.message)
  const newFiles = (await fileStore.list('/tmp')).length - files
  return { afterCancel, afterDispose: lights(), newFiles, refusal }
}

/** Plays a remote sound, whose length it measures first. */
export async function playRemote(url: string) {
  const service = new DefaultProfileVoiceMediaService()
  const durationMs = await service.probeDuration(url)
  const playedMs = await timed(service.play(url))
  const missing = await service.play(`${url}/missing`).catch((error: Error) => error.message)
  // As in Safari before 18.4.
  HTMLMediaElement.prototype.canPlayType = () => ''
  const foreign = await service.play(`${url}/missing.ogg`).catch((error: Error) => error.message)
  await service.dispose()
  return { durationMs, playedMs, missing, foreign }
}
