import { logger } from '../../log/x_log'
import { loggableAddress } from '../../util/address'
import { hostOf, isWebPage, parseUrl } from '../../util/url'

const webDomain = 'xiaohongshu.com'
const shortLinkDomain = 'xhslink.com'

const isOn = (url: string, domain: string) => hostOf(url) === domain || hostOf(url).endsWith(`.${domain}`)
const isShortLink = (url: string) => isOn(url, shortLinkDomain)
export const isXiaohongshuPage = (url: string) => isOn(url, webDomain) || isShortLink(url)

/** A note or a video, rather than a list or the front page. */
function isContent(url: string): boolean {
  const path = parseUrl(url.trim())?.pathname ?? ''
  return isXiaohongshuPage(url) && /^\/(explore|discovery\/item)\/(?!(%20)*(\/|$))/.test(path)
}

/** The best web address seen so far for what the page shows of Xiaohongshu, should its app be missing. */
export class BrowserFallback {
  #url: string

  constructor(url: string) {
    this.#url = url
  }

  get url(): string {
    return this.#url
  }

  offer(candidate: string): void {
    if (!isWebPage(candidate) || !this.#isBetter(candidate)) return
    const url = new URL(candidate.trim()).href
    logger.info(
      `更新 WebView 小红书浏览器兜底链接: old=${loggableAddress(this.#url)}, new=${loggableAddress(url)}`,
    )
    this.#url = url
  }

  #isBetter(candidate: string): boolean {
    const current = this.#url
    if (!isWebPage(current)) return true
    if (isContent(current) !== isContent(candidate)) return isContent(candidate)
    if (isContent(current)) return isShortLink(current) && !isShortLink(candidate)
    return !isXiaohongshuPage(current) && isXiaohongshuPage(candidate)
  }
}
