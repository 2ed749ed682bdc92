/*
 * Shows the user's avatar in the selected product's frame, or in the preview's own frame when no
 * product is given.
 */
import { DecoratedAvatar } from '../../common/avatar/decorated_avatar'
import type { StageProps } from './decoration_mall_preview_section'
import css from './stages.module.css'

/** In points. The avatar is as large with a frame as without. */
const [side, frame, avatar] = [126, 109, 83]

export function AvatarFrameStage({ preview, product }: StageProps) {
  // A product without a frame picture gives '', and the preview's frame doesn't step in for it.
  const frameUrl = (product ? product.avatarFramePreview : preview.avatarFrame)?.displayImageUrl ?? ''
  // Each scale is relative to what surrounds it: 126 × 109/126 × 83/109 is 83, the same as 126 ×
  // 83/126 without a frame.
  const scales =
    frameUrl === ''
      ? { avatarContentScale: avatar / side }
      : { frameScale: frame / side, avatarContentScale: avatar / frame }
  return (
    <div class={css.avatarFrame} data-key="decoration_stage_avatar_frame">
      <DecoratedAvatar
        dataKey="decoration_preview_avatar"
        size={side}
        avatarUrl={preview.avatarUrl}
        name={preview.title}
        frameUrl={frameUrl}
        placement="fixedOverlay"
        initialBackgroundColor="#1d3327"
        initialTextColor="#ffffff"
        {...scales}
      />
    </div>
  )
}
