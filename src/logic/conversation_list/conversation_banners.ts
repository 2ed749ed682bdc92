import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import type { AppBannerItem } from '../../model/system/app_banner'
import type { Clock } from '../../platform/clock/clock'
import type { BannerApiService } from '../../service/system/banner_api_service'

/** For so long after a load, only the user's own refresh loads again. */
const freshMs = 600_000
/** For so long after a failure, only the user's own refresh tries again. */
const backoffMs = 10_000

/** The banners above the conversations. */
export class ConversationBanners {
  @reactive accessor items: readonly AppBannerItem[] = []
  #isLoading = false
  #freshUntil = 0

  constructor(
    private readonly api: Pick<BannerApiService, 'fetchBanners'>,
    private readonly clock: Pick<Clock, 'elapsed'>,
  ) {}

  /** Never fails: what is shown stays then. */
  async load({ silent }: { readonly silent: boolean }): Promise<void> {
    const now = this.clock.elapsed()
    if (this.#isLoading || (silent && now < this.#freshUntil)) return
    this.#isLoading = true
    this.#freshUntil = now + freshMs
    try {
      this.items = await this.api.fetchBanners('message')
    } catch (error) {
      this.#freshUntil = now + backoffMs
      logger.warning(`会话 banner 加载失败: ${resolveErrorMessage(error, '获取 banner 失败')} error=${error}`)
    } finally {
      this.#isLoading = false
    }
  }
}
