import { AppApiConfig } from '../config/app_api_config'
import { parseUrl } from '../lib_base/util/url'
import { ImChatRouteArgs } from '../model/im/im_chat_route_args'
import { liveRoomArgsOf } from '../model/live_room/live_room_entry_preview'
import { parseLiveRoomType } from '../model/live_room/live_room_type'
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
    if (!texts.roomId) return undefined
    const read = parseLiveRoomType(texts.roomType)
    const room = {
      roomId: texts.roomId,
      roomType: read === 'unknown' ? 'audio11Seat' : read,
      roomName: texts.roomName ?? '',
      coverUrl: texts.coverSource ?? '',
      heatText: texts.heatText ?? '',
      tagText: texts.tagText ?? '',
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

/** Undefined for what is no link. */
function partsOf(link: string): LinkParts | undefined {
  const [, scheme = '', host = '', path = '', query = ''] =
    /^(?:([a-z][a-z\d+.-]*):)?(?:\/\/([^/?#]*))?([^?#]*)(?:\?([^#]*))?/i.exec(link.trim()) ?? []
  try {
    const segments = [host.toLowerCase(), ...path.split('/').map(decodeURIComponent)]
    return {
      scheme: scheme.toLowerCase(),
      path: segments
        .map((segment) => segment.trim())
        .filter((segment) => segment !== '')
        .join('/'),
      query: new URLSearchParams(query),
    }
  } catch {
    return undefined
  }
}

/**
 * What a link of the back end opens: a web page, also by its path alone, or one of the app's own pages:
 * "veltrano://orders/detail?serviceOrderId=9".
 */
export function resolveAppActionLinkTarget(link: string): AppActionLinkTarget {
  const text = link.trim()
  const parts = text === '' ? undefined : partsOf(text)
  if (parts?.scheme === 'http' || parts?.scheme === 'https') return webTarget(text)
  if (parts?.scheme === '') return webTarget(absoluteUrl(text))
  if (parts?.scheme !== 'veltrano' && parts?.scheme !== 'app') return { kind: 'unsupported' }
  const routeName = `/${parts.path}`
  const read = Object.hasOwn(targets, routeName) ? targets[routeName as RouteName] : undefined
  const found = read?.(parts.query)
  return found ? { kind: 'appRoute', routeName, ...found } : { kind: 'unsupported' }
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
  const text = link.trim()
  if (text === '') return 'raw=empty'
  const parts = partsOf(text)
  if (!parts) return `raw=${text.split('?')[0]} queryKeys=-`
  const keys = Object.keys(textsOf(parts.query)).sort().join(',')
  return `scheme=${parts.scheme || '-'} path=${parts.path || '-'} queryKeys=${keys || '-'}`
}

export function describeActionLinkTargetForLog(target: AppActionLinkTarget): string {
  if (target.kind === 'web') return `kind=web ${describeActionLinkForLog(target.webUrl)}`
  return target.kind === 'appRoute' ? `kind=appRoute route=${target.routeName}` : 'kind=unsupported'
}
