import { browserCookies, type WebViewCookieManager } from '../../platform/web_view/cookie_store'
import { normalizeDomains, type WebViewAuthCookieConfig } from '../model/web_view_auth_cookie_config'

/** Writes the signed-in user's cookie before a web page loads, and empties it at logout. */
export class WebViewAuthCookieService {
  readonly #cookies: WebViewCookieManager

  constructor(cookies: WebViewCookieManager = browserCookies) {
    this.#cookies = cookies
  }

  async sync(config: WebViewAuthCookieConfig): Promise<void> {
    const { name, value, domains, path } = config.normalized
    await this.clear(domains, name, { path })
    if (name !== '' && value !== '') await this.#write(name, value, domains, path)
  }

  async clear(
    domains: readonly string[],
    name: string,
    options: { readonly path?: string } = {},
  ): Promise<void> {
    if (name.trim() !== '') {
      await this.#write(name.trim(), '', normalizeDomains(domains), options.path?.trim() || '/')
    }
  }

  async #write(name: string, value: string, domains: readonly string[], path: string): Promise<void> {
    for (const domain of domains) await this.#cookies.setCookie({ name, value, domain, path })
  }
}
