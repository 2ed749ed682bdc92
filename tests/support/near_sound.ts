import { here, type NearPage } from './near_page'

/** A microphone's sound, or what comes of it out of somebody's loudspeaker. It can be followed, but not heard. */
export class SilentTrack {
  readonly kind = 'audio'
  enabled = true
  readyState: MediaStreamTrackState = 'live'
  onended: (() => void) | null = null

  constructor(private readonly source: NearPage | (() => SilentTrack | undefined)) {
    if (typeof source !== 'function') source.microphone.add(this)
  }

  /** The page whose microphone is heard on it. */
  get speaker(): NearPage | undefined {
    if (this.readyState === 'ended' || !this.enabled) return undefined
    if (typeof this.source === 'function') return this.source()?.speaker
    return this.source.isGone ? undefined : this.source
  }

  clone(): SilentTrack {
    const copy = new SilentTrack(this.source)
    if (this.readyState === 'ended') copy.stop()
    return copy
  }

  stop(): void {
    this.readyState = 'ended'
    if (typeof this.source !== 'function') this.source.microphone.delete(this)
  }
}

class SilentStream {
  constructor(private readonly tracks: readonly SilentTrack[]) {}
  getTracks(): readonly SilentTrack[] {
    return this.tracks
  }
}

class SilentPlayer {
  readonly #page = here.getStore()
  #stream: SilentStream | null = null

  get srcObject(): SilentStream | null {
    return this.#stream
  }
  set srcObject(stream: SilentStream | null) {
    for (const track of this.#stream?.getTracks() ?? []) this.#page?.played.delete(track)
    for (const track of stream?.getTracks() ?? []) this.#page?.played.add(track)
    this.#stream = stream
  }
  async play() {}
}

/** Gives this process the microphone and the loudspeaker of whichever phone's page asks. */
export function useNearSound(): void {
  Object.assign(globalThis, {
    MediaStream: SilentStream,
    Audio: SilentPlayer,
    /** The app takes it for a sign that the browser can carry sound. */
    RTCPeerConnection: class {},
  })
  const getUserMedia = async () => {
    const page = here.getStore()!
    await new Promise<void>((done) => page.clock.after(page.phone.microphoneMs, done))
    return new SilentStream([new SilentTrack(page)])
  }
  Object.assign(navigator, { mediaDevices: { enumerateDevices: async () => [], getUserMedia } })
}
