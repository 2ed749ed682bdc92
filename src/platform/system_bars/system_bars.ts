/** The system's bars at the top and bottom of the screen. The app is drawn behind both. */
export interface SystemBarStyle {
  /** Transparent when left out. */
  readonly statusBarColor?: string
  readonly statusBarIcons: 'dark' | 'light'
  readonly navigationBarColor?: string
  readonly navigationBarIcons?: 'dark' | 'light'
}

export const darkIcons: SystemBarStyle = { statusBarIcons: 'dark' }
export const lightIcons: SystemBarStyle = { statusBarIcons: 'light' }

/** Stand for a transparent bar, behind which a browser shows no page. Its icons follow the colour. */
const behindIcons = { dark: '#ffffff', light: '#17181a' }

export function setSystemBars({ statusBarColor, statusBarIcons }: SystemBarStyle): void {
  const isTransparent = !statusBarColor || statusBarColor === 'transparent'
  const colour = isTransparent ? behindIcons[statusBarIcons] : statusBarColor
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', colour)
}
