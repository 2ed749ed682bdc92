import { asMap, isMap, type JsonMap, readRawText } from '../util/record_reader'
import { WebViewAuthCookieConfig } from './web_view_auth_cookie_config'

/** What a web page can be opened with. */
export interface WebViewPageArguments {
  readonly url: string
  readonly title?: string
  /** Shown when the title is blank. */
  readonly fallbackTitle?: string
  readonly preferPageTitle?: boolean
  readonly preferExternalXiaohongshuLaunch?: boolean
  readonly authCookie?: JsonMap | WebViewAuthCookieConfig
  readonly xiaohongshuContentHint?: unknown
}

/** What a web page was opened with. Whatever is missing or unusable gets its default. */
export class WebViewPageRouteArgs {
  readonly url: string
  readonly title: string
  readonly fallbackTitle: string
  /** The loaded document's own title counts when it has one. */
  readonly preferPageTitle: boolean
  readonly preferExternalXiaohongshuLaunch: boolean
  readonly authCookie: WebViewAuthCookieConfig | undefined
  readonly xiaohongshuContentHint: unknown

  private constructor(args: unknown) {
    const map = asMap(args)
    this.url = readRawText(map.url)
    this.title = readRawText(map.title)
    this.fallbackTitle = readRawText(map.fallbackTitle)
    this.preferPageTitle = map.preferPageTitle === true
    this.preferExternalXiaohongshuLaunch = map.preferExternalXiaohongshuLaunch === true
    this.authCookie =
      map.authCookie === undefined || map.authCookie === null
        ? undefined
        : WebViewAuthCookieConfig.fromRouteArgument(map.authCookie)
    this.xiaohongshuContentHint = map.xiaohongshuContentHint
  }

  static fromRouteArguments(args: unknown): WebViewPageRouteArgs {
    return new WebViewPageRouteArgs(isMap(args) ? args : {})
  }

  get initialTitle(): string {
    return this.title.trim() || this.fallbackTitle.trim()
  }

  get shouldFetchPageTitle(): boolean {
    return this.preferPageTitle || this.initialTitle === ''
  }
}
