import { FakeClock } from '../../../lib_base/testing/fake_clock'
import type { ProfileVoiceMediaService } from '../../../service/media/voice/profile_voice_media_service'

/** A recorder and player that does what the test says, and notes which files there are. */
export function studio() {
  const clock = new FakeClock()
  const files = new Set<string>()
  let takes = 0
  let end = { finish: () => {}, fail: (_: Error) => {} }
  let recordingSince: number | undefined
  const it = {
    clock,
    files,
    played: [] as string[],
    /** How long the recorder takes to start. */
    startMs: 0,
    /** What a clip measures. */
    lengthMs: undefined as number | undefined,
    isMicrophoneOn: () => recordingSince !== undefined,
    soundEnds: () => end.finish(),
    soundFails: () => end.fail(new Error('语音播放失败')),
    media: {
      async startRecording() {
        if (it.startMs > 0) await new Promise<void>((done) => clock.after(it.startMs, done))
        recordingSince = clock.now()
      },
      async stopRecording() {
        if (recordingSince === undefined) throw new Error('录音失败，请重试')
        const path = `/clips/${++takes}.m4a`
        files.add(path)
        const durationMs = clock.now() - recordingSince
        recordingSince = undefined
        return { path, durationMs, mimeType: 'audio/mp4' }
      },
      async cancelRecording() {
        recordingSince = undefined
      },
      play(source) {
        it.played.push(source)
        end.finish()
        return new Promise<void>((finish, fail) => {
          end = { finish, fail }
        })
      },
      async stopPlayback() {
        end.finish()
      },
      probeDuration: async (): Promise<number | undefined> => it.lengthMs,
      async dispose() {
        end.finish()
      },
    } satisfies ProfileVoiceMediaService,
  }
  return it
}
