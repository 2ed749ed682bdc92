export interface ProfileVoiceRecordResult {
  /** The recorded file. */
  readonly path: string
  /** 0 when it couldn't be measured. */
  readonly durationMs: number
  readonly mimeType: string
}

/**
 * Records and plays short voice clips. Whoever makes one disposes it. A source is a file's path or a remote
 * address.
 */
export interface ProfileVoiceMediaService {
  startRecording(): Promise<void>
  stopRecording(): Promise<ProfileVoiceRecordResult>
  /** Ends the recording and deletes its file. */
  cancelRecording(): Promise<void>
  /** Settles when the sound has ended or was stopped. */
  play(source: string): Promise<void>
  stopPlayback(): Promise<void>
  /** Milliseconds; undefined when they can't be told. */
  probeDuration(source: string): Promise<number | undefined>
  dispose(): Promise<void>
}
