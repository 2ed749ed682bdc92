import type { RefObject } from 'preact'
import { useRef } from 'preact/hooks'
import { appNavigator } from './navigator'
import css from './route_host.module.css'
import type { Card } from './route_stage'

/** Two taps that are further apart were both meant. route_host.module.css has the same time. */
const doubleTapMs = 350

/**
 * The second of two quick taps was meant for what the first one was for, not for what that has opened, or has brought to
 * light. So the place of that tap takes none for a moment.
 */
export function useSecondTapShield(host: RefObject<HTMLElement | null>) {
  const tap = useRef({ x: 0, y: 0, at: Number.NEGATIVE_INFINITY, topId: appNavigator.top?.id })
  return {
    // Keeps only these values: the event itself would keep in memory what was tapped.
    onPointerDownCapture: ({ clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
      tap.current = { x, y, at, topId: appNavigator.top?.id }
    },
    shieldOver: (cards: readonly Card[]) => {
      const { x, y, at, topId } = tap.current
      if (performance.now() - at > doubleTapMs || topId === appNavigator.top?.id) return null
      const { left = 0, top = 0 } = host.current?.getBoundingClientRect() ?? {}
      const style = { left: `${x - left}px`, top: `${y - top}px`, zIndex: cards.length + 1 }
      // The key gives each tap a new element, whose time begins with it.
      return <div key={at} class={css.tapped} style={style} />
    },
  }
}
