/** Below this a smaller screen is the browser's own bars, not a keyboard. */
const leastKeyboardPx = 120

/**
 * Keeps the frame in the part of the screen that can be seen: it ends above the on-screen keyboard. Styles find the
 * keyboard's height in --keyboard and the frame's in --frame-height; [data-keyboard] is set while the keyboard is up.
 */
export function followViewport(frame: HTMLElement | null) {
  if (!frame) return
  const view = window.visualViewport
  let width = 0
  let fullHeight = 0
  const follow = () => {
    const height = Math.round(view?.height ?? window.innerHeight)
    // Turning the phone begins anew.
    if (window.innerWidth !== width) fullHeight = 0
    width = window.innerWidth
    fullHeight = Math.max(fullHeight, height)
    const covered = fullHeight - height
    const isUp = covered > leastKeyboardPx
    frame.toggleAttribute('data-keyboard', isUp)
    frame.style.setProperty('--keyboard', `${isUp ? covered : 0}px`)
    frame.style.setProperty('--frame-height', `${height}px`)
    frame.style.top = `${Math.round(view?.offsetTop ?? 0)}px`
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
