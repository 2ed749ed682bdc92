import { useEffect } from 'preact/hooks'
import type { DecorationMallTab } from '../../../logic/decoration/decoration_mall_tab'
import type { DecorationMallProduct } from '../../../model/decoration/decoration_mall_product'
import { VapResourceCacheService } from '../../../service/media/effects/vap_resource_cache_service'

/** Brings a mount's video onto the phone. Other decorations have none. */
export function prefetchMount({ type, previewEffectResource }: DecorationMallProduct): void {
  if (type === 'mount') void VapResourceCacheService.instance.prefetch(previewEffectResource)
}

/** Loads the videos likely to be wanted first: the selected mount's, and those of the first two. */
export function useMountPrefetch({ products, selectedProduct }: DecorationMallTab): void {
  const wanted = [...new Set([selectedProduct ?? products[0], products[0], products[1]])].filter(
    (mount) => mount !== undefined,
  )
  const key = wanted
    .map((mount) => VapResourceCacheService.cacheIdentityFor(mount.previewEffectResource))
    .join('|')
  useEffect(() => wanted.forEach(prefetchMount), [key])
}
