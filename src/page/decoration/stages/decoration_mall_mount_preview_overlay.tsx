/*
 * Opens an overlay that plays a mount's effect in a loop until it is closed. A `vapMp4` effect is
 * first brought into the cache, with the poster and a spinner to look at meanwhile, and the player
 * is mounted after that. An effect that isn't valid never reaches the player: its poster stands
 * alone, or a line of text if there is none.
 */
import { useLayoutEffect, useState } from 'preact/hooks'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { DecorationMallProduct } from '../../../model/decoration/decoration_mall_product'
import { VapResourceCacheService } from '../../../service/media/effects/vap_resource_cache_service'
import { CommonOverlayCloseButton } from '../../common/buttons/common_overlay_close_button'
import { EffectResourcePlayer } from '../../common/effects/effect_resource_player'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './decoration_mall_mount_preview_overlay.module.css'

/** Plays a mount over the whole screen. Done when that is closed. */
export const showDecorationMallMountPreviewOverlay = (mount: DecorationMallProduct) =>
  XDialog.showCustom<void>({
    builder: (route) => (
      <div class={css.overlay} data-key="decoration_mount_preview_overlay">
        <header class={css.header}>
          <CommonOverlayCloseButton dataKey="decoration_mount_preview_close" onTap={() => route.back()} />
          <h2 class={css.name}>{mount.name}</h2>
        </header>
        <div class={css.stage}>
          <MountPreviewStage mount={mount} />
        </div>
      </div>
    ),
  })

function MountPreviewStage({ mount }: { readonly mount: DecorationMallProduct }) {
  const { previewEffectResource: effect, previewPosterUrl: posterUrl } = mount
  // Only `vapMp4` waits for the cache. Other formats are ready in the first render and never show
  // the spinner.
  const [isReady, setReady] = useState(effect.format !== 'vapMp4')
  useLayoutEffect(() => {
    if (isReady) return
    // Lowered when the stage goes away, so a fetch that ends after the overlay was closed doesn't
    // set state any more.
    let isShown = true
    // The player starts even when the video couldn't be fetched: it tries by itself.
    void fetchOnce(mount).then(() => isShown && setReady(true))
    return () => {
      isShown = false
    }
  }, [])
  // False without a URL: `||` below then picks the text, and beside the spinner nothing is drawn.
  const poster = posterUrl !== '' && (
    <div class={css.poster} data-key="decoration_mount_preview_static">
      <HomeNetworkImage url={posterUrl} fit="contain" placeholderStyle="neutral" />
    </div>
  )
  // Has to come before the check of `isReady`, since an invalid effect of another format counts as
  // ready from the start.
  if (!effect.isValid)
    return (
      poster || (
        <p class={css.nothing} data-key="decoration_mount_preview_empty">
          暂无预览
        </p>
      )
    )
  if (isReady)
    return (
      <EffectResourcePlayer
        resource={effect}
        options={{ prepareTimeoutMs: 6000 }}
        loop
        dataKey="decoration_mount_preview_player"
      />
    )
  return (
    <div class={css.cold} data-key="decoration_mount_preview_cold_cache">
      {poster}
      <span class={css.spinner} data-key="decoration_mount_preview_loading">
        <Spinner size={30} stroke={2.4} />
      </span>
    </div>
  )
}

/**
 * Asks the cache first, so a video that is already there goes to the player without another
 * prefetch.
 */
async function fetchOnce({ previewEffectResource }: DecorationMallProduct): Promise<void> {
  const cache = VapResourceCacheService.instance
  if (!(await cache.isCached(previewEffectResource))) await cache.prefetch(previewEffectResource)
}
