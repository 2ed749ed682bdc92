import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { type AppBannerItem, AppBannerListResp, AppBannerPosition } from '../../model/system/app_banner'

/** What the back end advertises, by the place where it stands. */
export class BannerApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /** Each has a picture. Fails with a text for the user. */
  async fetchBanners(position: AppBannerPosition): Promise<readonly AppBannerItem[]> {
    const { items } = await answerOf(this.api, {
      name: '通用 banner 获取',
      about: `position=${AppBannerPosition[position]}`,
      level: 'error',
      path: ApiPaths.home.banners,
      queryParameters: { position: AppBannerPosition[position] },
      parser: AppBannerListResp.fromDynamic,
      fallback: '获取 banner 失败',
      whenEmpty: new AppBannerListResp([]),
      describe: (answer) => `count=${answer.items.length}`,
    })
    return items
  }
}
