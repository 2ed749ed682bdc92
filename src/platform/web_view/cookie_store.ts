interface WebViewCookie {
  readonly name: string
  readonly value: string
  readonly domain: string
  readonly path: string
}

/** The cookies that web pages inside the app are sent with. */
export interface WebViewCookieManager {
  setCookie(cookie: WebViewCookie): Promise<void>
}

/** What no cookie can hold. All else stands as it is: the back end's pages compare it with the token. */
const unfit = /[^!-~]|[",;\\]/gu

/**
 * A browser lets the app write cookies for its own host only, which all ports of that host share; for other hosts
 * nothing is written. Without a domain attribute the cookie stays off the host's subdomains.
 */
export const browserCookies: WebViewCookieManager = {
  async setCookie({ name, value, domain, path }) {
    if (domain !== location.hostname) return
    // biome-ignore lint/suspicious/noDocumentCookie: the newer interface needs https
    document.cookie = `${name}=${value.replace(unfit, encodeURIComponent)}; path=${path}; SameSite=Lax`
  },
}
