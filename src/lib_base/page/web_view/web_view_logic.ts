/*
 * Runs one web page inside the app: it creates the web view, starts the first load and answers the
 * view's callbacks as its delegate. The route's address is checked first, a sign-in cookie may be
 * synced, and the load follows if the logic is still alive. Later navigations go through one
 * decision that lets the view carry on or stops it, handing some addresses to the outside. The
 * callbacks feed the title, progress and silence that the page shows, while the fallback address
 * and the first https address gathered on the way serve app launches and media permission
 * requests.
 */
import { pickImages } from '../../../platform/image_picker/image_picker'
import { IframeWebView } from '../../../platform/web_view/iframe_web_view'
import type {
  CreateWebView,
  WebFileRequest,
  WebMediaRequest,
  WebView,
  WebViewDelegate,
} from '../../../platform/web_view/web_view'
import { BaseLogic } from '../../controller/base_logic'
import { reactive } from '../../controller/reactive'
import { launchWebURL } from '../../ext/launch_web_url'
import { logger } from '../../log/x_log'
import type { WebViewPageRouteArgs } from '../../model/web_view_page_route_args'
import { WebViewAuthCookieService } from '../../service/web_view_auth_cookie_service'
import {
  resolveWebViewMediaPermissionKind,
  WebViewPermissionRequestRegistry,
} from '../../service/web_view_permission_request'
import { loggableAddress } from '../../util/address'
import { isPrivateConnection, isWebPage } from '../../util/url'
import { BrowserFallback, isXiaohongshuPage } from './browser_fallback'
import {
  resolveAndroidWebViewFileSelectionStrategy,
  resolveWebViewJavaScriptAction,
  resolveWebViewNavigationDecision,
} from './web_view_messages'
import { readContentHint, XiaohongshuLauncher } from './xiaohongshu_launcher'

export interface WebViewLogicOptions {
  readonly routeArgs: WebViewPageRouteArgs
  /** Closes the page or sheet that shows the web page. */
  readonly closeHandler: () => void
  /**
   * Left out, the web view is an `IframeWebView`. The three fields below have defaults too, chosen
   * only at the moment when a cookie is synced, an app address is opened or files are picked.
   */
  readonly createWebView?: CreateWebView
  readonly cookies?: WebViewAuthCookieService
  readonly launcher?: XiaohongshuLauncher
  readonly pick?: typeof pickImages
}

/** One web page inside the app. */
export class WebViewLogic extends BaseLogic implements WebViewDelegate {
  readonly routeArgs: WebViewPageRouteArgs
  readonly webViewController: WebView
  @reactive accessor title: string
  /** From 0 to 100. */
  @reactive accessor progress = 0
  /** Whether the page that shows has said that it is there. */
  @reactive accessor #hasSpoken = false
  readonly #options: WebViewLogicOptions
  readonly #fallback: BrowserFallback
  /**
   * Empty until an https address is loaded or allowed, and fixed from then on. Media permission
   * handlers get it as `openedUrl`.
   */
  #firstHttpsUrl = ''
  /**
   * Never reset, so a second tap or a close message that comes after it can't call the close
   * handler again.
   */
  #isClosing = false

  constructor(options: WebViewLogicOptions) {
    super({ viewState: 'idle' })
    this.#options = options
    this.routeArgs = options.routeArgs
    this.title = options.routeArgs.initialTitle
    this.#fallback = new BrowserFallback(options.routeArgs.url)
    const create = options.createWebView ?? ((delegate) => new IframeWebView(delegate))
    // Comes last because the view gets this object as its delegate: a callback during creation
    // already finds the options, title and fallback in place.
    this.webViewController = this.own(create(this))
  }

  get url(): string {
    return this.routeArgs.url
  }

  /** Somebody else's page may forbid frames and stay white. No browser tells, but such a page loads without a word. */
  get isSilent(): boolean {
    return this.progress === 100 && !this.#hasSpoken
  }

  protected override onInit(): void {
    void this.#loadFirst()
  }

  /** One page back, or out of the web page when there is none. */
  goBack = (): void => {
    if (this.webViewController.canGoBack) this.webViewController.goBack()
    else this.closePage()
  }

