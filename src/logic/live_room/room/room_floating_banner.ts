import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { Reloads } from '../../../lib_base/controller/reloads'
import { logger } from '../../../lib_base/log/x_log'
import { Once } from '../../../lib_base/util/once'
import type { AppBannerItem } from '../../../model/system/app_banner'
import type { Clock } from '../../../platform/clock/clock'
import { BannerApiService } from '../../../service/system/banner_api_service'
import type { LiveRoomContext } from '../live_room_context'

/** Versions that come closer together than this are fetched as one. */
const pauseMs = 400

/** The advertisement that floats in every room. The chatroom tells when there is another. */
export class RoomFloatingBanner extends Lifetime {
  @reactive accessor item: AppBannerItem | undefined
  #version = ''
  #stopWaiting = () => {}
  readonly #loads = new Reloads(() => this.#load())
  readonly #first = new Once()

  constructor(
    private readonly room: Pick<LiveRoomContext, 'isActive' | 'session'>,
    private readonly api: Pick<BannerApiService, 'fetchBanners'> = new BannerApiService(),
    clock?: Clock,
  ) {
    super(clock)
    this.listen(room.session.floatingBannerRefreshSignals, (version) => this.#follow(version.trim()))
  }

  /** Whoever is in a room needs it once; later banners are told of. */
  loadFirst = (): Promise<void> => this.#first.run(() => this.#loads.run())

  #follow(version: string): void {
    if (version === '' || version === this.#version) return
    this.#version = version
    this.#stopWaiting()
    if (this.#loads.isRunning) this.#loads.repeat()
    else this.#stopWaiting = this.after(pauseMs, () => void this.#loads.run())
  }

  async #load(): Promise<void> {
    if (!this.isAlive || !this.room.isActive) return
    try {
      const [next] = await this.api.fetchBanners('liveRoomFloating')
      const { item } = this
      const isShown =
        item?.id === next?.id && item?.imageUrl === next?.imageUrl && item?.linkUrl === next?.linkUrl
      if (this.isAlive && this.room.isActive && !isShown) this.item = next
    } catch (error) {
      logger.error('语音房悬浮 banner 获取失败', { error })
    }
  }
}
