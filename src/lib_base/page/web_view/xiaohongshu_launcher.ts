/*
 * Tries up to two launches in turn: the app address outside any browser, then the fallback web
 * page. Both go through one private step that turns a thrown error into `false`, so a failed first
 * try leads on to the second and the caller gets a plain boolean.
 */
import { type LinkMode, type OpenLink, openLink } from '../../../platform/links/link_opener'
import { logger } from '../../log/x_log'
import { loggableAddress } from '../../util/address'
import { isWebPage, parseUrl } from '../../util/url'

/** What the address leads to. It changes nothing in how it is opened. */
export type XiaohongshuContentHint = 'auto' | 'video' | 'note'

export function readContentHint(value: unknown): XiaohongshuContentHint {
  const text = String(value ?? '')
    .trim()
    .toLowerCase()
  // ' Video ' gives 'video', while null, 3 or 'live' give 'auto'.
  return text === 'video' || text === 'note' ? text : 'auto'
}

/** Opens Xiaohongshu's own addresses in its app, or else their web page in the browser. */
export class XiaohongshuLauncher {
  static readonly instance = new XiaohongshuLauncher()
  readonly #launch: OpenLink

  constructor(launch: OpenLink = openLink) {
    this.#launch = launch
  }

  static isAppSchemeUrl(url: string): boolean {
    // An address that can't be parsed yields '', which isn't in the list.
    return ['xhsdiscover:', 'xhs:'].includes(parseUrl(url.trim())?.protocol ?? '')
  }

  async openAppOrBrowser(
    appUrl: string,
    browserFallbackUrl: string,
    _hint: XiaohongshuContentHint,
  ): Promise<boolean> {
    // An address with another scheme skips the app and goes straight to the fallback.
    if (
      XiaohongshuLauncher.isAppSchemeUrl(appUrl) &&
      (await this.#tryLaunch(appUrl, 'externalNonBrowserApplication'))
    ) {
      return true
    }
    return isWebPage(browserFallbackUrl) && this.#tryLaunch(browserFallbackUrl, 'externalApplication')
  }

  async #tryLaunch(url: string, mode: LinkMode): Promise<boolean> {
    try {
      return await this.#launch(url.trim(), mode)
    } catch (error) {
      logger.error(`xiaohongshu launch failed: uri=${loggableAddress(url)}, mode=${mode}`, { error })
      return false
    }
  }
}
