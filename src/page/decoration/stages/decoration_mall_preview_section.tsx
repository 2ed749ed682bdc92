/*
 * Chooses a stage by the preview's scene type and fades from one to the next as the scene or the
 * selected product changes. The preview decides which stage is drawn; the product goes to it only
 * when its type is the same. A selected mount also gets a button that hands it to the caller, and
 * the preview's texts are repeated in a paragraph for screen readers.
 */
import type { FunctionComponent } from 'preact'
import { CrossFade } from '../../../lib_base/widgets/basic/cross_fade'
import type { DecorationMallPreviewModel } from '../../../model/decoration/decoration_mall_preview'
import type { DecorationMallProduct } from '../../../model/decoration/decoration_mall_product'
import type { DecorationMallTabType } from '../../../model/decoration/decoration_mall_tabs'
import { AvatarFrameStage } from './avatar_frame_stage'
import { DecorationMallChatBubbleStage } from './decoration_mall_chat_bubble_stage'
import css from './decoration_mall_preview_section.module.css'
import { EntryBannerStage } from './entry_banner_stage'
import { MountStage } from './mount_stage'

export interface StageProps {
  /**
   * What a stage falls back on when there is no product. The entry banner stage draws from this
   * alone.
   */
  readonly preview: DecorationMallPreviewModel
  /** The selected one, of the stage's own type. */
  readonly product?: DecorationMallProduct
}

/**
 * A new type doesn't compile until it has a stage here, and that stage must make do with
 * `StageProps`.
 */
const stages: Readonly<Record<DecorationMallTabType, FunctionComponent<StageProps>>> = {
  avatarFrame: AvatarFrameStage,
  chatBubble: DecorationMallChatBubbleStage,
  entryBanner: EntryBannerStage,
  mount: MountStage,
}

interface PreviewSectionProps extends StageProps {
  /** Shows a mount as it will play. */
  readonly onMountPreview: (mount: DecorationMallProduct) => void
}

/** The user with the selected decoration on, as others will see them. */
export function DecorationMallPreviewSection({ preview, product, onMountPreview }: PreviewSectionProps) {
  // The fade below goes by a text of scene type and item id, such as 'mount 12'. The type in front
  // keeps equal ids of two types apart; without a product the preview's title stands in for the
  // id.
  const Stage = stages[preview.sceneType]
  // Goes by the product and not by the scene, because the button needs a real mount to hand over:
  // a mount scene with nothing selected has no button.
  const mount = product?.type === 'mount' ? product : undefined
  return (
    <section class={css.section} data-key="decoration_preview_section">
      <CrossFade of={`${preview.sceneType} ${product?.itemId ?? preview.title}`}>
        <Stage preview={preview} product={product?.type === preview.sceneType ? product : undefined} />
      </CrossFade>
      {mount && (
        <button
          type="button"
          class={css.play}
          data-key="decoration_mount_preview_tap_area"
          aria-label="预览坐骑"
          onClick={() => onMountPreview(mount)}
        >
          <span class={css.entry} data-key="decoration_mount_preview_entry">
            <svg width="16" height="16" viewBox="0 0 16 16" fill="currentColor" aria-hidden="true">
              <path d="M5 3.2v9.6c0 .6.6 1 1.1.7l7.4-4.8a.8.8 0 0 0 0-1.4L6.1 2.5C5.6 2.2 5 2.6 5 3.2Z" />
            </svg>
            预览
          </span>
        </button>
      )}
      {/* Only for who can't see the stage. */}
      <p class={css.spoken}>
        <span data-key="decoration_preview_highlight">{preview.highlightLabel}</span>
        <span data-key="decoration_preview_title">{preview.title}</span>
        <span data-key="decoration_preview_subtitle">{preview.subtitle}</span>
        <span data-key="decoration_preview_badge">{product?.tagText ?? '精选'}</span>
      </p>
    </section>
  )
}
