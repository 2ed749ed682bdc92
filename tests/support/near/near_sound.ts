import type { MediaKind } from '../../../src/platform/rtc/rtc_stay'
import { here, type NearPage } from './near_page'

/**
 * A microphone's sound or a camera's picture, or what comes of it on somebody else's phone. It can be followed, but not
 * heard or seen.
 */
export class SilentTrack {
  enabled = true
  readyState: MediaStreamTrackState = 'live'
  onended: (() => void) | null = null

  constructor(
    private readonly source: NearPage | (() => SilentTrack | undefined),
    readonly kind: MediaKind = 'audio',
  ) {
    this.#device?.add(this)
  }

  get #device(): Set<SilentTrack> | undefined {
    if (typeof this.source === 'function') return undefined
    return this.kind === 'audio' ? this.source.microphone : this.source.camera
  }

  /** The page whose microphone or camera it comes from. */
  get speaker(): NearPage | undefined {
    if (this.readyState === 'ended' || !this.enabled) return undefined
    if (typeof this.source === 'function') return this.source()?.speaker
    return this.source.isGone ? undefined : this.source
  }

  clone(): SilentTrack {
    const copy = new SilentTrack(this.source, this.kind)
    if (this.readyState === 'ended') copy.stop()
    return copy
  }

  stop(): void {
    this.readyState = 'ended'
    this.#device?.delete(this)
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

/** Gives this process the microphone, the camera and the loudspeaker of whichever phone's page asks. */
export function useNearSound(): void {
  Object.assign(globalThis, {
    MediaStream: SilentStream,
    Audio: SilentPlayer,
    /** The app takes it for a sign that the browser can carry sound. */
    RTCPeerConnection: class {},
  })
  const getUserMedia = async ({ video }: MediaStreamConstraints) => {
    const page = here.getStore()!
    await new Promise<void>((done) => page.clock.after(page.phone.microphoneMs, done))
    return new SilentStream([new SilentTrack(page, video ? 'video' : 'audio')])
  }
  Object.assign(navigator, { mediaDevices: { enumerateDevices: async () => [], getUserMedia } })
}
