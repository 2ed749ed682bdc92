/*
 * Lays out a page's top bar: something leading, a title and optional actions. CommonAppBar settles
 * what leads, passes the back button's looks on to CommonAppBarBackButton, and hands its measures
 * to the style sheet as custom properties. The back button knows nothing of routes and just
 * reports taps, so a page can also use it without the bar.
 */
import type { ComponentChild } from 'preact'
import { px } from '../../../lib_base/ext/px'
import { useRoute } from '../../../lib_base/routers/route_context'
import css from './common_app_bar.module.css'

export interface CommonAppBarProps {
  readonly appBarKey?: string
  readonly title?: ComponentChild
  readonly height?: number
  readonly centerTitle?: boolean
  readonly showBackButton?: boolean
  readonly backButtonKey?: string
  /** Closes the page when left out. */
  readonly onBack?: () => void
  /** Stands in the place of the back button. */
  readonly leading?: ComponentChild
  /**
   * Also applies to the built-in back button; 51 pixels when left out.
   */
  readonly leadingWidth?: number
  readonly actions?: ComponentChild
  readonly backgroundColor?: string
  readonly titleSpacing?: number
  readonly backButtonBackgroundColor?: string
  readonly backIconColor?: string
  /**
   * Goes inside an svg with a 16 by 16 viewBox, so it must be svg content drawn on that grid, as
   * closeIcon is.
   */
  readonly backIcon?: ComponentChild
  /**
   * Scales the whole drawing: at 24, each unit of the 16-unit grid becomes 1.5 pixels, and the
   * path stays as it is.
   */
  readonly backIconSize?: number
}

/** The bar at the top of nearly every secondary page. */
export function CommonAppBar(props: CommonAppBarProps) {
  const { height = 56, showBackButton = true, titleSpacing = 16, title } = props
  // May be missing where no route surrounds the bar. A tap then does nothing unless onBack is
  // given.
  const route = useRoute()
  // A given leading wins even if showBackButton is false. Because of ??, null or undefined still
  // brings the back button, while false leaves the place empty.
  const leading =
    props.leading ??
    (showBackButton ? (
      <CommonAppBarBackButton
        dataKey={props.backButtonKey}
        onTap={() => (props.onBack ? props.onBack() : route?.back())}
        backgroundColor={props.backButtonBackgroundColor}
        iconColor={props.backIconColor}
        icon={props.backIcon}
        iconSize={props.backIconSize}
      />
    ) : undefined)
  return (
    <header
      class={css.bar}
      data-key={props.appBarKey}
      data-centered={props.centerTitle || undefined}
      style={{
        '--bar-height': px(height),
        '--title-spacing': px(titleSpacing),
        background: props.backgroundColor,
      }}
    >
      {leading && (
        <div class={css.leading} style={{ width: px(props.leadingWidth ?? 51) }}>
          {leading}
        </div>
      )}
      <h1 class={css.title}>{title}</h1>
      {props.actions && <div class={css.actions}>{props.actions}</div>}
    </header>
  )
}

export interface CommonAppBarBackButtonProps {
  readonly onTap: () => void
  readonly backgroundColor?: string
  readonly iconColor?: string
  readonly icon?: ComponentChild
  readonly iconSize?: number
  readonly size?: number
  readonly borderRadius?: number
  /**
   * The icon gets a key derived from it: "close" gives "close_icon". Without it neither has one.
   */
  readonly dataKey?: string
  /**
   * Names the button for screen readers, since it has no text of its own; 返回 when left out.
   */
  readonly label?: string
}

/** The rounded square that goes back. Some pages place it by themselves. */
export function CommonAppBarBackButton(props: CommonAppBarBackButtonProps) {
  // These defaults also replace an explicit undefined, which lets CommonAppBar pass its own
  // iconSize on unchecked.
  const { iconSize = 16, size = 36, borderRadius = 10 } = props
  return (
    <button
      type="button"
      class={css.back}
      data-key={props.dataKey}
      aria-label={props.label ?? '返回'}
      onClick={() => props.onTap()}
    >
      <span
        class={css.square}
        data-ink=""
        style={{
          width: px(size),
          height: px(size),
          borderRadius: px(borderRadius),
          background: props.backgroundColor,
          color: props.iconColor,
        }}
      >
        <svg
          width={iconSize}
          height={iconSize}
          viewBox="0 0 16 16"
          class={css.icon}
          data-key={props.dataKey && `${props.dataKey}_icon`}
          aria-hidden="true"
        >
          {props.icon ?? <path d="M10.5 2.5 5 8l5.5 5.5" />}
        </svg>
      </span>
    </button>
  )
}

/** The icon of pages that are closed rather than gone back from. */
export const closeIcon = <path d="m3.5 3.5 9 9m0-9-9 9" />
