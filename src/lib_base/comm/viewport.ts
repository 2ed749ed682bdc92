import { prefersReducedMotion } from '../../platform/motion/reduced_motion'

/** Below this a smaller screen is the browser's own bars, not a keyboard. */
const leastKeyboardPx = 120

const isTyping = () => document.activeElement?.matches('input, textarea, [contenteditable]') ?? false

/**
 * Many phones' screens end between two points. Finer than that the figures change with each step of a zoom, and all of
 * the app would be drawn anew.
 */
const hundredths = (px: number) => Math.round(px * 100) / 100

/**
 * Keeps the frame in the part of the screen that can be seen: it ends above the on-screen keyboard. Styles find the
 * keyboard's height in --keyboard, what it was last in --last-keyboard, and the frame's in --frame-height;
 * [data-keyboard] is set while the keyboard is up. The field that is typed in stays in sight.
 */
export function followViewport(frame: HTMLElement | null) {
  if (!frame) return
  const view = window.visualViewport
  let width = 0
  let height = 0
  let fullHeight = 0
  const follow = () => {
    const before = height
    const scale = view?.scale ?? 1
    height = hundredths((view?.height ?? window.innerHeight) * scale)
    // When the phone is turned, its full height is learned anew.
    if (window.innerWidth !== width) fullHeight = 0
    width = window.innerWidth
    fullHeight = Math.max(fullHeight, height)
    const covered = fullHeight - height
    const wasUp = frame.hasAttribute('data-keyboard')
    const isUp = covered > leastKeyboardPx && (wasUp || isTyping())
    frame.toggleAttribute('data-keyboard', isUp)
    frame.style.setProperty('--keyboard', `${isUp ? covered : 0}px`)
    if (isUp) frame.style.setProperty('--last-keyboard', `${covered}px`)
    frame.style.setProperty('--frame-height', `${height}px`)
    frame.style.top = scale === 1 ? `${hundredths(view?.offsetTop ?? 0)}px` : ''
    if (isUp !== wasUp) lift(frame, before - height)
    if (isUp && !wasUp) document.activeElement?.scrollIntoView({ block: 'nearest' })
  }
  follow()
  const target = view ?? window
  target.addEventListener('resize', follow)
  target.addEventListener('scroll', follow)
  return () => {
    target.removeEventListener('resize', follow)
    target.removeEventListener('scroll', follow)
  }
}

/** The frame's lower end jumps with the keyboard. What stands on it glides, unless its upper edge stays. */
function lift(frame: HTMLElement, distance: number): void {
  if (prefersReducedMotion()) return
  for (const standing of frame.querySelectorAll('[data-lifts]:not(:has([data-keeps-top]))')) {
    standing.animate([{ translate: `0 ${distance}px` }, { translate: 'none' }], {
      duration: 220,
      easing: 'cubic-bezier(0.215, 0.61, 0.355, 1)',
    })
  }
}
