/*
 * Builds the rows of a settings list and the rounded card that holds them. A row is one single
 * button from its picture to the one at its end, so a tap anywhere on it calls the same callback.
 * The card hands nothing down to its rows; each is described by its own properties alone.
 */
import type { ComponentChildren } from 'preact'
import { px } from '../../../lib_base/ext/px'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import css from './settings_action_tile.module.css'

interface SettingsActionTileProps {
  readonly dataKey: string
  /** The path of its picture. */
  readonly icon: string
  readonly iconKey?: string
  readonly title: string
  /** What stands before the arrow. */
  readonly trailingText?: string
  /**
   * Colours the trailing text only. It has no effect where that text is missing or blank, since
   * its span isn't drawn then.
   */
  readonly trailingColor?: string
  readonly trailingSize?: number
  /**
   * Replaces the arrow at the end of the row, which is drawn when this is left out.
   */
  readonly trailingIcon?: string
  readonly trailingIconKey?: string
  /** Without it nothing happens. */
  readonly onTap?: () => unknown
}

/** A row that leads somewhere. Rows lie on a `SettingsCardGroup`, which draws the lines between them. */
export const SettingsActionTile = ({
  trailingSize = 13,
  trailingIcon = 'assets/settings/figma_icon_chevron_right.svg',
  trailingText = '',
  ...props
}: SettingsActionTileProps) => (
  <button
    type="button"
    class={css.tile}
    data-ink=""
    data-key={props.dataKey}
    onClick={() => void props.onTap?.()}
  >
    <LoadImage url={props.icon} width={26} height={26} dataKey={props.iconKey} />
    <span class={css.title}>{props.title}</span>
    {trailingText.trim() !== '' && (
      <span class={css.trailing} style={{ color: props.trailingColor, fontSize: px(trailingSize) }}>
        {trailingText}
      </span>
    )}
    <LoadImage url={trailingIcon} width={20} height={20} dataKey={props.trailingIconKey} />
  </button>
)

interface SettingsCardGroupProps {
  readonly dataKey?: string
  readonly borderRadius?: number
  readonly children: ComponentChildren
}

export const SettingsCardGroup = ({ dataKey, borderRadius = 10, children }: SettingsCardGroupProps) => (
  <nav class={css.card} data-key={dataKey} style={{ borderRadius: px(borderRadius) }}>
    {children}
  </nav>
)
