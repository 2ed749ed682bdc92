export interface AudioPlayOptions {
  /** Again and again, until it is stopped. */
  readonly loops?: boolean
  /** From 0 to 1, which it is when left out. */
  readonly volume?: number
}

/** Plays one sound at a time. */
export interface AudioPlayer {
  /** Loads a remote address in place of the sound before. Settles early when it is stopped meanwhile. */
  loadUrl(url: string): Promise<void>
  /** The same with one of the app's own files. */
  loadFile(path: string): Promise<void>
  /** The length of what is loaded, in milliseconds; undefined when it can't be told. */
  duration(): Promise<number | undefined>
  /** Settles when the sound has ended or was stopped, and at once when the browser lets nothing play yet. */
  play(options?: AudioPlayOptions): Promise<void>
  stop(): Promise<void>
  dispose(): Promise<void>
}
