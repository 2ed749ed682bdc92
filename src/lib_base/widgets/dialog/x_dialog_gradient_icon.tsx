import type { ComponentChild } from 'preact'
import { px } from '../../ext/px'
import css from './x_dialog_gradient_icon.module.css'

const info = (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <circle cx="12" cy="12" r="9.2" fill="none" stroke="currentColor" stroke-width="2" />
    <path d="M12 11v6" stroke="currentColor" stroke-width="2" stroke-linecap="round" />
    <circle cx="12" cy="7.6" r="1.3" fill="currentColor" />
  </svg>
)

interface XDialogGradientIconProps {
  /** Fills the icon's box and takes its colour. */
  readonly icon?: ComponentChild
  readonly size?: number
  readonly iconSize?: number
}

/** A white icon on a disc of the brand's colours. */
export const XDialogGradientIcon = ({ icon = info, size = 24, iconSize = 14 }: XDialogGradientIconProps) => (
  <span class={css.disc} style={{ width: px(size), height: px(size) }}>
    <span style={{ width: px(iconSize), height: px(iconSize) }}>{icon}</span>
  </span>
)