  closePage = (): void => {
    if (this.#isClosing) return
    this.#isClosing = true
    this.#options.closeHandler()
  }

  openInBrowser = (): Promise<void> => launchWebURL(this.webViewController.url)

  onNavigationRequest(url: string): 'navigate' | 'prevent' {
    // Offered before the decision, because `#openOutside` may run inside it and reads the fallback
    // as it stands then.
    this.#fallback.offer(url)
    if (XiaohongshuLauncher.isAppSchemeUrl(url) || isXiaohongshuPage(url)) {
      logger.info(
        `WebView 小红书导航请求: requestUrl=${loggableAddress(url)}, browserFallbackUrl=${loggableAddress(this.#fallback.url)}, preferExternal=${this.routeArgs.preferExternalXiaohongshuLaunch}`,
      )
    }
    // By the time 'prevent' comes back, an address for an outside app has been handed over. An
    // address that is neither that nor a web page is prevented too, and nothing opens.
    const decision = resolveWebViewNavigationDecision(url, this.#openOutside)
    if (decision === 'navigate') this.#remember(url)
    return decision
  }

  onPageFinished(url: string, title: string): void {
    this.#hasSpoken = true
    this.#fallback.offer(url)
    const next = title.trim()
    // A blank title or one that differs only in outer spaces changes nothing: ' Shop ' stays when
    // the page says 'Shop'.
    if (this.routeArgs.shouldFetchPageTitle && next !== '' && next !== this.title.trim()) this.title = next
  }

  onProgress(percent: number): void {
    // Cut, not rounded: 99.6 becomes 99, so a load doesn't count as complete before a full 100.
    this.progress = Math.trunc(percent)
    // Below 100 a load is under way, and the word of the page before no longer counts. At 100 the
    // flag is left alone, so `onPageFinished` may come just before or just after it.
    if (this.progress < 100) this.#hasSpoken = false
  }

  onResourceError({ code, description }: { readonly code: number; readonly description: string }): void {
    logger.error(`onWebResourceError->code=${code},des=${description}`)
  }

  onMessage(message: string): void {
    if (resolveWebViewJavaScriptAction(message) === 'close') {
      logger.info(`WebView JS bridge 请求关闭页面: url=${this.#loggableUrl}`)
      this.closePage()
    } else {
      logger.warning(`WebView JS bridge 收到未识别消息: url=${this.#loggableUrl} message=${message}`)
    }
  }

  async onMediaRequest(request: WebMediaRequest): Promise<void> {
    const asked = `url=${this.#loggableUrl}`
    const types = `requestedTypes=${request.types.join(',')}`
    const refuse = (reason: string) => {
      logger.warning(`WebView 媒体权限请求已拒绝: ${asked} reason=${reason} ${types}`)
      return request.deny()
    }
    const kind = resolveWebViewMediaPermissionKind(request.types)
    if (kind === 'unsupported') return refuse('unsupported')
    const { origin, grant, deny } = request
    try {
      const context = { origin, grant, deny, openedUrl: this.#firstHttpsUrl }
      // A false answer counts as no handler, and the request is refused here rather than left
      // open.
      if (!(await WebViewPermissionRequestRegistry.dispatch(context, kind))) await refuse('no_handler')
    } catch (error) {
      logger.error(`WebView 媒体权限处理失败: ${asked} ${types}`, { error })
      // A handler that throws ends in a refusal as well, so that the page gets an answer.
      await request.deny()
    }
  }

  async onFileRequest(request: WebFileRequest): Promise<readonly File[]> {
    const strategy = resolveAndroidWebViewFileSelectionStrategy(request)
    if (strategy === 'unsupported') {
      const { acceptTypes, mode, isCaptureEnabled } = request
      logger.info(
        `Android WebView 文件选择暂不支持当前请求: acceptTypes=${acceptTypes}, mode=${mode}, capture=${isCaptureEnabled}`,
      )
      // No files is the answer here and after a failed pick, so neither reaches the web view as an
      // error.
      return []
    }
    try {
      const pick = this.#options.pick ?? pickImages
      // Capture wins over multiple: 'openMultiple' with capture on gives `multiple: false,
      // capture: true`. For a single image both are false.
      return await pick({ multiple: strategy === 'pickMultiImage', capture: strategy === 'captureImage' })
    } catch (error) {
      logger.error('Android WebView 文件选择失败', { error })
      return []
    }
  }

  get #loggableUrl(): string {
    return loggableAddress(this.url)
  }

  async #loadFirst(): Promise<void> {
    const { url, authCookie } = this.routeArgs
    if (!isWebPage(url)) {
      logger.warning(`WebView 只打开网页: url=${this.#loggableUrl}`)
      return
    }
    // Over plain http anybody on the way could read who is signed in.
    if (authCookie && isPrivateConnection(url)) {
      // Awaited so that the cookie is synced before the first request goes out.
      await (this.#options.cookies ?? new WebViewAuthCookieService()).sync(authCookie)
      logger.info(
        `WebView 登录态 cookie 已同步: url=${this.#loggableUrl}, domains=${authCookie.normalized.domains.join(',')}`,
      )
    }
    // The page may have been closed during the sync, and its view must not start loading after
    // that.
    if (!this.isAlive) return
    this.#remember(url)
    this.webViewController.load(url)
    logger.debug(`WebView load url--->${this.#loggableUrl}`)
  }

  #remember(url: string): void {
    if (this.#firstHttpsUrl === '' && /^\s*https:/i.test(url)) this.#firstHttpsUrl = url
  }

  /**
   * An arrow field, so that `this` survives being passed as a bare function.
   */
  readonly #openOutside = (url: string): void => {
    if (!XiaohongshuLauncher.isAppSchemeUrl(url)) {
      void launchWebURL(url)
      return
    }
    logger.info(
      `WebView 命中小红书 scheme: externalUrl=${loggableAddress(url)}, browserFallbackUrl=${loggableAddress(this.#fallback.url)}, initialBrowserFallbackUrl=${this.#loggableUrl}`,
    )
    const launcher = this.#options.launcher ?? XiaohongshuLauncher.instance
    const hint = readContentHint(this.routeArgs.xiaohongshuContentHint)
    // Not awaited, since the view needs its decision at once. A launch that fails comes back as
    // `false`, not as an error.
    void launcher.openAppOrBrowser(url, this.#fallback.url, hint)
  }
}
