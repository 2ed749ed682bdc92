import { useEffect } from 'preact/hooks'

export interface PullListener {
  /** How far the list has been pulled, in pixels. */
  onPull(distance: number): void
  onRelease(distance: number): void
}

type Point = Pick<Touch, 'clientX' | 'clientY'>

/** Follows a finger or a mouse that goes on pulling a list beyond its top, or beyond its end. */
export function usePull(
  scroller: { readonly current: HTMLElement | null },
  listener: PullListener | undefined,
  edge: 'top' | 'end' = 'top',
): void {
  useEffect(() => {
    const element = scroller.current
    if (!element || !listener) return
    let start: Point | undefined
    let distance = 0

    const isAtEdge = () =>
      edge === 'top'
        ? element.scrollTop <= 0
        : element.scrollTop + element.clientHeight >= element.scrollHeight - 1
    const begin = (point: Point | undefined) => {
      start = isAtEdge() ? point : undefined
      distance = 0
    }
    const move = (point: Point | undefined, event: Event) => {
      if (!start || !point) return
      const way = (point.clientY - start.clientY) * (edge === 'top' ? 1 : -1)
      const isPull = distance > 0 || (way > 0 && way > Math.abs(point.clientX - start.clientX))
      // Once the list scrolls by itself, or something in it takes the drag, this one is no pull.
      if (!isPull || !event.cancelable || event.defaultPrevented) {
        if (distance === 0) start = undefined
        return
      }
      event.preventDefault()
      distance = Math.max(1, way)
      listener.onPull(distance)
    }
    const end = (isLetGo: boolean) => {
      if (distance > 0) listener.onRelease(isLetGo ? distance : 0)
      start = undefined
      distance = 0
    }

    const listening = new AbortController()
    const listen = <Type extends keyof HTMLElementEventMap>(
      type: Type,
      onEvent: (event: HTMLElementEventMap[Type]) => void,
      passive = true,
    ) => element.addEventListener(type, onEvent, { passive, signal: listening.signal })

    listen('touchstart', (event) => begin(event.touches.length === 1 ? event.touches[0] : undefined))
    listen('touchmove', (event) => move(event.touches[0], event), false)
    listen('touchend', () => end(true))
    listen('touchcancel', () => end(false))

    const listenToMouse = (
      type: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel',
      onEvent: (event: PointerEvent) => void,
    ) => listen(type, (event) => event.pointerType === 'mouse' && onEvent(event), false)

    listenToMouse('pointerdown', (event) => begin(event.button === 0 ? event : undefined))
    listenToMouse('pointermove', (event) => {
      // The mouse was let go beside the list.
      if (event.buttons === 0) end(false)
      move(event, event)
      // The list keeps the mouse during a pull, so that nothing under it is clicked at the end.
      if (distance > 0) element.setPointerCapture(event.pointerId)
    })
    listenToMouse('pointerup', () => end(true))
    listenToMouse('pointercancel', () => end(false))
    return () => listening.abort()
  }, [scroller, listener, edge])
}
