import { px } from '../../../lib_base/ext/px'
import { firstCharacter } from '../../../lib_base/util/characters'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import css from './media_floating.module.css'

interface MediaFloatingAvatarProps {
  readonly imageUrl: string
  readonly name: string
  readonly size: number
}

export function MediaFloatingAvatar({ imageUrl, name, size }: MediaFloatingAvatarProps) {
  const fallback = () => (
    <span class={css.initial} style={{ fontSize: px(size <= 24 ? 10 : 18) }}>
      {firstCharacter(name) || '音'}
    </span>
  )
  const url = imageUrl.trim()
  return (
    <span class={css.avatar} style={{ width: px(size), height: px(size) }}>
      {url === '' ? (
        fallback()
      ) : (
        <LoadImage url={url} width="100%" height="100%" fit="cover" fadeInMs={0} errorBuilder={fallback} />
      )}
    </span>
  )
}
