import type { RefObject } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { Route } from './route'

const takesText = (element: Element) => element.matches('input, textarea, [contenteditable]')

/**
 * Keeps the keyboard and screen readers in the route on top: the focus moves in when it opens, and back to where it
 * was when what stood above it is gone. A text field doesn't get it back: the keyboard would jump up. The focus is marked
 * only if it was before: browsers would mark it after all typing, also on a phone.
 */
export function useRouteFocus(route: Route, section: RefObject<HTMLElement | null>): void {
  const last = useRef<HTMLElement | null>(null)
  const wasMarked = useRef(false)
  useLayoutEffect(() => {
    const element = section.current
    const remember = (event: FocusEvent) => {
      last.current = event.target as HTMLElement
      wasMarked.current = last.current.matches(':focus-visible')
    }
    element?.addEventListener('focusin', remember)
    return () => element?.removeEventListener('focusin', remember)
  }, [section])

  const isOnTop = route.isOnTop
  useLayoutEffect(() => {
    const element = section.current
    if (!isOnTop || !element || element.contains(document.activeElement)) return
    const before = last.current
    const isBack = before?.isConnected && !takesText(before)
    const target = isBack ? before : element
    const isMarked = Boolean(isBack && wasMarked.current)
    target.focus({ preventScroll: true, focusVisible: isMarked })
    if (isMarked || !target.matches(':focus-visible')) return
    // Before Chromium 145 and Safari 18.4 the browser marks it all the same.
    wasMarked.current = false
    target.style.outline = 'none'
    target.addEventListener('blur', () => target.style.removeProperty('outline'), { once: true })
  }, [isOnTop, section])
}
