import { px } from '../../../lib_base/ext/px'
import { firstCharacter } from '../../../lib_base/util/characters'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { HomeNetworkImage } from '../images/home_network_image'
import css from './avatar.module.css'

export type AvatarFramePlacement = 'inside' | 'outside' | 'fixedOverlay'
/** Whether a frame larger than the avatar's box is cut there, or spills over its neighbours. */
export type AvatarFramePaintMode = 'inStage' | 'unconstrainedOverlay'

export interface AvatarLook {
  /** Side of the square that the avatar takes. */
  readonly size: number
  readonly avatarUrl?: string
  /** One of the app's own pictures, for when there is no address. */
  readonly avatarAssetPath?: string
  readonly name: string
  readonly border?: string
  readonly initialBackgroundColor?: string
  readonly initialTextColor?: string
  /** The initial's size as a share of the avatar's. */
  readonly initialFontScale?: number
  readonly dataKey?: string
}

export interface DecoratedAvatarProps extends AvatarLook {
  readonly frameUrl?: string
  readonly frameFit?: 'contain' | 'cover' | 'fill'
  readonly placement?: AvatarFramePlacement
  readonly paintMode?: AvatarFramePaintMode
  readonly frameScale?: number
  readonly avatarContentScale?: number
}

const orOne = (scale: number | undefined) => (scale && Number.isFinite(scale) && scale > 0 ? scale : 1)

/** How large the frame and the avatar in it are drawn. */
function frameSizes(props: Pick<DecoratedAvatarProps, 'size' | 'frameScale' | 'avatarContentScale'>) {
  const frame = props.size * Math.min(orOne(props.frameScale), 1.5)
  return { frame, avatar: frame * orOne(props.avatarContentScale) }
}

/** A round avatar with the user's frame around it. */
export function DecoratedAvatar(props: DecoratedAvatarProps) {
  const { size, placement = 'inside', frameFit = 'contain' } = props
  const frameUrl = props.frameUrl?.trim() ?? ''
  const isFixed = frameUrl !== '' && placement === 'fixedOverlay'
  const sizes = frameSizes(props)
  const content = size * orOne(props.avatarContentScale)
  // Outside, the frame goes around the avatar itself; inside, it fills the box.
  const frameSide = isFixed ? sizes.frame : placement === 'outside' ? content : size
  return (
    <span
      class={css.stage}
      data-key={props.dataKey}
      data-cuts={(isFixed && props.paintMode !== 'unconstrainedOverlay') || undefined}
      style={{ width: px(size), height: px(size) }}
    >
      <span
        class={css.circle}
        data-key={isFixed ? 'decorated_avatar_fixed_avatar_slot' : undefined}
        style={{
          width: px(isFixed ? sizes.avatar : size),
          height: px(isFixed ? sizes.avatar : size),
          border: props.border,
        }}
      >
        <AvatarContent {...props} diameter={isFixed ? sizes.avatar : content} />
      </span>
      {frameUrl !== '' && (
        <span
          class={css.frame}
          data-key={isFixed ? 'decorated_avatar_fixed_frame_slot' : undefined}
          aria-hidden="true"
          style={{ width: px(frameSide), height: px(frameSide) }}
        >
          {/* A frame that fails to load leaves the avatar as it is. */}
          <LoadImage url={frameUrl} width="100%" height="100%" fit={frameFit} fadeInMs={0} />
        </span>
      )}
    </span>
  )
}

function AvatarContent(props: AvatarLook & { readonly diameter: number }) {
  const { diameter, avatarUrl = '', avatarAssetPath = '', name } = props
  const side = px(diameter)
  const initials = () => (
    <span
      class={css.initials}
      style={{
        width: side,
        height: side,
        background: props.initialBackgroundColor,
        color: props.initialTextColor,
        fontSize: px(diameter * (props.initialFontScale ?? 0.38)),
      }}
    >
      {firstCharacter(name) || '头像'}
    </span>
  )
  if (avatarUrl.trim() !== '')
    return (
      <HomeNetworkImage
        url={avatarUrl}
        width={diameter}
        height={diameter}
        circular
        placeholderStyle="avatar"
        placeholderLabel={name.trim()}
        fadeInMs={0}
      />
    )
  if (avatarAssetPath.trim() === '') return initials()
  return (
    <LoadImage url={avatarAssetPath} width={diameter} height={diameter} fit="cover" errorBuilder={initials} />
  )
}
