import { fingerprint } from '../../lib_base/net/request_id'
import { record } from '../../lib_base/util/record'
import {
  asMap,
  byText,
  isMap,
  type JsonMap,
  pick,
  readMember,
  readRecords,
  readText,
  readTruth,
  strictTruth,
} from '../../lib_base/util/record_reader'

export const AppBannerPosition = { message: 'MESSAGE', liveRoomFloating: 'LIVE_ROOM_FLOATING' } as const
export type AppBannerPosition = keyof typeof AppBannerPosition

export const readBannerPosition = (value: unknown): AppBannerPosition | undefined =>
  readMember(value, AppBannerPosition, undefined, { byName: true })

const imageKeys = ['imageUrl', 'image', 'coverUrl', 'picUrl', 'bannerUrl']
const linkKeys = ['actionUrl', 'url', 'linkUrl', 'jumpUrl', 'webUrl', 'h5Url']
const listKeys = ['items', 'list', 'records', 'banners', 'slides', 'data']

/** Whether the page that a picture leads to may know who is signed in. */
const readCookieFlag = (json: JsonMap) => readTruth(json.injectAppTokenCookie, false, byText(strictTruth))

/** A picture that leads somewhere: `linkUrl` is an action link. */
export class AppBannerItem extends record<{
  readonly id: string
  readonly imageUrl: string
  readonly linkUrl: string
  readonly title: string
  readonly subtitle: string
  readonly injectAppTokenCookie: boolean
}>() {
  static fromJson(json: JsonMap): AppBannerItem {
    const imageUrl = readText(pick(json, ...imageKeys))
    const linkUrl = readText(pick(json, ...linkKeys))
    const title = readText(pick(json, 'title', 'name'))
    const known =
      imageUrl + linkUrl + title === '' ? 'empty' : fingerprint([imageUrl, linkUrl, title].join('|'))
    return new AppBannerItem({
      id: readText(json.id, `app_banner_${known}`),
      imageUrl,
      linkUrl,
      title,
      subtitle: readText(pick(json, 'subtitle', 'description', 'subTitle')),
      injectAppTokenCookie: readCookieFlag(json),
    })
  }

  get hasImage(): boolean {
    return this.imageUrl !== ''
  }
}

export class AppBannerListResp {
  /** Each has a picture. */
  constructor(readonly items: readonly AppBannerItem[]) {}

  /** A list, a single banner, or an object that holds either, however deep. */
  static fromDynamic(value: unknown): AppBannerListResp {
    return new AppBannerListResp(readBanners(value).filter((banner) => banner.hasImage))
  }

  get firstUsableItem(): AppBannerItem | undefined {
    return this.items[0]
  }
}

function readBanners(value: unknown): readonly AppBannerItem[] {
  if (Array.isArray(value)) return readRecords(value, AppBannerItem.fromJson)
  if (!isMap(value)) return []
  const inner = pick(value, ...listKeys)
  return inner === undefined ? [AppBannerItem.fromJson(value)] : readBanners(inner)
}

/** One picture of the home feed's hot card. */
export class HomeHotBannerSlide extends record<{
  readonly imageUrl: string
  readonly linkUrl: string
  readonly injectAppTokenCookie: boolean
}>() {
  static fromJson(value: unknown): HomeHotBannerSlide {
    const json = asMap(value)
    return new HomeHotBannerSlide({
      imageUrl: readText(pick(json, 'imageUrl', 'image', 'coverUrl', 'picUrl')),
      linkUrl: readText(pick(json, 'actionUrl', 'url', 'linkUrl', 'jumpUrl')),
      injectAppTokenCookie: readCookieFlag(json),
    })
  }
}
