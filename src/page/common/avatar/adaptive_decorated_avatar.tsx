/*
 * Chooses how DecoratedAvatar draws an avatar from the scene and size it is shown at. The two
 * tiniest scenes get a plain avatar, plus a badge if a frame exists. The others pass the frame on
 * with scales from renderSpec and a paint mode that says whether it may leave its box.
 */
import { px } from '../../../lib_base/ext/px'
import type { AvatarFrameSnapshot } from '../../../model/decoration/avatar_frame_snapshot'
import css from './avatar.module.css'
import { type AvatarLook, DecoratedAvatar } from './decorated_avatar'

/** Where an avatar is shown. */
export type AdaptiveAvatarScene =
  | 'profileHero'
  | 'profileSheetHero'
  | 'listLarge'
  | 'heroCompact'
  | 'chatBubbleFullFrame'
  | 'bubble'
  | 'micro'

export interface AdaptiveDecoratedAvatarProps extends AvatarLook {
  readonly scene: AdaptiveAvatarScene
  readonly avatarFrameUrl?: string
  readonly frameSnapshot?: AvatarFrameSnapshot
}

interface AvatarFrameRenderSpec {
  readonly frameScale: number
  readonly avatarContentScale: number
}

const isSmall = (size: number) => size <= 48

const renderSpec = (scene: AdaptiveAvatarScene, size: number): AvatarFrameRenderSpec => {
  // At size 40 the frame is 40 × 1.18 = 47.2 wide and the avatar in it 47.2 × 0.8 = 37.76. The
  // content scale applies to the enlarged frame, not to the box.
  if (scene === 'chatBubbleFullFrame' && isSmall(size)) return { frameScale: 1.18, avatarContentScale: 0.8 }
  // Scenes not listed fall back to 0.82: a listLarge of 60 holds an avatar of 49.2.
  const scales: Partial<Record<AdaptiveAvatarScene, number>> = { profileHero: 0.77, profileSheetHero: 0.88 }
  return { frameScale: 1, avatarContentScale: scales[scene] ?? 0.82 }
}

/** An avatar as its place on the screen asks: with its frame, or, where it is tiny, with a badge that tells of one. */
export function AdaptiveDecoratedAvatar(props: AdaptiveDecoratedAvatarProps) {
  const { scene, avatarFrameUrl, frameSnapshot, ...look } = props
  // A blank address counts as none and gives way to the snapshot's picture. The empty string then
  // means "no frame" in all the checks below.
  const frameUrl = avatarFrameUrl?.trim() || frameSnapshot?.displayImageUrl || ''
  if (scene === 'bubble' || scene === 'micro')
    return (
      <span class={css.compact}>
        <DecoratedAvatar {...look} />
        {frameUrl !== '' && <DecorationBadge size={scene === 'bubble' ? 12 : 10} />}
      </span>
    )
  // Must match the condition in renderSpec that enlarges the frame: the 47.2 frame would otherwise
  // be cut at its box of 40.
  const spills = frameUrl !== '' && scene === 'chatBubbleFullFrame' && isSmall(look.size)
  // Without a frame no scales are passed, so the avatar fills its whole box.
  return (
    <DecoratedAvatar
      {...look}
      {...(frameUrl === '' ? {} : renderSpec(scene, look.size))}
      frameUrl={frameUrl}
      placement="fixedOverlay"
      paintMode={spills ? 'unconstrainedOverlay' : 'inStage'}
    />
  )
}

const DecorationBadge = ({ size }: { size: number }) => (
  <span
    class={css.badge}
    data-key="adaptive_avatar_decoration_badge"
    style={{ width: px(size), height: px(size) }}
  >
    <svg width={size * 0.58} height={size * 0.58} viewBox="0 0 12 12" fill="currentColor" aria-hidden="true">
      <path d="M6 0 7.6 4.4 12 6 7.6 7.6 6 12 4.4 7.6 0 6 4.4 4.4Z" />
    </svg>
  </span>
)
