/*
 * Shows a mount's poster with its name and status below, taken from the selected product or else
 * from the preview.
 */
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { ProductIcon } from '../mall/product_icon'
import type { StageProps } from './decoration_mall_preview_section'
import css from './stages.module.css'

/** A still picture of the mount, which plays in a preview of its own. */
export function MountStage({ preview, product }: StageProps) {
  const { stagePreviewAssetUrl, statusText } = preview.scenePayload
  // `||` lets an empty poster fall back on the scene's picture too. The icon shows only when both
  // are empty.
  const posterUrl = product?.previewPosterUrl || stagePreviewAssetUrl
  // `??` falls back only when there is no value: a product with an empty name keeps it, and its
  // line is left out. Blanks alone are trimmed to the same result.
  const [name, status] = [(product?.name ?? preview.title).trim(), (product?.tagText ?? statusText).trim()]
  return (
    <div class={css.mount} data-key="decoration_stage_mount">
      <div class={css.poster} data-key="decoration_stage_mount_static_asset">
        {posterUrl === '' ? (
          <ProductIcon type="mount" />
        ) : (
          <HomeNetworkImage
            url={posterUrl}
            width={136}
            height={74}
            fit="contain"
            placeholderStyle="neutral"
          />
        )}
      </div>
      {name !== '' && <p class={css.mountName}>{name}</p>}
      {status !== '' && <p class={css.mountStatus}>{status}</p>}
    </div>
  )
}
