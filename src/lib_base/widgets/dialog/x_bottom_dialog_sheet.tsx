/*
 * Lays out a bottom sheet from its props, leaving out the handle, header or buttons when they are
 * not wanted. The outer element carries the touch and scroll handlers that hide the keyboard, and
 * the ref through which height changes are animated. The paddings depend on each other: the drag
 * handle takes up room at the top, so whichever part comes next gives up some of its own.
 */
import type { ComponentChild, CSSProperties, RefObject } from 'preact'
import { px } from '../../ext/px'
import { dragHidesKeyboard } from './drag_hides_keyboard'
import { useSizeAnimation } from './use_size_animation'
import css from './x_bottom_dialog_sheet.module.css'
import { type XDialogAction, XDialogActionGroup } from './x_dialog_action_group'

export interface Insets {
  readonly left?: number
  readonly top?: number
  readonly right?: number
  readonly bottom?: number
}

export interface XBottomDialogSheetProps {
  /** In place of the title. */
  readonly header?: ComponentChild
  readonly title?: string
  /** Rises over the upper edge, which cuts everything else. */
  readonly above?: ComponentChild
  readonly titleStyle?: CSSProperties
  readonly children: ComponentChild
  readonly actions?: readonly XDialogAction[]
  /** Caps a single button's width. */
  readonly actionMaxWidth?: number
  readonly headerPadding?: Insets
  readonly bodyPadding?: Insets
  readonly actionsPadding?: Insets
  readonly surfaceKey?: string
  readonly borderRadius?: number | string
  readonly backgroundColor?: string
  readonly gradient?: string
  readonly border?: string
  readonly boxShadow?: string
  readonly showDragHandle?: boolean
  /** Caps the height at this share of the height above the keyboard. */
  readonly maxHeightFactor?: number
  /** Changes of the sheet's height take this long. */
  readonly animateSizeMs?: number
  /** Only the body scrolls; header and buttons stay. */
  readonly scrollableBody?: boolean
  /**
   * Points at the body element whether or not scrollableBody is set.
   */
  readonly scrollRef?: RefObject<HTMLDivElement | null>
  readonly scrollKey?: string
}

/**
 * Builds a CSS padding in the order top, right, bottom, left, with missing sides as 0. lessTop
 * comes off the top but never takes it below 0: the default header's 28 less 16 for the handle
 * gives "12px 24px 0px 24px".
 */
const padding = ({ left = 0, top = 0, right = 0, bottom = 0 }: Insets, lessTop = 0): string =>
  `${Math.max(0, top - lessTop)}px ${right}px ${bottom}px ${left}px`

/** The frame of a bottom sheet: handle, header, body and buttons, above the keyboard and clear of the safe area. */
export function XBottomDialogSheet(props: XBottomDialogSheetProps) {
  const { header, title, actions = [], showDragHandle = true, scrollableBody } = props
  // Each default is replaced as a whole, not side by side: a headerPadding of { left: 8 } leaves
  // top, right and bottom at 0.
  const {
    headerPadding = { left: 24, top: 28, right: 24 },
    bodyPadding = {},
    actionsPadding = { left: 24, top: 24, right: 24, bottom: 22 },
  } = props
  // The ref belongs on the outermost element, so that what rises above the sheet and the strip
  // below it glide along. Without animateSizeMs the hook observes nothing.
  const sheet = useSizeAnimation(props.animateSizeMs)
  // A blank title counts as no header. The body then comes right after the handle and gives up 8
  // of its top padding, so 16 becomes 8.
  const hasHeader = header !== undefined || !!title?.trim()
  // The gradient wins over the colour. The strip below the sheet gets the same value, so both have
  // to be changed together.
  const background = props.gradient ?? props.backgroundColor
  return (
    <div ref={sheet} class={css.place} {...dragHidesKeyboard}>
      <div
        class={css.sheet}
        data-key={props.surfaceKey ?? 'x_bottom_dialog_sheet'}
        data-scrolls={scrollableBody ? 'body' : 'all'}
        style={{
          '--share': props.maxHeightFactor,
          background,
          border: props.border,
          borderRadius: px(props.borderRadius),
          boxShadow: props.boxShadow,
        }}
      >
        {showDragHandle && <div class={css.handle} data-key="x_bottom_dialog_drag_handle" />}
        {hasHeader && (
          <header class={css.header} style={{ padding: padding(headerPadding, showDragHandle ? 16 : 0) }}>
            {header ?? (
              <h2 class={css.title} style={props.titleStyle}>
                {title}
              </h2>
            )}
          </header>
        )}
        <div
          ref={props.scrollRef}
          class={css.body}
          data-key={props.scrollKey}
          style={{ padding: padding(bodyPadding, showDragHandle && !hasHeader ? 8 : 0) }}
        >
          {props.children}
        </div>
        {actions.length > 0 && (
          <div class={css.actions} style={{ padding: padding(actionsPadding) }}>
            <XDialogActionGroup actions={actions} layout="bottomSheet" maxWidth={props.actionMaxWidth} />
          </div>
        )}
        <div class={css.safeArea} data-key="x_bottom_dialog_safe_area_spacer" />
      </div>
      {props.above !== undefined && <div class={css.above}>{props.above}</div>}
      <div class={css.below} style={{ background }} />
    </div>
  )
}
