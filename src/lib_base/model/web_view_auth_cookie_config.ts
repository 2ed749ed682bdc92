import { record } from '../util/record'
import { asList, isMap, type JsonMap, readRawText, readText } from '../util/record_reader'

interface WebViewAuthCookieFields {
  readonly name: string
  /** The signed-in user's token: never logged. */
  readonly value: string
  readonly domains: readonly string[]
  readonly path: string
}

/** The cookie by which web pages know the signed-in user. */
export class WebViewAuthCookieConfig extends record<WebViewAuthCookieFields>() {
  /** Its form in route arguments. */
  toRouteArgument(): JsonMap {
    const { name, value, domains, path } = this.normalized
    return { name, value, domains, path }
  }

  /** What isn't usable gives a config that can't apply. */
  static fromRouteArgument(value: unknown): WebViewAuthCookieConfig {
    if (value instanceof WebViewAuthCookieConfig) return value.normalized
    const map = isMap(value) ? value : {}
    return new WebViewAuthCookieConfig({
      name: readText(map.name),
      value: readText(map.value),
      domains: asList(map.domains).map(readRawText),
      path: readText(map.path),
    }).normalized
  }

  get normalized(): WebViewAuthCookieConfig {
    return new WebViewAuthCookieConfig({
      name: this.name.trim(),
      value: this.value.trim(),
      domains: normalizeDomains(this.domains),
      path: this.path.trim() || '/',
    })
  }

  get canApply(): boolean {
    return this.normalized.name !== '' && this.normalized.domains.length > 0
  }
}

export const normalizeDomains = (domains: readonly string[]): readonly string[] => [
  ...new Set(domains.map((domain) => domain.trim().toLowerCase()).filter((domain) => domain !== '')),
]
