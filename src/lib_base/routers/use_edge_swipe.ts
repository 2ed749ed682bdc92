import type { RefObject } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import type { Route } from './route'
import type { RouteStage } from './route_stage'

/** How near the edge a swipe begins. */
const edgePx = 24
/** A finger that moved less may still be tapping. */
const slopPx = 8
/** From here on the page goes by itself; a flick of the given speed takes it along earlier, or back. */
const halfWay = 0.4
const flickPxPerMs = 0.3
/** How far the page behind stands aside, as a share of the width; the styles say the same. */
const aside = 0.28

/** Lets a finger from the left edge draw a page aside, and the page behind with it. */
export function useEdgeSwipe(
  route: Route,
  section: RefObject<HTMLElement | null>,
  stage: RouteStage,
  isOn: boolean,
): void {
  useLayoutEffect(() => {
    const element = section.current
    if (!isOn || !element) return
    const listening = new AbortController()
    const listen = (type: string, listener: (event: PointerEvent) => void) =>
      element.addEventListener(type, listener as EventListener, { signal: listening.signal })

    let startX: number | undefined
    let startY = 0
    let drag: { bodies: HTMLElement[]; width: number; x: number; at: number; speed: number } | undefined

    const place = (share: number) => {
      for (const [index, body] of drag?.bodies.entries() ?? []) {
        body.style.transition = 'none'
        body.style.transform = `translateX(${(index === 0 ? share : (share - 1) * aside) * 100}%)`
      }
    }

    listen('pointerdown', (event) => {
      const isAtEdge = event.clientX - element.getBoundingClientRect().left < edgePx
      // A page that intercepts going back can't be drawn away: it has to be asked, as by the back key.
      const mayGo =
        route.isOnTop && !route.interceptsBack && route.phase === 'resting' && stage.hasBehind(route)
      startX = event.isPrimary && isAtEdge && mayGo ? event.clientX : undefined
      startY = event.clientY
    })

    listen('pointermove', (event) => {
      if (startX === undefined) return
      const way = event.clientX - startX
      if (!drag) {
        if (Math.abs(event.clientY - startY) > Math.max(slopPx, way)) startX = undefined
        if (startX === undefined || way < slopPx) return
        element.setPointerCapture(event.pointerId)
        stage.hold(route)
        const bodies = [element, pageBehind(element)].map((card) => card?.firstElementChild as HTMLElement)
        drag = { bodies, width: element.clientWidth, x: event.clientX, at: event.timeStamp, speed: 0 }
        startX += slopPx
      }
      const ms = event.timeStamp - drag.at
      if (ms > 0) drag.speed = 0.6 * ((event.clientX - drag.x) / ms) + 0.4 * drag.speed
      drag.x = event.clientX
      drag.at = event.timeStamp
      place(Math.max(0, event.clientX - startX) / drag.width)
    })

    const end = (event: PointerEvent) => {
      if (!drag || startX === undefined) return
      const { bodies, width, speed, at } = drag
      const flick = event.timeStamp - at < 100 && Math.abs(speed) > flickPxPerMs ? speed : 0
      const goes =
        event.type === 'pointerup' && (flick === 0 ? (event.clientX - startX) / width > halfWay : flick > 0)
      for (const body of bodies) {
        body.style.transition = ''
        body.style.transform = ''
      }
      drag = undefined
      startX = undefined
      if (goes) route.back()
      stage.release()
    }
    // Keeps the browser from taking the drag for a scroll.
    const keep = (event: TouchEvent) => {
      const touch = event.touches[0]
      if (startX === undefined || !touch || !event.cancelable) return
      if (drag || touch.clientX - startX >= Math.abs(touch.clientY - startY)) event.preventDefault()
    }
    element.addEventListener('touchmove', keep, { passive: false, signal: listening.signal })
    listen('pointerup', end)
    listen('pointercancel', end)
    return () => listening.abort()
  }, [isOn, route, section, stage])
}

/** The page below this one in the drawing, past dialogs and sheets. */
function pageBehind(card: Element): Element | null {
  let other = card.previousElementSibling
  while (other && other.getAttribute('role') === 'dialog') other = other.previousElementSibling
  return other
}
