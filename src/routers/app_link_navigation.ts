import { AppApiConfig, webAuthCookieName } from '../config/app_api_config'
import { registry } from '../lib_base/controller/registry'
import { logger } from '../lib_base/log/x_log'
import { WebViewAuthCookieConfig } from '../lib_base/model/web_view_auth_cookie_config'
import type { WebViewPageArguments } from '../lib_base/model/web_view_page_route_args'
import { appNavigator } from '../lib_base/routers/navigator'
import { openPage } from '../lib_base/routers/open_page'
import type { JsonMap } from '../lib_base/util/record_reader'
import { isPrivateConnection } from '../lib_base/util/url'
import { LiveRoomEntrance, type LiveRoomEntranceName } from '../manager/live_room/live_room_entrance'
import { UserManager } from '../manager/user/user_manager'
import type { ImSysNotifyButton } from '../model/im/im_sys_notify_message_content'
import { LiveRoomRouteArgs } from '../model/live_room/live_room_route_args'
import {
  type AppActionLinkTarget,
  describeActionLinkForLog,
  describeActionLinkTargetForLog,
  resolveAppActionLinkTarget,
  resolveNoticeTarget,
} from './app_action_link'

export interface ActionLinkOptions {
  /** A web page's title. */
  readonly title?: string
  /** Whether a web page may know who is signed in. */
  readonly injectAppTokenCookie?: boolean
}

interface TargetOptions extends ActionLinkOptions {
  readonly roomEntrance?: LiveRoomEntranceName
}

/** Opens what a link of the back end leads to; done when that is closed. False for a link that the app can't open. */
export const openAppActionLink = (link: string, options?: ActionLinkOptions): Promise<boolean> =>
  openTarget(resolveAppActionLinkTarget(link), link, options)

/** Opens where a notice's button leads, if that is anywhere. `about` is what the notice is about. */
export async function openNoticeButton({ path }: ImSysNotifyButton, about: JsonMap): Promise<void> {
  await openTarget(resolveNoticeTarget(path, about), path, { roomEntrance: 'invitation' })
}

async function openTarget(
  target: AppActionLinkTarget,
  link: string,
  { title = '活动详情', injectAppTokenCookie = false, roomEntrance }: TargetOptions = {},
): Promise<boolean> {
  if (target.kind === 'unsupported') {
    logger.warning(`应用内链接打开失败: ${describeActionLinkForLog(link)}`)
    return false
  }
  const described = describeActionLinkTargetForLog(target)
  const source = `source=${describeActionLinkForLog(link)}`
  logger.info(`应用内链接打开开始: ${described} ${source}`)
  try {
    if (target.kind === 'web') {
      const args = buildWebViewPageArgumentsForCurrentActionLink(target.webUrl, injectAppTokenCookie, title)
      await openPage('/webViewPage', args)
    } else if (target.routeArguments instanceof LiveRoomRouteArgs) {
      await LiveRoomEntrance.instance.open(target.routeArguments, roomEntrance)
    } else {
      // Pages read what a link says themselves, texts and typed values alike.
      await appNavigator.push(target.routeName, target.routeArguments)
    }
  } catch (error) {
    logger.error(`应用内链接打开异常: ${described} ${source}`, { error })
    throw error
  }
  logger.info(`应用内链接打开完成: ${described}`)
  return true
}

export const buildWebViewPageArgumentsForCurrentActionLink = (
  webUrl: string,
  injectAppTokenCookie: boolean,
  title: string,
): WebViewPageArguments =>
  buildWebViewPageArgumentsForActionLink(
    webUrl,
    registry.tryFind(UserManager)?.token ?? '',
    injectAppTokenCookie,
    title,
  )

export function buildWebViewPageArgumentsForActionLink(
  webUrl: string,
  token: string,
  injectAppTokenCookie: boolean,
  title: string,
): WebViewPageArguments {
  const cookie = resolveWebAuthCookieConfigForActionLink(webUrl, token, injectAppTokenCookie)
  return {
    url: webUrl,
    title,
    fallbackTitle: title,
    preferPageTitle: false,
    ...(cookie && { authCookie: cookie.toRouteArgument() }),
  }
}

/** None for a page that comes over plain http: anybody on the way could read it. */
export function resolveWebAuthCookieConfigForActionLink(
  webUrl: string,
  token: string,
  injectAppTokenCookie: boolean,
): WebViewAuthCookieConfig | undefined {
  const domains = AppApiConfig.resolveWebAuthCookieDomainsForUrl(webUrl)
  if (!injectAppTokenCookie || domains.length === 0 || !isPrivateConnection(webUrl)) return undefined
  return new WebViewAuthCookieConfig({ name: webAuthCookieName, value: token.trim(), domains, path: '/' })
}
