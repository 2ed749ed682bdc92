/*
 * Draws a level as a pill made of an icon and the text `Lv.` with the number, in a size that the
 * caller sets.
 */
import { px } from '../../../lib_base/ext/px'
import css from './member_level_entry_badge.module.css'

interface MemberLevelEntryBadgeProps {
  readonly level: number
  /**
   * Half of it becomes the corner radius, which rounds the ends fully: a height of 20 gives a
   * radius of 10.
   */
  readonly height: number
  readonly horizontalPadding: number
  readonly iconSize: number
  readonly fontSize?: number
  readonly dataKey?: string
}

/** A user's member level as a small pill of gold. */
export function MemberLevelEntryBadge(props: MemberLevelEntryBadgeProps) {
  const { height, horizontalPadding, iconSize } = props
  // Held between 0 and 15 for both the text and the spoken label: 20 reads `Lv.15` and -1 reads
  // `Lv.0`.
  const level = Math.max(0, Math.min(15, props.level))
  return (
    <span
      class={css.badge}
      role="img"
      aria-label={`会员等级 VIP${level}`}
      data-key={props.dataKey}
      style={{
        height: px(height),
        padding: `0 ${horizontalPadding}px`,
        borderRadius: px(height / 2),
        fontSize: px(props.fontSize),
      }}
    >
      <svg width={iconSize} height={iconSize} viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
        <path d="M3.2 8.1c-.2-1 .9-1.7 1.7-1.1l3.4 2.6 2.8-5c.4-.8 1.4-.8 1.8 0l2.8 5L19.1 7c.8-.6 1.9.1 1.7 1.1l-1.7 8.6H4.9zM5.2 18.6h13.6v1.2c0 .7-.5 1.2-1.2 1.2H6.4c-.7 0-1.2-.5-1.2-1.2z" />
      </svg>
      Lv.{level}
    </span>
  )
}
