/*
 * Loads an effect, plays it and reports its progress through the callbacks in the inputs. `open`
 * starts the first load, and `update` either starts another or adjusts the animation that is
 * playing. Each load is an attempt: once a newer one begins, or it fails, whatever it still
 * delivers is disposed. The instance owns the current animation and disposes of it on a new load,
 * a failure or `close`.
 */
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { Attempts } from '../../../lib_base/util/attempts'
import type { EffectResource } from '../../../model/media/effect_resource'
import type { Clock } from '../../../platform/clock/clock'
import { loadSvga, type SvgaAnimation } from '../../../platform/svga/svga_loader'

export interface SvgaPlaybackInputs {
  readonly resource: EffectResource
  /** With another id the same effect plays anew. */
  readonly playbackId: string
  readonly muted: boolean
  readonly loop: boolean
  /** How long loading and decoding may take; no limit when 0. */
  readonly prepareTimeoutMs: number
  readonly onReady: () => void
  readonly onFirstFrame: () => void
  readonly onCompleted?: () => void
  readonly onError: (message: string) => void
}

type Animation = Pick<SvgaAnimation, 'show' | 'play' | 'dispose' | 'muted'>

/**
 * Loads one SVGA animation after another and plays it. A load reports ready, then its first frame, then its end; or
 * one error, and nothing after that.
 */
export class SvgaPlayback extends Lifetime {
  /** What the view shows, once it is ready. */
  @reactive accessor animation: Animation | undefined
  /**
   * The newest inputs. Callbacks, `muted` and `loop` are read from here when they are needed, so
   * changes made during a load count.
   */
  #inputs: SvgaPlaybackInputs
  readonly #loads = new Attempts(this)
  readonly #loadAnimation: (address: string) => Promise<Animation>
  #cancelTimeout = () => {}
  /**
   * Set when the current load has played to its end, so a later change of `loop` doesn't start it
   * again.
   */
  #isFinished = false
  #tellFirstFrame = () => {}

  constructor(
    inputs: SvgaPlaybackInputs,
    clock?: Clock,
    loadAnimation: (address: string) => Promise<Animation> = loadSvga,
  ) {
    super(clock)
    this.#inputs = inputs
    this.#loadAnimation = loadAnimation
  }

  /** Starts the first load. Call it when the view is there. */
  open(): void {
    void this.#load()
  }

  update(inputs: SvgaPlaybackInputs): void {
    const old = this.#inputs
    this.#inputs = inputs
    // Just the resource and the playback id call for a new load. Other changes, such as new
    // callbacks, must not interrupt what is playing.
    const isSame =
      old.resource.url === inputs.resource.url &&
      old.resource.cacheKey === inputs.resource.cacheKey &&
      old.playbackId === inputs.playbackId
    if (!isSame) {
      void this.#load()
      return
    }
    if (this.animation) this.animation.muted = inputs.muted
    // Playing again is how the new `loop` takes effect. While nothing is loaded yet this does
    // nothing, and the load later plays with the new value.
    if (old.loop !== inputs.loop) this.#play()
  }

  override close(): void {
    super.close()
    this.#drop()
  }

  async #load(): Promise<void> {
    // Begun before anything else, so the previous load is outdated by the time its animation is
    // dropped.
    const load = this.#loads.begin()
    this.#cancelTimeout()
    this.#drop()
    this.#isFinished = false
    const fail = (message: string) => {
      if (!load.isCurrent) return
      // Ends the attempt, so a second failure is ignored and an animation that arrives after the
      // timeout is disposed. That keeps it to one error for each load.
      this.#loads.cancel()
      this.#cancelTimeout()
      this.#drop()
      this.#inputs.onError(message)
    }
    const address = this.#inputs.resource.url.trim()
    if (address === '') return fail('SVGA 资源地址为空')
    const { prepareTimeoutMs } = this.#inputs
    if (prepareTimeoutMs > 0) {
      this.#cancelTimeout = this.after(prepareTimeoutMs, () => fail('SVGA 加载超时'))
    }
    try {
      const animation = await this.#loadAnimation(address)
      // Never shown and held by nobody else, so it has to be disposed of here.
      if (!load.isCurrent) return animation.dispose()
      this.#cancelTimeout()
      animation.muted = this.#inputs.muted
      this.animation = animation
      this.#inputs.onReady()
      // Swaps itself for an empty function before it reports, so the first frame is told once for
      // each load, even when `#play` runs again.
      this.#tellFirstFrame = () => {
        this.#tellFirstFrame = () => {}
        this.#inputs.onFirstFrame()
      }
      this.#play()
    } catch (error) {
      // Also reached when `onReady` or `#play` throws; the animation is then already set, and
      // `fail` drops it.
      fail(error instanceof Error ? error.message : String(error))
    }
  }

  #play(): void {
    if (this.#isFinished) return
    this.animation?.play({
      loop: this.#inputs.loop,
      onFirstFrame: () => this.#tellFirstFrame(),
      onCompleted: () => {
        this.#isFinished = true
        this.#inputs.onCompleted?.()
      },
    })
  }

  #drop(): void {
    this.animation?.dispose()
    this.animation = undefined
  }
}
