/*
 * Decides under which name an effect is cached and passes prefetches and lookups on to the VAP
 * host. A resource first becomes cache parameters, whose key is its own cacheKey or else its
 * cleaned address. Prefetches with the same key share one call while it runs. Host calls go
 * through #ask, which turns a failure into false.
 */
import { SingleFlight } from '../../../lib_base/util/single_flight'
import { parseUrl } from '../../../lib_base/util/url'
import type { EffectResource } from '../../../model/media/effect_resource'
import { loadVapHost, type VapCacheParams, type VapHost } from '../../../platform/vap/vap_host'

/** Brings videos with transparency onto the device before they play. It never fails. */
export class VapResourceCacheService {
  static readonly instance = new VapResourceCacheService()
  readonly #prefetches = new SingleFlight<boolean, string>()
  readonly #loadHost: () => Promise<Pick<VapHost, 'prefetch' | 'isCached'>>

  constructor(loadHost: () => Promise<Pick<VapHost, 'prefetch' | 'isCached'>> = loadVapHost) {
    this.#loadHost = loadHost
  }

  /** True when the effect is on the device afterwards. */
  async prefetch(resource: EffectResource): Promise<boolean> {
    const params = vapCacheParams(resource)
    if (!isVap(resource) || params.cacheKey === '') return false
    return this.#prefetches.run(() => this.#ask((host) => host.prefetch(params)), params.cacheKey)
  }

  async isCached(resource: EffectResource): Promise<boolean> {
    return isVap(resource) && this.#ask((host) => host.isCached(vapCacheParams(resource)))
  }

  async #ask(question: (host: Pick<VapHost, 'prefetch' | 'isCached'>) => Promise<boolean>): Promise<boolean> {
    try {
      // The host is loaded inside the try as well, so a host that can't be loaded also counts as
      // false.
      return await question(await this.#loadHost())
    } catch {
      return false
    }
  }

  /** The name under which an effect is kept. */
  static cacheIdentityFor(resource: EffectResource): string {
    return resource.cacheKey.trim() || VapResourceCacheService.normalizedUrlIdentity(resource.url)
  }

  /** An address without what changes from one request to the next, such as its signature. */
  static normalizedUrlIdentity(address: string): string {
    const trimmed = address.trim()
    const url = parseUrl(trimmed)
    if (url?.protocol === 'file:') return pathOf(url) ?? trimmed
    // Without a host this is no web address, such as a bundled asset, and its query stays part of
    // the name.
    if (!url?.host) return trimmed
    url.search = ''
    url.hash = ''
    return url.href
  }
}

function pathOf({ pathname }: URL): string | undefined {
  try {
    return decodeURIComponent(pathname)
  } catch {
    return undefined
  }
}

const isVap = ({ format, url }: EffectResource) => format === 'vapMp4' && url.trim() !== ''

export const vapCacheParams = (resource: EffectResource): VapCacheParams => ({
  url: resource.url,
  cacheKey: VapResourceCacheService.cacheIdentityFor(resource),
  expectedBytes: resource.expectedBytes,
  durationMillis: resource.durationMillis,
})
