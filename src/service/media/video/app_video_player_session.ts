/*
 * Runs the playback of one video source and publishes its progress as reactive state. Loading
 * makes a controller, listens to it, initializes it and, if asked, plays it; each of its changes
 * is then copied into a new state. Loading, retrying and disposing may overlap, so an attempt
 * checks after each longer wait whether it is still the current one. Every controller goes through
 * one release step, which acts once per controller.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { loggableAddress } from '../../../lib_base/util/address'
import type {
  AppVideoPlayerPlatformController,
  AppVideoPlayerSource,
} from '../../../platform/video/video_player'
import { AppVideoPlayerState } from './app_video_player_state'

/**
 * One playback, from loading to disposal; whoever created it disposes it. Each attempt to load gets a controller of
 * the platform of its own, and the state speaks of the newest one only.
 */
export class AppVideoPlayerSession {
  @reactive accessor state = AppVideoPlayerState.initial
  /** What views show; none before loading and after a failure. */
  @reactive accessor controller: AppVideoPlayerPlatformController | undefined
  readonly #source: AppVideoPlayerSource
  readonly #createController: () => AppVideoPlayerPlatformController
  /** The controllers that still have to be released, with what ends listening to them. */
  readonly #held = new Map<AppVideoPlayerPlatformController, () => void>()
  /**
   * The newest attempt still running, kept so that disposal can wait for it.
   */
  #initialization: Promise<void> | undefined
  #disposed = false

  constructor(source: AppVideoPlayerSource, createController: () => AppVideoPlayerPlatformController) {
    this.#source = source
    this.#createController = createController
  }

  async initialize({ autoPlay = false } = {}): Promise<void> {
    const initialization = this.#initialize(autoPlay)
    this.#initialization = initialization
    await initialization
    // A retry may have put a newer attempt here in the meantime, and that one must stay for
    // disposal to wait for.
    if (this.#initialization === initialization) this.#initialization = undefined
  }

  async play(): Promise<void> {
    await this.controller?.play()
  }

  async pause(): Promise<void> {
    await this.controller?.pause()
  }

  async seekTo(positionMs: number): Promise<void> {
    await this.controller?.seekTo(positionMs)
  }

  async togglePlayback(): Promise<void> {
    await (this.controller?.value.isPlaying ? this.pause() : this.play())
  }

  /** Loads anew, with a controller of its own. */
  async retry({ autoPlay = false } = {}): Promise<void> {
    if (this.#disposed) return
    await this.#release(this.controller, '重试前释放旧控制器')
    await this.initialize({ autoPlay })
  }

  async dispose(): Promise<void> {
    // Set before anything is released, so that an attempt still waiting finds itself stale when it
    // goes on.
    this.#disposed = true
    const initialization = this.#initialization
    await this.#release(this.controller, '销毁会话时释放控制器')
    await initialization
  }

  async #initialize(autoPlay: boolean): Promise<void> {
    if (this.#disposed) return
    this.state = AppVideoPlayerState.loading
    const old = this.controller
    let controller: AppVideoPlayerPlatformController | undefined
    // Compares with the controller of this attempt: once a newer attempt or a release has changed
    // the session's controller, this one must no longer touch the state.
    const isStale = () => this.#disposed || this.controller !== controller
    try {
      controller = this.#createController()
      this.#held.set(controller, controller.listen(this.#sync))
      // The new controller takes its place before the old one is released. In the other order the
      // release would set the controller to undefined, and views would have nothing to show in
      // between.
      this.controller = controller
      await this.#release(old, '重建会话时释放旧控制器')
      await controller.initialize()
      // The session may have been disposed or retried during the wait. Often the controller has
      // been released by then, and this call does nothing.
      if (isStale()) return await this.#release(controller, '初始化完成后会话已失效')
      if (autoPlay) await controller.play()
      if (isStale()) return await this.#release(controller, '自动播放后会话已失效')
      // Ends the loading state even if the player announced no change of its own.
      this.#sync()
    } catch (error) {
      // A stale attempt's failure is neither logged nor shown, as it would replace the state of
      // the newer attempt.
      if (controller && isStale()) return await this.#release(controller, '初始化异常后会话已失效')
      logger.error(`视频播放器初始化失败: ${this.#description} autoPlay=${autoPlay}`, { error })
      this.state = new AppVideoPlayerState({ errorMessage: resolveErrorMessage(error, '视频加载失败') })
      // Takes the session's controller, not the local one: if making the new controller failed,
      // the old one is still in place and has to go.
      await this.#release(this.controller, '初始化失败后释放控制器')
    }
  }

  readonly #sync = (): void => {
    const value = this.controller?.value
    if (!value || this.#disposed) return
    const { isInitialized, isPlaying, width, height, durationMs, positionMs, errorDescription } = value
    // A state built afresh has isLoading false. An unknown size gives a ratio of 1, and an error
    // makes the video not ready even if it was initialized.
    this.state = new AppVideoPlayerState({
      isReady: isInitialized && errorDescription === undefined,
      isPlaying,
      aspectRatio: width > 0 && height > 0 ? width / height : 1,
      durationMs,
      positionMs,
      errorMessage:
        errorDescription === undefined ? undefined : resolveErrorMessage(errorDescription, '视频播放失败'),
    })
  }

  async #release(controller: AppVideoPlayerPlatformController | undefined, reason: string): Promise<void> {
    const stopListening = controller && this.#held.get(controller)
    if (!stopListening) return
    // Removed before the first wait, so that a second release of the same controller, even an
    // overlapping one, returns above.
    this.#held.delete(controller)
    stopListening()
    if (this.controller === controller) this.controller = undefined
    try {
      await controller.dispose()
    } catch (error) {
      // The failure ends here, so a retry can go on to load even if the old controller did not
      // close properly.
      logger.error(`视频播放器控制器释放失败: ${this.#description} reason=${reason}`, { error })
    }
  }

  get #description(): string {
    const { type, path } = this.#source
    return `sourceType=AppVideoPlayerSourceType.${type} source=${loggableAddress(path.trim())}`
  }
}
