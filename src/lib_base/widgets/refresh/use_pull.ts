import { useEffect } from 'preact/hooks'

export interface PullListener {
  /** How far the finger has pulled the list down, in pixels. */
  onPull(distance: number): void
  onRelease(distance: number): void
}

/** Follows a finger that pulls a list down which is already at its top. */
export function usePull(
  scroller: { readonly current: HTMLElement | null },
  listener: PullListener | undefined,
): void {
  useEffect(() => {
    const element = scroller.current
    if (!element || !listener) return
    let start: Touch | undefined
    let distance = 0

    const begin = (event: TouchEvent) => {
      start = element.scrollTop <= 0 && event.touches.length === 1 ? event.touches[0] : undefined
      distance = 0
    }
    const move = (event: TouchEvent) => {
      const touch = event.touches[0]
      if (!start || !touch) return
      const down = touch.clientY - start.clientY
      const isPull = distance > 0 || (down > 0 && down > Math.abs(touch.clientX - start.clientX))
      // Once the list scrolls by itself, or something in it takes the drag, this one is no pull.
      if (!isPull || !event.cancelable || event.defaultPrevented) {
        if (distance === 0) start = undefined
        return
      }
      event.preventDefault()
      distance = Math.max(1, down)
      listener.onPull(distance)
    }
    const end = (event: TouchEvent) => {
      if (distance > 0) listener.onRelease(event.type === 'touchend' ? distance : 0)
      start = undefined
      distance = 0
    }

    element.addEventListener('touchstart', begin, { passive: true })
    element.addEventListener('touchmove', move, { passive: false })
    element.addEventListener('touchend', end)
    element.addEventListener('touchcancel', end)
    return () => {
      element.removeEventListener('touchstart', begin)
      element.removeEventListener('touchmove', move)
      element.removeEventListener('touchend', end)
      element.removeEventListener('touchcancel', end)
    }
  }, [scroller, listener])
}
