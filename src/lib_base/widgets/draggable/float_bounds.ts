export interface DraggableFloatWidgetBaseConfig {
  readonly appBarHeight: number
  readonly initOnLeft: boolean
  /** Measures the start height from the top bound, else from the bottom one. */
  readonly initFromTop: boolean
  readonly initVerticalOffset: number
  readonly marginLeft: number
  readonly marginRight: number
  readonly marginTop: number
  /** Keeps clear of the status bar and the app bar. */
  readonly topBelowAppBar: boolean
  readonly marginBottom: number
  readonly animDurationMs: number
  /** Writes what the window does into the log. */
  readonly debug: boolean
}

export const draggableFloatDefaults = {
  appBarHeight: 56,
  initOnLeft: false,
  marginLeft: 15,
  marginRight: 15,
  marginTop: 3,
  topBelowAppBar: true,
  animDurationMs: 300,
  debug: false,
} as const satisfies Partial<DraggableFloatWidgetBaseConfig>

export interface Size {
  readonly width: number
  readonly height: number
}

export interface Screen extends Size {
  readonly safeTop: number
  readonly safeBottom: number
}

/** Where the window's top left corner may rest. */
export interface Bounds {
  readonly top: number
  readonly bottom: number
  readonly left: number
  readonly right: number
}

/** The window's resting place: at one side, at some height. */
export interface Dock {
  readonly isLeft: boolean
  readonly y: number
}

export function boundsOf(config: DraggableFloatWidgetBaseConfig, window: Size, screen: Screen): Bounds {
  return {
    top: config.marginTop + (config.topBelowAppBar ? screen.safeTop + config.appBarHeight : 0),
    bottom: screen.height - window.height - config.marginBottom - screen.safeBottom,
    left: config.marginLeft,
    right: screen.width - window.width - config.marginRight,
  }
}

export const startOf = (config: DraggableFloatWidgetBaseConfig, bounds: Bounds): Dock => ({
  isLeft: config.initOnLeft,
  y: config.initFromTop ? bounds.top + config.initVerticalOffset : bounds.bottom - config.initVerticalOffset,
})

/** Where the window goes when it is let go at (x, y): to the side that its middle is nearer to. */
export const dockAt = (x: number, y: number, window: Size, screen: Size): Dock => ({
  isLeft: x + window.width / 2 <= screen.width / 2,
  y,
})

/** The dock's place on the screen. On one too low for the bounds, the upper bound counts. */
export const placeOfDock = (dock: Dock, bounds: Bounds) => ({
  x: dock.isLeft ? bounds.left : bounds.right,
  y: Math.max(bounds.top, Math.min(dock.y, bounds.bottom)),
})
