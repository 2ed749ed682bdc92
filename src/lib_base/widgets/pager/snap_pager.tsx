/*
 * Draws the box that holds the pages and ties it to a `PageScroll`, which does the moving.
 */
import type { ComponentChildren, RefObject } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { PageScroll } from './page_scroll'
import css from './snap_pager.module.css'

interface SnapPagerProps {
  readonly scroll: PageScroll
  /** An element a page. */
  readonly children: ComponentChildren
  readonly boxRef?: RefObject<HTMLDivElement | null>
  readonly class?: string
  readonly dataKey?: string
}

/** Pages side by side that turn with the finger. */
export function SnapPager({ scroll, children, dataKey, ...props }: SnapPagerProps) {
  const ownBox = useRef<HTMLDivElement>(null)
  const box = props.boxRef ?? ownBox
  // A layout effect runs before the browser paints, so the pages stand at `scroll.index` from the
  // start. What `attach` returns ends the listening at unmount or when another `scroll` comes.
  useLayoutEffect(() => (box.current ? scroll.attach(box.current) : undefined), [scroll])
  return (
    <div ref={box} class={[css.pager, props.class].filter(Boolean).join(' ')} data-key={dataKey}>
      {children}
    </div>
  )
}
