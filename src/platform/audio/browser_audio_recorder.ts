import { Capture } from '../capture/capture'
import { fileStore } from '../files/browser_file_store'
import type { FileStore } from '../files/file_store'
import type { AudioFormat, AudioRecorder } from './audio_recorder'

/** The best first. A browser that can do none of them writes its own kind, as Chromium before 126 does with WebM. */
const mimeTypes = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4', 'audio/ogg']

/** The file's name tells what is in it: that decides how others are served it. */
const named = (path: string, mimeType: string): string => {
  const [, kind] = /^audio\/(ogg|webm)/.exec(mimeType) ?? []
  return kind ? path.replace(/\w+$/, kind) : path
}

interface Recording {
  readonly path: string
  readonly recorder: MediaRecorder
  readonly parts: Blob[]
  readonly ended: Promise<unknown>
}

export class BrowserAudioRecorder implements AudioRecorder {
  #microphone: Capture | undefined
  #recording: Recording | undefined

  constructor(private readonly files: FileStore = fileStore) {}

  async start(path: string, { bitRate, sampleRate, channels }: AudioFormat): Promise<void> {
    const before = this.stop()
    // Known from the first moment, so that a stop finds it.
    const microphone = new Capture({ audio: { sampleRate, channelCount: channels } })
    this.#microphone = microphone
    microphone.want(true)
    try {
      await before
      await microphone.ready()
      if (microphone.track) this.#recording = record(microphone.track, path, bitRate)
    } catch (error) {
      microphone.want(false)
      throw error
    }
  }

  async stop(): Promise<string | undefined> {
    const [recording, microphone] = [this.#recording, this.#microphone]
    this.#recording = undefined
    this.#microphone = undefined
    try {
      if (!recording) return undefined
      const { recorder, parts, ended } = recording
      // It has stopped by itself when the microphone was pulled out.
      if (recorder.state !== 'inactive') recorder.stop()
      await ended
      const path = named(recording.path, recorder.mimeType)
      // It may be empty, when it was stopped at once.
      await this.files.write(path, new Blob(parts, { type: recorder.mimeType }))
      return path
    } finally {
      microphone?.want(false)
    }
  }

  async dispose(): Promise<void> {
    await this.stop()
  }
}

function record(track: MediaStreamTrack, path: string, audioBitsPerSecond: number): Recording {
  const mimeType = mimeTypes.find((type) => MediaRecorder.isTypeSupported(type))
  const recorder = new MediaRecorder(new MediaStream([track]), { mimeType, audioBitsPerSecond })
  const parts: Blob[] = []
  recorder.ondataavailable = ({ data }) => parts.push(data)
  const ended = new Promise((done) => recorder.addEventListener('stop', done))
  recorder.start()
  return { path, recorder, parts, ended }
}
