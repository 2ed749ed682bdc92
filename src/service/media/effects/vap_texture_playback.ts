/*
 * Turns the changing wishes of a view into ordered calls on the VAP host. New inputs and new room
 * are stored at once; a change then starts a pass that creates or resizes the player and
 * afterwards plays or stops it. Passes never overlap, and since they read the stored fields when
 * they get there, they act on the newest values. Events of the host come back through #hear to the
 * callbacks of the current inputs. After close, steps still waiting check isAlive before they go
 * on.
 */
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import type { EffectResource } from '../../../model/media/effect_resource'
import type { Clock } from '../../../platform/clock/clock'
import { loadVapHost, type VapEvent, type VapHost, type VapPlayParams } from '../../../platform/vap/vap_host'
import { VapPlaybackTrace } from './vap_playback_trace'
import { vapCacheParams } from './vap_resource_cache_service'

export interface VapPlaybackInputs {
  readonly resource: EffectResource
  /** False holds the player stopped. */
  readonly playing: boolean
  /** With another id the same effect plays anew. */
  readonly playbackId: string
  readonly muted: boolean
  readonly loop: boolean
  readonly onReady: () => void
  readonly onFirstFrame: () => void
  readonly onCompleted: () => void
  readonly onError: (message: string) => void
}

const FRAME_MS = 16

interface Size {
  readonly width: number
  readonly height: number
}

const nothing: Size = { width: 0, height: 0 }

/** Keeps one player of the VAP host in step with its view: what it plays, whether it plays, and how large. */
export class VapTexturePlayback extends Lifetime {
  /** What the view shows. */
  @reactive accessor texture: { show(box: Element): () => void } | undefined
  #inputs: VapPlaybackInputs
  #player: { readonly host: VapHost; readonly playerId: number } | undefined
  #room: Size = nothing
  #devicePixelRatio = 1
  /**
   * The size wanted now, in device pixels. It is 0x0 until there is room for the effect.
   */
  #pixels = nothing
  /**
   * The size the host was last told, so that an equal one isn't sent again.
   */
  #sentPixels = nothing
  #isRunning = false
  #runsAgain = false
  readonly #trace = new VapPlaybackTrace(this.clock)
  readonly #loadHost: () => Promise<VapHost>

  constructor(inputs: VapPlaybackInputs, clock?: Clock, loadHost = loadVapHost) {
    super(clock)
    this.#inputs = inputs
    this.#loadHost = loadHost
  }

