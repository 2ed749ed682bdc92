/*
 * Decides whether a web page gets the camera or the microphone. The kind, the page's origin and
 * the presence of a permission service are checked in that order, and only then is the service
 * asked, so a page that fails a check causes no request.
 */
import { AppApiConfig } from '../config/app_api_config'
import { registry } from '../lib_base/controller/registry'
import { logger } from '../lib_base/log/x_log'
import type {
  WebViewMediaPermissionKind,
  WebViewPermissionRequestContext,
} from '../lib_base/service/web_view_permission_request'
import { hostOf, isPrivateConnection } from '../lib_base/util/url'
import { AppPermissionService } from '../service/permission/app_permission_service'

const scenarios = {
  camera: 'webViewCameraCapture',
  microphone: 'webViewMicrophoneCapture',
  cameraAndMicrophone: 'webViewCameraMicrophoneCapture',
} as const

/** The app's answer to web pages that want the camera or the microphone. */
export async function handleWebViewPermissionRequest(
  request: WebViewPermissionRequestContext,
  kind: WebViewMediaPermissionKind,
): Promise<void> {
  const refuse = (reason: string) => {
    logger.warning(`WebView 媒体权限处理已拒绝: ${reason}`)
    return request.deny()
  }
  if (kind === 'unsupported') return refuse('reason=unsupported')
  if (!mayAsk(request)) return refuse('reason=untrusted_origin')
  const permissions = registry.tryFind(AppPermissionService)
  if (!permissions) return refuse('reason=permission_service_missing')
  try {
    const result = await permissions.request(scenarios[kind])
    // The `await` keeps a failing `deny` inside the `try`, so it is logged and denied once more.
    if (result !== 'granted') return await refuse(`kind=${kind} result=${result}`)
    // A failing grant also lands in the `catch`, which answers with a denial.
    await request.grant()
    logger.info(`WebView 媒体权限处理成功: kind=${kind}`)
  } catch (error) {
    logger.error(`WebView 媒体权限处理异常: kind=${kind}`, { error })
    await request.deny()
  }
}

/** The back end's own pages, and those of the host that the app opened. Whoever they link to may not. */
function mayAsk({ origin, openedUrl }: WebViewPermissionRequestContext): boolean {
  const host = hostOf(origin)
  // Without the check for '', two addresses that both lack a host would count as the same one.
  const isKnown = host === hostOf(AppApiConfig.apiOrigin) || (host !== '' && host === hostOf(openedUrl))
  return isKnown && isPrivateConnection(origin)
}
