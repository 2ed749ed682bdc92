import { useLayoutEffect, useRef } from 'preact/hooks'
import { Barrier, dismiss, type HostProps } from './barrier'
import css from './route_host.module.css'

/**
 * A sheet lies at the end of a scroller that can be scrolled until the sheet is gone: so it follows the finger, and a
 * list in it hands the drag over when it is at its top, all by the browser's own scrolling.
 */
export function SheetHost({ route, children }: HostProps) {
  const isFixed = route.options.enableDrag === false || route.options.dismissible === false
  const list = useRef<HTMLDivElement>(null)
  const isHeld = useRef(false)
  const hold = (held: boolean) => () => {
    isHeld.current = held
  }
  // Whatever changes its size, as a keyboard does, may make the browser snap to the wrong end.
  useLayoutEffect(() => {
    const scroller = list.current!
    const resizes = new ResizeObserver(() => {
      if (!isHeld.current) scroller.scrollTop = 0
    })
    resizes.observe(scroller)
    resizes.observe(scroller.firstElementChild!)
    return () => resizes.disconnect()
  }, [])
  const follow = (event: Event) => {
    const scroller = event.currentTarget as HTMLElement
    if (!isHeld.current) {
      scroller.scrollTop = 0
      return
    }
    const place = scroller.firstElementChild as HTMLElement
    const gone = Math.min(1, -scroller.scrollTop / place.offsetHeight)
    const barrier = scroller.previousElementSibling as HTMLElement
    barrier.style.opacity = gone > 0 ? String(1 - gone) : ''
    if (gone <= 0.99) return
    dismiss(route)
    // A sheet that won't go comes back.
    if (route.isOpen) scroller.scrollTo({ top: 0, behavior: 'smooth' })
  }
  return (
    <>
      <div class={css.barrier} data-moves="" />
      <div
        ref={list}
        class={css.scroller}
        data-fixed={isFixed || undefined}
        onPointerDown={hold(true)}
        onPointerUp={hold(false)}
        onWheel={hold(true)}
        onScrollEnd={hold(false)}
        onScroll={follow}
      >
        <div class={css.sheetPlace}>
          <div class={css.sheetBody} data-moves="" data-lifts="">
            {children}
          </div>
        </div>
        <Barrier route={route} area={css.beside} />
      </div>
    </>
  )
}
