/*
 * Draws the web page's bar, content and progress line from one `WebViewLogic`. `WebViewContents`
 * hands the logic to small components, and each reads the reactive fields that it shows. The bar's
 * back button and the route's own back both go through `logic.goBack`, which steps through the web
 * history first, while the close button leaves at once.
 */
import type { ComponentChild } from 'preact'
import { useEffect } from 'preact/hooks'
import type { WebView } from '../../../platform/web_view/web_view'
import { WebViewPageRouteArgs } from '../../model/web_view_page_route_args'
import { definePage } from '../../routers/page_entry'
import type { Route } from '../../routers/route'
import { BackIcon } from '../../widgets/basic/x_app_bar'
import { WebViewLogic } from './web_view_logic'
import css from './web_view_page.module.css'

export const createWebViewLogic = (route: Route): WebViewLogic =>
  new WebViewLogic({
    routeArgs: WebViewPageRouteArgs.fromRouteArguments(route.args),
    // `close` and not `back`: `back` would run into the interception below and step through the
    // web history instead of leaving.
    closeHandler: () => route.close(),
  })

interface WebViewContentsProps {
  readonly logic: WebViewLogic
  readonly route: Route
  readonly titleKey?: string
}

/** A web page under its bar: a page of its own, or a sheet. */
export function WebViewContents({ logic, route, titleKey }: WebViewContentsProps) {
  // `interceptBack` returns its own release, which serves as the effect's cleanup, so the
  // interception ends with the view or when the logic or route changes.
  useEffect(
    () =>
      route.interceptBack(() => {
        logic.goBack()
        // True means that the back is dealt with. The logic alone decides whether that was a step
        // back or the end of the page.
        return true
      }),
    [logic, route],
  )
  return (
    <main class={css.page}>
      <WebViewPageAppBar
        onBack={logic.goBack}
        onClose={logic.closePage}
        title={<WebViewPageTitle logic={logic} dataKey={titleKey} />}
        action={<OpenInBrowser logic={logic} />}
      />
      <WebViewPageBody
        progress={<WebViewPageProgressIndicator logic={logic} />}
        content={<WebViewPageWebContent webView={logic.webViewController} />}
      />
    </main>
  )
}

export const webViewPage = definePage({ create: createWebViewLogic, view: WebViewContents })

const WebViewPageAppBar = ({
  onBack,
  onClose,
  title,
  action,
}: {
  onBack: () => void
  onClose: () => void
  title: ComponentChild
  action: ComponentChild
}) => (
  <header class={css.bar} data-key="web_view_app_bar">
    <div class={css.leading} data-key="web_view_navigation_leading_group">
      <button
        type="button"
        class={css.back}
        data-key="web_view_back_button"
        aria-label="返回"
        onClick={() => onBack()}
      >
        <BackIcon />
      </button>
      <button type="button" class={css.close} data-key="web_view_close_button" onClick={() => onClose()}>
        关闭
      </button>
    </div>
    {title}
    <div class={css.placeholder} data-key="web_view_navigation_placeholder">
      {action}
    </div>
  </header>
)

/**
 * Comes when a load reaches 100 without a word from the page, and goes when `onPageFinished`
 * arrives or progress drops below 100.
 */
const OpenInBrowser = ({ logic }: { logic: WebViewLogic }) =>
  logic.isSilent && (
    <button type="button" class={css.outside} onClick={() => void logic.openInBrowser()}>
      浏览器打开
    </button>
  )

const WebViewPageTitle = ({
  logic,
  dataKey = 'web_view_navigation_title',
}: {
  logic: WebViewLogic
  dataKey?: string
}) => (
  <h1 class={css.title} data-key={dataKey}>
    {logic.title}
  </h1>
)

const WebViewPageBody = ({ progress, content }: { progress: ComponentChild; content: ComponentChild }) => (
  <div class={css.body} data-key="web_view_content_safe_area">
    <div class={css.background} data-key="web_view_loading_background" />
    {content}
    {progress}
  </div>
)

/**
 * Progress 40 gives `scaleX(0.4)`. At 100 the line is removed rather than drawn full.
 */
const WebViewPageProgressIndicator = ({ logic }: { logic: WebViewLogic }) =>
  logic.progress < 100 && (
    <div class={css.progress} style={{ transform: `scaleX(${logic.progress / 100})` }} />
  )

/**
 * The ref function is a new one on each render, so Preact calls the old one with null, which is
 * skipped, and the new one with the element. `show` must therefore bear repeated calls with the
 * same element.
 */
const WebViewPageWebContent = ({ webView }: { webView: WebView }) => (
  <div class={css.content} ref={(element) => void (element && webView.show(element))} />
)
