import { logger } from '../../lib_base/log/x_log'
import { untilAborted } from '../../lib_base/util/until_aborted'

interface CaptureEvents {
  /** The device is on, or off again. */
  readonly onChange?: () => void
  /** The device can't be opened. It stays off until somebody waits for it or wants it anew. */
  readonly onFail?: (error: unknown) => void
}

/**
 * A microphone or a camera. It is on exactly while it's wanted, so that its light tells the truth, also when the
 * wish changes while it opens.
 */
export class Capture {
  #track: MediaStreamTrack | undefined
  #copy: MediaStreamTrack | undefined
  /** Present while the device is wanted. */
  #wish: AbortController | undefined
  #opening: Promise<void> | undefined
  #constraints: MediaStreamConstraints

  constructor(
    constraints: MediaStreamConstraints,
    private readonly events: CaptureEvents = {},
  ) {
    this.#constraints = constraints
  }

  get track(): MediaStreamTrack | undefined {
    return this.#track
  }

  /** The same sound or picture as a track that its user may end. It ends with the device, too. */
  get copy(): MediaStreamTrack | undefined {
    if (this.#track?.readyState === 'live' && this.#copy?.readyState !== 'live')
      this.#copy = this.#track.clone()
    return this.#copy
  }

  want(isWanted: boolean): void {
    if (!isWanted) {
      this.#wish?.abort()
      this.#wish = undefined
      this.#stop()
      return
    }
    if (this.#wish) return
    this.#wish = new AbortController()
    this.#start()
  }

  /** Takes another device, such as the phone's other camera. Until that is on, the last picture stands still. */
  change(constraints: MediaStreamConstraints): void {
    this.#constraints = constraints
    if (!this.#track) return
    // A phone opens one camera at a time.
    this.#end(this.#track)
    this.#start()
  }

  /** Settles when the device is on or not wanted any more; fails when it can't be opened. */
  async ready(): Promise<void> {
    const wish = this.#wish
    if (!wish) return
    this.#start()
    if (!this.#opening) return
    await untilAborted(this.#opening, wish.signal).catch((error) => {
      if (!wish.signal.aborted) throw error
    })
  }

  #start(): void {
    if (this.#track?.readyState === 'live' || this.#opening) return
    this.#opening = this.#open().finally(() => {
      this.#opening = undefined
    })
    this.#opening.then(
      // The device may have gone off, or be wanted anew, at the last moment.
      () => this.#wish && this.#start(),
      (error) => {
        logger.warning(`device can't be opened: ${error}`)
        this.#stop()
        if (this.#wish) this.events.onFail?.(error)
      },
    )
  }

  async #open(): Promise<void> {
    const constraints = this.#constraints
    const stream = await navigator.mediaDevices.getUserMedia(constraints)
    const [track] = stream.getTracks()
    if (!track || !this.#wish) return track?.stop()
    if (constraints !== this.#constraints) {
      track.stop()
      return this.#open()
    }
    this.#track = track
    // The device was pulled out, or taken by the system: the next best one takes over.
    track.onended = () => {
      this.#stop()
      this.#start()
    }
    this.events.onChange?.()
  }

  #stop(): void {
    if (!this.#track) return
    this.#end(this.#track)
    this.#track = undefined
    this.#copy = undefined
    this.events.onChange?.()
  }

  #end(track: MediaStreamTrack): void {
    track.onended = null
    track.stop()
    this.#copy?.stop()
  }
}
