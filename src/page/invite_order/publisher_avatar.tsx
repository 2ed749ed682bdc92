/*
 * Draws a publisher's picture in a square of the given size, with an icon in its place when there
 * is no address or the picture fails to load.
 */
import type { ComponentChild } from 'preact'
import { LoadImage } from '../../lib_base/widgets/basic/load_image'
import { LineIcon } from '../common/icons/line_icon'
import css from './publisher_avatar.module.css'

interface PublisherAvatarProps {
  readonly url: string
  readonly size: number
  /** Stands in a missing picture's place; a person when left out. */
  readonly icon?: ComponentChild
  readonly dataKey?: string
}

/**
 * Made once and shared by the avatars that are given no icon of their own.
 */
const person = (
  <LineIcon
    path="M12 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8ZM4.5 20c.8-3.6 3.7-5.5 7.5-5.5s6.7 1.9 7.5 5.5"
    size={24}
  />
)

/**
 * An empty `url` goes straight to the icon without trying to load anything. The picture's key is
 * derived from the frame's, "a" giving "a_image", and is left out when the frame has none.
 */
export const PublisherAvatar = ({ url, size, icon = person, dataKey }: PublisherAvatarProps) => (
  <span class={css.avatar} style={{ width: `${size}px`, height: `${size}px` }} data-key={dataKey}>
    {url ? (
      <LoadImage
        url={url}
        width="100%"
        height="100%"
        fit="cover"
        errorBuilder={() => icon}
        dataKey={dataKey && `${dataKey}_image`}
      />
    ) : (
      icon
    )}
  </span>
)
