/*
 * Draws a user's picture in a box of equal width and height, and puts a drawn person there when
 * the URL is blank or the image fails to load.
 */
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import css from './profile_setup_avatar_image.module.css'

interface ProfileSetupAvatarImageProps {
  /** A person stands in for a picture that is missing. */
  readonly url: string
  /**
   * In CSS pixels; the image fills the box and is cropped by `cover` to fit.
   */
  readonly diameter: number
  readonly dataKey?: string
}

/**
 * The URL is trimmed for the test only: one made of spaces never reaches the loader, while any
 * other is passed on unchanged.
 */
export const ProfileSetupAvatarImage = ({ url, diameter, dataKey }: ProfileSetupAvatarImageProps) => (
  <span class={css.disc} data-key={dataKey} style={{ width: `${diameter}px`, height: `${diameter}px` }}>
    {url.trim() === '' ? (
      person
    ) : (
      <LoadImage
        url={url}
        width="100%"
        height="100%"
        fit="cover"
        fadeInMs={200}
        useOldImageOnUrlChange
        errorBuilder={() => person}
      />
    )}
  </span>
)

const person = (
  <svg class={css.person} viewBox="0 0 24 24" aria-hidden="true">
    <circle cx="12" cy="7.5" r="4.5" />
    <path d="M3 21c0-4.7 4-7.5 9-7.5s9 2.8 9 7.5z" />
  </svg>
)