  update(inputs: VapPlaybackInputs): void {
    // Compared by value, as a view may pass new but equal objects. Callbacks are not part of it:
    // new ones are stored and used without a new pass. Nor is the size of the resource, which #fit
    // looks after.
    const isSame = JSON.stringify(playedBy(inputs)) === JSON.stringify(playedBy(this.#inputs))
    this.#inputs = inputs
    // Comes after the inputs are stored, since it reads the resource from them.
    this.#fit()
    if (!isSame) void this.#ensurePlayerAndMaybePlay()
  }

  /** The view has this much room, in logical pixels. */
  layOut(room: Size, devicePixelRatio: number): void {
    this.#room = room
    this.#devicePixelRatio = devicePixelRatio > 0 ? devicePixelRatio : 1
    this.#fit()
  }

  /** Keeps the player as large as the effect appears in the room. */
  #fit(): void {
    const { width, height } = this.#inputs.resource
    const isKnown = width > 0 && height > 0
    // The effect fits inside the room and keeps its shape. One of 750x400 in a room of 375x600
    // gets min(0.5, 1.5) = 0.5, so 375x200, or 1125x600 at a ratio of 3. If its size isn't known,
    // it takes the whole room.
    const scale = isKnown ? Math.min(this.#room.width / width, this.#room.height / height) : 1
    const size = isKnown ? { width: width * scale, height: height * scale } : this.#room
    // Without room the last size stays and nothing is started.
    if (size.width <= 0 || size.height <= 0) return
    const pixels = {
      width: Math.ceil(size.width * this.#devicePixelRatio),
      height: Math.ceil(size.height * this.#devicePixelRatio),
    }
    if (isSameSize(pixels, this.#pixels)) return
    this.#pixels = pixels
    // Before there is a player, a new size asks for a pass, which creates one; later a resize is
    // enough and playing isn't touched.
    void (this.#player ? this.#resize() : this.#ensurePlayerAndMaybePlay())
  }

  override close(): void {
    if (!this.isAlive) return
    // Ends the lifetime before anything else, so that a create still under way sees it and
    // disposes of its own player.
    super.close()
    this.#trace.stop()
    void this.#player?.host.dispose(this.#player)
  }

  /** One pass at a time; whatever asks for one meanwhile gets a single further pass. */
  async #ensurePlayerAndMaybePlay(): Promise<void> {
    // Set before the check below, so that a pass already running learns of this request.
    this.#runsAgain = true
    if (this.#isRunning) return
    this.#isRunning = true
    try {
      while (this.#runsAgain && this.isAlive) {
        // Cleared before the work starts. A request that arrives during one of the awaits sets it
        // again and leads to another round.
        this.#runsAgain = false
        if (this.#player) await this.#resize()
        else await this.#create()
        if (this.isAlive) await (this.#inputs.playing ? this.#play() : this.#stop())
      }
    } finally {
      this.#isRunning = false
    }
  }

  async #create(): Promise<void> {
    // A known size is rounded up to at least 1, so 0 means that no room was given yet.
    if (this.#pixels.width === 0) return
    try {
      const host = await this.#loadHost()
      const params = this.#playParams()
      const { playerId, textureId } = await host.create(params)
      // The view closed while the host was at work, and close had no player to dispose of then.
      if (!this.isAlive) return await host.dispose({ playerId })
      if (textureId === undefined) return this.#inputs.onError('VAP Texture 创建失败')
      this.#player = { host, playerId }
      // These are the pixels from before the wait. If the room changed meanwhile, the next pass
      // sees the difference and resizes.
      this.#sentPixels = params
      this.listen(host.eventsOf(playerId), this.#hear)
      this.texture = { show: (box) => host.show(textureId, box) }
      // The texture is on the screen before it plays.
      await new Promise<void>((shown) => this.after(FRAME_MS, shown))
    } catch (error) {
      if (this.isAlive) this.#inputs.onError(textOf(error))
    }
  }

  async #resize(): Promise<void> {
    if (!this.#player || isSameSize(this.#pixels, this.#sentPixels)) return
    // Noted before the wait, so that a second call in the meantime doesn't send the same size
    // again.
    this.#sentPixels = this.#pixels
    await this.#player.host.resize({ playerId: this.#player.playerId, ...this.#pixels })
  }

  async #play(): Promise<void> {
    if (!this.#player) return
    const params = this.#playParams()
    this.#startTrace()
    try {
      await this.#player.host.play({ ...params, playerId: this.#player.playerId })
    } catch (error) {
      if (this.isAlive) this.#fail(textOf(error))
    }
  }

  async #stop(): Promise<void> {
    this.#trace.stop()
    await this.#player?.host.stop(this.#player)
  }

  /**
   * An arrow function, so that it keeps its this when handed to listen.
   */
  readonly #hear = (event: VapEvent): void => {
    const { loop, onReady, onFirstFrame, onCompleted } = this.#inputs
    // With a loop, the end of one round is no end: neither the trace nor the view hears of it.
    if (event.type === 'completed' && loop) return
    if (event.type === 'error') {
      this.#fail(event.message ?? 'VAP 播放失败')
      return
    }
    this.#startTrace()
    this.#trace.reach(event.type)
    const tell = { ready: onReady, firstFrame: onFirstFrame, completed: onCompleted }[event.type]
    tell()
  }

  #fail(message: string): void {
    this.#startTrace()
    this.#trace.reach('error')
    this.#inputs.onError(message)
  }

  #startTrace(): void {
    this.#trace.start(this.#playParams().playbackKey, this.#inputs.resource.cached)
  }

  #playParams(): VapPlayParams {
    const { resource, playbackId, muted, loop } = this.#inputs
    const cache = vapCacheParams(resource)
    const id = playbackId.trim() === '' ? '' : `#${playbackId.trim()}`
    // For example "a.mp4#7|cache:rose|bytes:0|duration:0" for playback id " 7 ". Size, sound and
    // loop are left out, so changing them keeps the key.
    const playbackKey = `${cache.url}${id}|cache:${cache.cacheKey}|bytes:${cache.expectedBytes}|duration:${cache.durationMillis}`
    return { ...cache, playbackKey, ...this.#pixels, muted, loop }
  }
}

/** What the host has to hear of when it changes. */
const playedBy = ({ resource, playing, playbackId, muted, loop }: VapPlaybackInputs) => ({
  ...vapCacheParams(resource),
  playing,
  playbackId,
  muted,
  loop,
})

const isSameSize = (a: Size, b: Size) => a.width === b.width && a.height === b.height

const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
