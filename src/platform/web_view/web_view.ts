/** A page's request for the camera, the microphone or both. It waits until it is answered. */
export interface WebMediaRequest {
  /** Names of what it wants: "camera", "microphone". */
  readonly types: readonly string[]
  /** Where the page that asks comes from. */
  readonly origin: string
  grant(): Promise<void>
  deny(): Promise<void>
}

/** A click on one of the page's file inputs. */
export interface WebFileRequest {
  readonly mode: 'open' | 'openMultiple' | 'save'
  readonly acceptTypes: readonly string[]
  readonly isCaptureEnabled: boolean
}

/** What a web view tells the one who made it. */
export interface WebViewDelegate {
  /** Asked before the page goes elsewhere. */
  onNavigationRequest(url: string): 'navigate' | 'prevent'
  onPageFinished(url: string, title: string): void
  /** From 0 to 100. */
  onProgress(percent: number): void
  onResourceError(error: { readonly code: number; readonly description: string }): void
  /** A text that the page sent over its script channel. */
  onMessage(text: string): void
  onMediaRequest(request: WebMediaRequest): void
  onFileRequest(request: WebFileRequest): Promise<readonly File[]>
}

/** One web page inside the app. */
export interface WebView {
  load(url: string): void
  /** The address that led to what it shows. */
  readonly url: string
  readonly canGoBack: boolean
  goBack(): void
  /** Puts the page into the element. Moving it elsewhere would load it anew. */
  show(parent: HTMLElement): void
  close(): void
}

export type CreateWebView = (delegate: WebViewDelegate) => WebView
