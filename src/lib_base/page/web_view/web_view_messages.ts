import type { WebFileRequest } from '../../../platform/web_view/web_view'
import { parseJson } from '../../util/json'
import { asMap, readText } from '../../util/record_reader'
import { isWebPage } from '../../util/url'
import { XiaohongshuLauncher } from './xiaohongshu_launcher'

export type WebViewJavaScriptAction = 'unsupported' | 'close'

/** What a page asks for over its script channel: "close", or an object whose action is that. */
export function resolveWebViewJavaScriptAction(message: string): WebViewJavaScriptAction {
  const text = message.trim()
  if (text.toLowerCase() === 'close') return 'close'
  try {
    return readText(asMap(parseJson(text)).action).toLowerCase() === 'close' ? 'close' : 'unsupported'
  } catch {
    return 'unsupported'
  }
}

/** Addresses of some outside apps are handed over; of all others only web pages load. */
export function resolveWebViewNavigationDecision(
  url: string,
  openOutside: (url: string) => void,
): 'navigate' | 'prevent' {
  if (XiaohongshuLauncher.isAppSchemeUrl(url) || /^alipay(s|:\/\/)/.test(url)) {
    openOutside(url)
    return 'prevent'
  }
  return isWebPage(url) ? 'navigate' : 'prevent'
}

export type AndroidWebViewFileSelectionStrategy =
  'unsupported' | 'pickSingleImage' | 'pickMultiImage' | 'captureImage'

const imageTypes = /^(\*\/\*|image\/.*|\.(png|jpe?g|gif|bmp|webp|hei[cf]))$/

/** How the user chooses the files that a web page asks for. Web pages get photos only. */
export function resolveAndroidWebViewFileSelectionStrategy({
  mode,
  acceptTypes,
  isCaptureEnabled,
}: WebFileRequest): AndroidWebViewFileSelectionStrategy {
  const types = acceptTypes.map((type) => type.trim().toLowerCase()).filter((type) => type !== '')
  const takesImages = types.length === 0 || types.some((type) => imageTypes.test(type))
  if (mode === 'save' || !takesImages) return 'unsupported'
  if (isCaptureEnabled) return 'captureImage'
  return mode === 'openMultiple' ? 'pickMultiImage' : 'pickSingleImage'
}
