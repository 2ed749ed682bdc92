import { AppApiConfig } from '../config/app_api_config'
import { firstText, type JsonMap, readText, readTextList } from '../lib_base/util/record_reader'
import { parseUrl } from '../lib_base/util/url'
import { ImChatRouteArgs } from '../model/im/im_chat_route_args'
import { liveRoomArgsOf } from '../model/live_room/room/live_room_entry_preview'
import { parseLiveRoomType } from '../model/live_room/room/live_room_type'
import type { RouteName } from './route_names'

export type AppActionLinkTarget =
  | { readonly kind: 'unsupported' }
  | { readonly kind: 'web'; readonly webUrl: string }
  | { readonly kind: 'appRoute'; readonly routeName: string; readonly routeArguments: unknown }

/** The pages that links may open, and how each gets its arguments. Undefined makes the link unsupported. */
type ReadArguments = (query: URLSearchParams) => { readonly routeArguments: unknown } | undefined

const none: ReadArguments = () => ({ routeArguments: undefined })

const wholeQuery: ReadArguments = (query) => {
  const texts = textsOf(query)
  return { routeArguments: Object.keys(texts).length > 0 ? texts : undefined }
}

const withKeys =
  (required: string, ...optional: readonly string[]): ReadArguments =>
  (query) => {
    const texts = textsOf(query)
    if (!texts[required]) return undefined
    const kept = [required, ...optional].filter((key) => texts[key])
    return { routeArguments: Object.fromEntries(kept.map((key) => [key, texts[key]])) }
  }

/** A page that takes a record of its own gets it here, as "/chat/detail" does, or makes it from these texts. */
const targets: Readonly<Partial<Record<RouteName, ReadArguments>>> = {
  '/home': none,
  '/home/all-skills': none,
  '/home/leaderboard': none,
  '/wallet/diamond': none,
  '/wallet/diamond/records': none,
  '/wallet/income': none,
  '/wallet/income/records': none,
  '/wallet/withdraw': none,
  '/wallet/withdraw/records': none,
  '/coupon': none,
  '/coupon/history': none,
  '/decoration/mall': none,
  '/settings': none,
  '/companion/recent-orders': none,
  '/settings/account-security': none,
  '/settings/notification-settings': none,
  '/settings/blacklist': none,
  '/settings/about-us': none,
  '/settings/customer-service': none,
  '/settings/youth-mode': none,
  '/settings/real-name-auth': none,
  '/dynamics/plaza': none,
  '/feedback': none,
  '/live-room/mine': none,
  '/orders/center': wholeQuery,
  '/gift/records': wholeQuery,
  '/social/follows': wholeQuery,
  '/social/visit-records': wholeQuery,
  '/orders/detail': withKeys('serviceOrderId'),
  '/orders/refund/apply': withKeys('serviceOrderId', 'source'),
  '/orders/refund/detail': withKeys('serviceOrderId', 'source'),
  '/companion/space': withKeys(
    'userId',
    'initialTab',
    'initialCompanionSkillId',
    'initialServiceItemId',
    'initialDynamicId',
    'selfView',
  ),
  '/invite-order/detail': withKeys('inviteOrderId', 'fromPublish'),
  '/dynamics/detail': withKeys('dynamicId'),
  '/live-room'(query) {
    const texts = textsOf(query)
    const read = (...keys: readonly string[]) => firstText(...keys.map((key) => texts[key]))
    const roomId = read('roomId', 'id')
    if (roomId === '') return undefined
    const type = parseLiveRoomType(read('roomType', 'type'))
    const room = {
      roomId,
      roomType: type === 'unknown' ? 'audio11Seat' : type,
      roomName: read('roomName', 'title', 'name'),
      coverUrl: read('coverSource', 'cover', 'coverUrl', 'coverAsset', 'imageUrl', 'image'),
      heatText: read('heatText', 'heat'),
      tagText: read('tagText', 'tag'),
      memberAvatarSources: query.getAll('memberAvatarUrls').flatMap((urls) => urls.split(',')),
    } as const
    return { routeArguments: liveRoomArgsOf(room) }
  },
  '/chat/detail'(query) {
    const { targetUserId } = textsOf(query)
    return targetUserId ? { routeArguments: new ImChatRouteArgs({ targetUserId }) } : undefined
  },
}

