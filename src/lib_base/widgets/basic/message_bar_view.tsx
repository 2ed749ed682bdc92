/*
 * Draws the bar that messageBar holds and runs its life: mounting starts the slide in and three
 * timers, which report the stages through onStatus and at the end tell messageBar to drop it. A
 * finger can end it sooner by pushing it towards its edge, while a tap is passed on to what lies
 * below. Both ends go through messageBar.closed, which ignores a bar that is no longer the one
 * shown.
 */
import type { TargetedPointerEvent } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { px } from '../../ext/px'
import { messageBar, type ShownBar } from './message_bar'
import css from './message_bar_view.module.css'

/** Draws the message bar above everything. */
export function MessageBarView() {
  const bar = messageBar.shown
  // The key makes every message a new Bar, so its timers and drag start afresh.
  return bar ? <Bar key={bar.id} bar={bar} /> : null
}

/** A throw this fast, or a drag this far, puts the message away. */
const farPx = 24
/** A finger that moves less taps. */
const slackPx = 8

function Bar({ bar }: { bar: ShownBar }) {
  const element = useRef<HTMLDivElement>(null)
  const away = bar.position === 'top' ? -1 : 1

  useLayoutEffect(() => {
    const view = element.current
    if (!view) return
    const hidden = { opacity: 0, transform: `translateY(${away * 40}%) scale(0.96)` }
    const timing = { duration: bar.animationMs, easing: 'cubic-bezier(0.2, 0, 0, 1)', fill: 'both' } as const
    bar.onStatus?.('opening')
    view.animate([hidden, { opacity: 1, transform: 'none' }], timing)
    // With 220 ms to move and 1500 ms to stay: open at 220, closing at 1720, closed at 1940.
    const opened = setTimeout(() => bar.onStatus?.('open'), bar.animationMs)
    const closing = setTimeout(() => {
      bar.onStatus?.('closing')
      view.animate([hidden], timing)
    }, bar.animationMs + bar.durationMs)
    const closed = setTimeout(() => messageBar.closed(bar), bar.durationMs + 2 * bar.animationMs)
    return () => {
      clearTimeout(opened)
      clearTimeout(closing)
      clearTimeout(closed)
    }
  }, [bar, away])

  const start = useRef<number | undefined>(undefined)
  return (
    <div
      ref={element}
      class={css.bar}
      data-position={bar.position}
      data-key="message_bar"
      role="status"
      style={{ margin: px(bar.margin), background: bar.backgroundColor, color: bar.colorText }}
      onPointerDown={(event) => {
        start.current = event.clientY
        // Moves and the release still come here when the finger leaves the bar.
        event.currentTarget.setPointerCapture(event.pointerId)
      }}
      onPointerMove={(event) => {
        if (start.current === undefined) return
        // Positive towards the edge. For a top bar a finger going from 100 to 70 gives -30 * -1 =
        // 30, over 24, so it goes; a pull the other way is cut to 0 and moves nothing.
        const way = (event.clientY - start.current) * away
        event.currentTarget.style.translate = `0 ${Math.max(0, way) * away}px`
        if (way <= farPx) return
        // Forgetting the start makes further moves do nothing and keeps the release from counting
        // as a tap.
        start.current = undefined
        const gone = event.currentTarget.animate([{ opacity: 0, translate: `0 ${away * 100}px` }], 140)
        gone.onfinish = () => messageBar.closed(bar)
      }}
      onPointerUp={(event) => {
        const isTap = start.current !== undefined && Math.abs(event.clientY - start.current) < slackPx
        start.current = undefined
        event.currentTarget.style.translate = ''
        if (isTap) tapBelow(event)
      }}
    >
      <p class={css.title}>{bar.title}</p>
      <p class={css.message}>{bar.message}</p>
    </div>
  )
}

/** Hands a tap on to what the message covers, such as the way back. */
function tapBelow({ currentTarget: bar, clientX, clientY }: TargetedPointerEvent<HTMLElement>): void {
  // Out of the way for the lookup alone, or elementFromPoint would find the bar itself.
  bar.style.pointerEvents = 'none'
  const below = document.elementFromPoint(clientX, clientY)
  bar.style.pointerEvents = ''
  // Unlike a finger's, this click would reach a disabled button.
  if (below?.closest(':disabled')) return
  below?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
}
