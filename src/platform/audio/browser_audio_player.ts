import { type FileUrl, openUrl } from '../files/browser_file_store'
import type { AudioPlayer, AudioPlayOptions } from './audio_player'

/** Firefox records Ogg, which Safari plays from 18.4 on. */
const failureOf = (element: HTMLMediaElement): string =>
  /\.ogg(\?|$)/.test(element.src) && element.canPlayType('audio/ogg') === ''
    ? '此浏览器不能播放这段语音'
    : '语音播放失败'

/** Resolves at the first of the events, and rejects when the element reports an error. */
function next(element: HTMLMediaElement, ...names: readonly string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    for (const name of names) element.addEventListener(name, () => resolve(), { once: true })
    element.addEventListener('error', () => reject(new Error(failureOf(element))), { once: true })
  })
}

/** Undefined for what can't be read. */
async function decodedSeconds(src: string): Promise<number | undefined> {
  try {
    const bytes = await (await fetch(src)).arrayBuffer()
    return (await new OfflineAudioContext(1, 1, 8_000).decodeAudioData(bytes)).duration
  } catch {
    return undefined
  }
}

export class BrowserAudioPlayer implements AudioPlayer {
  #element: HTMLAudioElement | undefined
  #file: FileUrl | undefined

  loadUrl(url: string): Promise<void> {
    return this.#load(async () => url)
  }

  loadFile(path: string): Promise<void> {
    return this.#load(async (element) => {
      const file = await openUrl(path)
      if (!file) throw new Error('语音文件不存在')
      if (element === this.#element) this.#file = file
      else file.release()
      return file.src
    })
  }

  async duration(): Promise<number | undefined> {
    const element = this.#element
    if (!element) return undefined
    // Browsers record in pieces, and Safari's engine tells the length of the first one until it has played them all.
    const recordedSeconds = this.#file && (await decodedSeconds(this.#file.src))
    if (recordedSeconds !== undefined) return Math.round(recordedSeconds * 1_000)
    if (element.duration === Number.POSITIVE_INFINITY) {
      // Some sounds don't say how long they are; going past the end finds out.
      const found = next(element, 'durationchange', 'emptied')
      element.currentTime = Number.MAX_SAFE_INTEGER
      await found
      element.currentTime = 0
    }
    return Number.isFinite(element.duration) ? Math.round(element.duration * 1_000) : undefined
  }

  async play({ loops = false, volume = 1 }: AudioPlayOptions = {}): Promise<void> {
    const element = this.#element
    if (!element) return
    element.loop = loops
    element.volume = volume
    const over = next(element, 'pause', 'ended', 'emptied')
    try {
      await element.play()
    } catch (error) {
      // The page hasn't been touched, so nothing may play; or the sound was stopped before it began.
      if (['NotAllowedError', 'AbortError'].includes((error as Error).name)) return
      throw error
    }
    await over
  }

  async stop(): Promise<void> {
    const [element, file] = [this.#element, this.#file]
    this.#element = undefined
    this.#file = undefined
    if (!element) return
    element.pause()
    element.removeAttribute('src')
    element.load()
    file?.release()
  }

  async dispose(): Promise<void> {
    await this.stop()
  }

  async #load(open: (element: HTMLAudioElement) => Promise<string>): Promise<void> {
    await this.stop()
    const element = new Audio()
    this.#element = element
    const src = await open(element)
    if (element !== this.#element) return
    const loaded = next(element, 'loadedmetadata', 'emptied')
    element.src = src
    await loaded
  }
}
