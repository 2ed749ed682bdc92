import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import { loggableAddress } from '../../lib_base/util/address'
import { normalizeAspectRatio } from '../../lib_base/util/aspect_ratio'
import { isMap } from '../../lib_base/util/record_reader'
import { shareSound } from '../../manager/media/media_session_coordinator'
import type { CommonVideoPlayerArgs } from '../../service/media/preview/open_common_video_player'
import {
  type AppVideoPlayerEngine,
  appVideoPlayerEngine,
} from '../../service/media/video/app_video_player_engine'
import type { AppVideoPlayerSession } from '../../service/media/video/app_video_player_session'

const noVideo: CommonVideoPlayerArgs = {
  sourceType: 'file',
  sourcePath: '',
  title: '',
  autoPlay: true,
  aspectRatio: 1,
}

const readArgs = (args: unknown): CommonVideoPlayerArgs =>
  isMap(args) && typeof args.sourcePath === 'string' ? (args as unknown as CommonVideoPlayerArgs) : noVideo

/** One video played in full. */
export class VideoPlayerLogic extends BaseLogic {
  readonly args: CommonVideoPlayerArgs
  /** None when there is nothing to play. */
  readonly session: AppVideoPlayerSession | undefined
  /** The video leaves the screen at once, before the page does. */
  @reactive accessor isClosing = false
  readonly #route: Route

  constructor(route: Route, engine: AppVideoPlayerEngine = appVideoPlayerEngine) {
    super({ viewState: 'idle' })
    this.#route = route
    this.args = readArgs(route.args)
    const path = this.args.sourcePath.trim()
    if (path !== '') this.session = engine.createSession({ type: this.args.sourceType, path })
  }

  protected override onInit(): void {
    this.own(this.#route.interceptBack(() => this.leave()))
    const begin = shareSound(this, () => this.#run('让出声音暂停播放会话', (session) => session.pause()))
    begin()
    this.#run('初始化播放会话', (session) => session.initialize({ autoPlay: this.args.autoPlay }))
  }

  protected override onClose(): void {
    this.#run('销毁播放会话', (session) => session.dispose())
  }

  get title(): string {
    return this.args.title.trim() || '视频预览'
  }

  get aspectRatio(): number {
    const state = this.session?.state
    return state?.isReady ? state.safeAspectRatio : normalizeAspectRatio(this.args.aspectRatio)
  }

  readonly play = (): void => this.#run('播放视频', (session) => session.play())

  readonly retry = (): void => this.#run('重试播放会话', (session) => session.retry({ autoPlay: true }))

  readonly toggle = (): void => {
    if (this.session?.state.isReady) this.#run('切换播放状态', (session) => session.togglePlayback())
  }

  readonly leave = (): boolean => {
    if (!this.isClosing) {
      this.isClosing = true
      this.#run('关闭前暂停播放会话', (session) => session.pause())
      this.#route.close()
    }
    return true
  }

  #run(action: string, task: (session: AppVideoPlayerSession) => Promise<void>): void {
    if (!this.session) return
    task(this.session).catch((error) => {
      const { sourceType, sourcePath } = this.args
      const source = `sourceType=AppVideoPlayerSourceType.${sourceType} source=${loggableAddress(sourcePath.trim())}`
      logger.error(`通用视频播放器页面任务失败: action=${action} ${source}`, { error })
    })
  }
}
