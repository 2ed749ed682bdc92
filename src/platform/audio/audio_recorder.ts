export interface AudioFormat {
  readonly bitRate: number
  readonly sampleRate: number
  readonly channels: number
}

/** Records the microphone, which is on from the start to the stop and no longer. */
export interface AudioRecorder {
  /** Settles when the recording runs, or when it was stopped before it could. */
  start(path: string, format: AudioFormat): Promise<void>
  /** The file that was written, with another ending where the browser can't record that kind; undefined when there is no recording. */
  stop(): Promise<string | undefined>
  dispose(): Promise<void>
}
