import './comm/x_theme.css'
import './comm/base.css'
import { useEffect } from 'preact/hooks'
import { tellScrollEnds } from '../platform/motion/scroll_end'
import css from './base_app.module.css'
import { followViewport } from './comm/viewport'
import { appNavigator } from './routers/navigator'
import { RouteHost } from './routers/route_host'
import { MessageBarView } from './widgets/basic/message_bar_view'

/** The frame that all of the app is drawn in: a phone's screen, also on a wide one. */
export function BaseApp({ themeMode = 'light' }: { themeMode?: 'light' | 'dark' }) {
  useEffect(tellScrollEnds, [])
  useEffect(() => {
    const closeTop = (event: KeyboardEvent) => {
      // While text is composed, Escape belongs to the input method.
      if (event.key === 'Escape' && !event.isComposing) appNavigator.back()
    }
    document.addEventListener('keydown', closeTop)
    return () => document.removeEventListener('keydown', closeTop)
  }, [])
  return (
    <div class={css.frame} data-theme={themeMode} ref={followViewport} onPointerDownCapture={dropInk}>
      <RouteHost />
      <MessageBarView />
    </div>
  )
}

/** Tells what is pressed where the finger is, so that its ink spreads from there. */
function dropInk(event: PointerEvent): void {
  const pressed = (event.target as Element).closest<HTMLElement>('[data-ink]')
  if (!pressed) return
  const { left, top } = pressed.getBoundingClientRect()
  pressed.style.setProperty('--ink-x', `${event.clientX - left}px`)
  pressed.style.setProperty('--ink-y', `${event.clientY - top}px`)
}