/** Each key's last value, trimmed. */
const textsOf = (query: URLSearchParams): Readonly<Record<string, string>> =>
  Object.fromEntries(
    [...query].map(([key, value]) => [key.trim(), value.trim()] as const).filter(([key]) => key !== ''),
  )

interface LinkParts {
  readonly scheme: string
  /** The host and the path's segments. */
  readonly path: string
  readonly query: URLSearchParams
}

function partsOf(link: string): LinkParts {
  const [, scheme = '', host = '', path = '', query = ''] =
    /^(?:([a-z][a-z\d+.-]*):)?(?:\/\/([^/?#]*))?([^?#]*)(?:\?([^#]*))?/i.exec(link.trim()) ?? []
  const segments = [host.toLowerCase(), ...path.split('/').map(decoded)]
  return {
    scheme: scheme.toLowerCase(),
    path: segments
      .map((segment) => segment.trim())
      .filter((segment) => segment !== '')
      .join('/'),
    query: new URLSearchParams(query),
  }
}

/** A web page's path may hold a bare "%", or be written in another encoding: it stays as it is. */
function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}

/**
 * What a link of the back end opens: a web page, also by its path alone, or one of the app's own pages:
 * "veltrano://orders/detail?serviceOrderId=9".
 */
export function resolveAppActionLinkTarget(link: string): AppActionLinkTarget {
  const text = link.trim()
  if (text === '') return { kind: 'unsupported' }
  const parts = partsOf(text)
  if (parts.scheme === 'http' || parts.scheme === 'https') return webTarget(text)
  if (parts.scheme === '') return webTarget(absoluteUrl(text))
  return isOwn(parts) ? pageTarget(parts.path, parts.query) : { kind: 'unsupported' }
}

const isOwn = ({ scheme }: LinkParts) => scheme === 'veltrano' || scheme === 'app'

function pageTarget(path: string, query: URLSearchParams): AppActionLinkTarget {
  const routeName = `/${path}`
  const read = Object.hasOwn(targets, routeName) ? targets[routeName as RouteName] : undefined
  const found = read?.(query)
  return found ? { kind: 'appRoute', routeName, ...found } : { kind: 'unsupported' }
}

/**
 * What the button of a notice opens. A path without a scheme is a page of the app here, and the page is told what the
 * notice is about, unless its path says otherwise.
 */
export function resolveNoticeTarget(path: string, about: JsonMap): AppActionLinkTarget {
  const text = path.trim()
  if (text === '') return { kind: 'unsupported' }
  const parts = partsOf(text)
  if (parts.scheme === '') {
    // A notice may also open a page that isn't in `targets`.
    if (!Object.hasOwn(targets, `/${parts.path}`))
      return { kind: 'appRoute', routeName: text, routeArguments: undefined }
  } else if (!isOwn(parts)) return resolveAppActionLinkTarget(text)
  const query = new URLSearchParams(
    Object.entries(about).map(([key, value]) => [
      key.trim(),
      Array.isArray(value) ? readTextList(value).join() : readText(value),
    ]),
  )
  for (const key of parts.query.keys()) query.delete(key.trim())
  for (const [key, value] of parts.query) query.append(key.trim(), value)
  return pageTarget(parts.path, query)
}

const webTarget = (webUrl: string): AppActionLinkTarget =>
  /^https?:$/.test(parseUrl(webUrl)?.protocol ?? '') ? { kind: 'web', webUrl } : { kind: 'unsupported' }

function absoluteUrl(path: string): string {
  try {
    return AppApiConfig.resolveUrl(path)
  } catch {
    return ''
  }
}

export const isSupportedAppActionLink = (link: string): boolean =>
  resolveAppActionLinkTarget(link).kind !== 'unsupported'

/** A link as log lines may show it: what its query carries stays out. */
export function describeActionLinkForLog(link: string): string {
  if (link.trim() === '') return 'raw=empty'
  const { scheme, path, query } = partsOf(link)
  const keys = Object.keys(textsOf(query)).sort().join(',')
  return `scheme=${scheme || '-'} path=${path || '-'} queryKeys=${keys || '-'}`
}

export function describeActionLinkTargetForLog(target: AppActionLinkTarget): string {
  if (target.kind === 'web') return `kind=web ${describeActionLinkForLog(target.webUrl)}`
  return target.kind === 'appRoute'
    ? `kind=appRoute route=${target.routeName.split('?')[0]}`
    : 'kind=unsupported'
}
