import type { WebMediaRequest } from '../../platform/web_view/web_view'

export type WebViewMediaPermissionKind = 'unsupported' | 'camera' | 'microphone' | 'cameraAndMicrophone'

/** One pending request of a page. */
export interface WebViewPermissionRequestContext extends Pick<WebMediaRequest, 'origin' | 'grant' | 'deny'> {
  /** The first https address that the web view opened; empty when there was none. */
  readonly openedUrl: string
}

export type WebViewPermissionRequestHandler = (
  context: WebViewPermissionRequestContext,
  kind: WebViewMediaPermissionKind,
) => Promise<void>

/** Where the app puts its answer to the requests of web pages for the camera and the microphone. */
export class WebViewPermissionRequestRegistry {
  static handler: WebViewPermissionRequestHandler | undefined

  /** False when nobody answers. */
  static async dispatch(
    context: WebViewPermissionRequestContext,
    kind: WebViewMediaPermissionKind,
  ): Promise<boolean> {
    const { handler } = WebViewPermissionRequestRegistry
    await handler?.(context, kind)
    return handler !== undefined
  }
}

export function resolveWebViewMediaPermissionKind(types: readonly string[]): WebViewMediaPermissionKind {
  const names = new Set(types.map((type) => type.trim()).filter((type) => type !== ''))
  const camera = names.delete('camera')
  const microphone = names.delete('microphone')
  if (names.size > 0) return 'unsupported'
  if (camera && microphone) return 'cameraAndMicrophone'
  return camera ? 'camera' : microphone ? 'microphone' : 'unsupported'
}
