import { openUrl } from '../files/browser_file_store'
import { followSight } from '../motion/follow_sight'
import { takeVideoPicture } from './video_picture'

/** What a player says about itself. */
export interface VideoPlayerValue {
  readonly isInitialized: boolean
  readonly isPlaying: boolean
  /** In pixels; 0 when unknown. */
  readonly width: number
  readonly height: number
  readonly durationMs: number
  readonly positionMs: number
  /** Why it can't play, in words for the user. */
  readonly errorDescription?: string
}

export interface AppVideoPlayerSource {
  readonly type: 'network' | 'file'
  readonly path: string
}

export interface AppVideoPlayerSettings {
  readonly muted?: boolean
  readonly loop?: boolean
  /**
   * A browser plays sound only on pages that were touched. An effect then plays without its sound; anything else
   * stays paused until the user starts it.
   */
  readonly playsMutedWhenRefused?: boolean
}

/** One video of the platform. */
export interface AppVideoPlayerPlatformController {
  readonly value: VideoPlayerValue
  initialize(): Promise<void>
  play(): Promise<void>
  pause(): Promise<void>
  seekTo(positionMs: number): Promise<void>
  /** Called after each change of the value. */
  listen(listener: () => void): () => void
  /**
   * Puts the picture into an element, which sizes it. It can be in one at a time, and pauses while that can't be seen.
   * The result takes it out.
   */
  show(box: Element): () => void
  dispose(): Promise<void>
}

/** Texts by the browser's error codes. */
const errorTexts: Readonly<Record<number, string>> = {
  2: '网络异常，视频加载失败',
  3: '视频解码失败',
  4: '视频加载失败',
}

const events = [
  'loadedmetadata',
  'durationchange',
  'resize',
  'play',
  'playing',
  'pause',
  'timeupdate',
  'seeked',
  'ended',
  'error',
]

/** A `<video>` element with a life of its own, so that it can load before a view shows it. */
export class BrowserVideoPlayer implements AppVideoPlayerPlatformController {
  readonly element = document.createElement('video')
  readonly #listeners = new Set<() => void>()
  readonly #source: AppVideoPlayerSource
  readonly #playsMutedWhenRefused: boolean
  readonly #notify = () => {
    const { isInitialized, errorDescription } = this.value
    if (!isInitialized && errorDescription === undefined) return
    for (const listener of [...this.#listeners]) listener()
  }
  #release = () => {}
  #disposed = false

  constructor(source: AppVideoPlayerSource, settings: AppVideoPlayerSettings = {}) {
    this.#source = source
    this.#playsMutedWhenRefused = settings.playsMutedWhenRefused ?? false
    this.element.playsInline = true
    this.element.preload = 'auto'
    this.element.muted = settings.muted ?? false
    this.element.loop = settings.loop ?? false
    for (const event of events) this.element.addEventListener(event, this.#notify)
  }

  get value(): VideoPlayerValue {
    const { error, readyState, paused, ended, videoWidth, videoHeight, duration, currentTime } = this.element
    const durationMs = Number.isFinite(duration) ? Math.round(duration * 1000) : 0
    return {
      isInitialized: readyState >= HTMLMediaElement.HAVE_METADATA,
      isPlaying: !paused && !ended,
      width: videoWidth,
      height: videoHeight,
      durationMs,
      positionMs: ended ? durationMs : Math.round(currentTime * 1000),
      errorDescription: error ? (errorTexts[error.code] ?? '视频播放失败') : undefined,
    }
  }

  async initialize(): Promise<void> {
    const src = await this.#open()
    if (this.#disposed) return
    await new Promise<void>((done, fail) => {
      this.element.addEventListener('loadedmetadata', () => done(), { once: true })
      this.element.addEventListener('error', () => fail(new Error(this.value.errorDescription)), {
        once: true,
      })
      this.element.addEventListener('emptied', () => done(), { once: true })
      this.element.src = src
    })
  }

  async #open(): Promise<string> {
    if (this.#source.type === 'network') return this.#source.path
    const file = await openUrl(this.#source.path)
    if (!file) throw new Error('视频文件不存在')
    if (this.#disposed) file.release()
    else this.#release = file.release
    return file.src
  }

  async play(): Promise<void> {
    try {
      await this.element.play()
    } catch (error) {
      // A pause that came in between ends the wait as well; a broken video says so by its error event.
      if (!(error instanceof DOMException && error.name === 'NotAllowedError')) return
      if (!this.#playsMutedWhenRefused || this.element.muted) return
      this.element.muted = true
      await this.play()
    }
  }

  async pause(): Promise<void> {
    this.element.pause()
  }

  async seekTo(positionMs: number): Promise<void> {
    this.element.currentTime = positionMs / 1000
  }

  listen(listener: () => void): () => void {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  show(box: Element): () => void {
    const wasPlaying = this.value.isPlaying
    box.append(this.element)
    // An element that moves from one place to another pauses.
    if (wasPlaying) this.play()
    let goesOn = false
    const leave = followSight(box, (isSeen) => {
      if (isSeen && goesOn) void this.play()
      goesOn = !isSeen && this.value.isPlaying
      if (!isSeen) void this.pause()
    })
    return () => {
      leave()
      if (this.element.parentNode === box) this.element.remove()
    }
  }

  /** What the video shows now, at its own size. Undefined when it has no picture. */
  async takePicture(type: string, quality: number): Promise<Blob | undefined> {
    const video = this.element
    if (video.readyState < HTMLMediaElement.HAVE_CURRENT_DATA) {
      await new Promise((done) => {
        for (const event of ['loadeddata', 'error', 'emptied'])
          video.addEventListener(event, done, { once: true })
      })
    }
    return takeVideoPicture(video, type, quality)
  }

  async dispose(): Promise<void> {
    this.#disposed = true
    this.#listeners.clear()
    for (const event of events) this.element.removeEventListener(event, this.#notify)
    this.element.remove()
    // Only an element without a source lets go of its decoder.
    this.element.removeAttribute('src')
    this.element.load()
    this.#release()
  }
}
