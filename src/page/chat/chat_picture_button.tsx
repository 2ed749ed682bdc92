/*
 * Draws a button from a picture in the assets and falls back to a line icon of the same size when
 * the picture fails to load, so the layout does not shift.
 */
import type { ComponentChild } from 'preact'
import { LoadImage } from '../../lib_base/widgets/basic/load_image'
import { ChatIcon, type ChatIconName } from './chat_icon'
import css from './chat_picture_button.module.css'

interface ChatPictureButtonProps {
  /** The name of a picture in assets/chat. */
  readonly picture: string
  /** Stands in the picture's place when that is missing. */
  readonly icon: ChatIconName
  readonly size: number
  readonly label: string
  readonly dataKey: string
  readonly pictureKey?: string
  /**
   * Enabled when left out. A disabled button is only marked with aria-disabled and still receives
   * clicks, so the click handler checks this value before it calls onTap.
   */
  readonly isEnabled?: boolean
  readonly onTap: () => void
  readonly children?: ComponentChild
}

/** A small picture to tap. */
export const ChatPictureButton = ({ size, isEnabled = true, ...props }: ChatPictureButtonProps) => (
  <button
    type="button"
    class={css.button}
    data-key={props.dataKey}
    data-ink=""
    title={props.label}
    aria-disabled={!isEnabled || undefined}
    onClick={() => isEnabled && props.onTap()}
  >
    <LoadImage
      url={`assets/chat/${props.picture}.png`}
      width={size}
      height={size}
      dataKey={props.pictureKey}
      errorBuilder={() => <ChatIcon name={props.icon} size={size} />}
    />
  </button>
)
