import type { WebMediaRequest, WebView, WebViewDelegate } from './web_view'

/** What the page's side, sandbox/core/page_bridge.js, tells. */
type PageMessage =
  | { readonly webView: 'message'; readonly text: string }
  | { readonly webView: 'progress'; readonly percent: number }
  | { readonly webView: 'finished'; readonly url: string; readonly title: string }
  | { readonly webView: 'resourceError'; readonly code: number; readonly description: string }
  | { readonly webView: 'navigate'; readonly url: string }
  | { readonly webView: 'media'; readonly id: number; readonly types: readonly string[] }
  | {
      readonly webView: 'files'
      readonly id: number
      readonly acceptTypes: readonly string[]
      readonly multiple: boolean
      readonly capture: boolean
    }

/**
 * A web page in a frame. The page's links go through here, so the frame adds no steps to the browser's history,
 * which belongs to the app's own stack of pages.
 */
export class IframeWebView implements WebView {
  readonly #frame: HTMLIFrameElement
  readonly #delegate: WebViewDelegate
  /** The addresses that led here, the present one last. */
  readonly #visited: string[] = []
  readonly #devices = new Map<string, HTMLIFrameElement>()
  #isLoading = false

  constructor(delegate: WebViewDelegate) {
    this.#delegate = delegate
    this.#frame = document.createElement('iframe')
    // The page may do everything but take the app's own place.
    this.#frame.setAttribute(
      'sandbox',
      'allow-scripts allow-same-origin allow-forms allow-modals allow-popups allow-downloads',
    )
    this.#frame.addEventListener('load', () => {
      if (!this.#isLoading) return
      this.#isLoading = false
      delegate.onProgress(100)
    })
    window.addEventListener('message', this.#onMessage)
  }

  get canGoBack(): boolean {
    return this.#visited.length > 1
  }

  get url(): string {
    return this.#visited.at(-1) ?? ''
  }

  load(url: string): void {
    this.#visited.push(url)
    this.#open(url)
  }

  goBack(): void {
    this.#visited.pop()
    const url = this.#visited.at(-1)
    if (url !== undefined) this.#open(url)
  }

  show(parent: HTMLElement): void {
    if (this.#frame.parentElement !== parent) parent.append(this.#frame)
  }

  close(): void {
    window.removeEventListener('message', this.#onMessage)
    this.#frame.remove()
    for (const frame of this.#devices.values()) frame.remove()
  }

  #open(url: string): void {
    this.#isLoading = true
    this.#delegate.onProgress(10)
    // A new address for a frame that is on the screen must take the old one's place in the history.
    if (this.#frame.contentWindow && this.#frame.src) this.#frame.contentWindow.location.replace(url)
    else this.#frame.src = url
  }

  readonly #onMessage = ({ source, origin, data }: MessageEvent<PageMessage | undefined>): void => {
    if (source !== this.#frame.contentWindow || origin === 'null' || !data) return
    const delegate = this.#delegate
    if (data.webView === 'message') delegate.onMessage(data.text)
    if (data.webView === 'progress' && this.#isLoading) delegate.onProgress(data.percent)
    if (data.webView === 'finished') delegate.onPageFinished(data.url, data.title)
    if (data.webView === 'resourceError') delegate.onResourceError(data)
    if (data.webView === 'navigate' && delegate.onNavigationRequest(data.url) === 'navigate')
      this.load(data.url)
    if (data.webView === 'media') delegate.onMediaRequest(this.#mediaRequest(origin, data))
    if (data.webView === 'files') {
      const { id, acceptTypes, multiple, capture } = data
      void delegate
        .onFileRequest({ mode: multiple ? 'openMultiple' : 'open', acceptTypes, isCaptureEnabled: capture })
        .then((files) => this.#answer(origin, id, files))
    }
  }

  #answer(origin: string, id: number, value: unknown): void {
    this.#frame.contentWindow?.postMessage({ webViewAnswer: id, value }, origin)
  }

  #mediaRequest(origin: string, { id, types }: { id: number; types: readonly string[] }): WebMediaRequest {
    return {
      types,
      origin,
      grant: async () => {
        await this.#openDevices(origin, types)
        this.#answer(origin, id, true)
      },
      deny: async () => this.#answer(origin, id, false),
    }
  }

  /**
   * A frame's rights are fixed when its page loads. So another one of the same origin gets them, and the page uses
   * the devices through that.
   */
  async #openDevices(origin: string, types: readonly string[]): Promise<void> {
    const allow = types.join('; ')
    const known = this.#devices.get(origin)
    if (known?.allow === allow) return
    known?.remove()
    const frame = document.createElement('iframe')
    this.#devices.set(origin, frame)
    frame.hidden = true
    frame.name = 'web_view_devices'
    frame.allow = allow
    frame.src = `${origin}/robots.txt`
    await new Promise((loaded) => {
      frame.addEventListener('load', loaded, { once: true })
      this.#frame.parentElement?.append(frame)
    })
  }
}
