/** How long nothing moves after a scroll. */
const pauseMs = 120

/** Tells of a scroll's end in browsers that don't do so: Safari before 26.2, Chromium before 114. */
export function tellScrollEnds(): void {
  if ('onscrollend' in window) return
  const waiting = new WeakMap<EventTarget, ReturnType<typeof setTimeout>>()
  let isTouched = false
  const waitFor = (scroller: EventTarget) => {
    clearTimeout(waiting.get(scroller))
    const end = () => (isTouched ? waitFor(scroller) : scroller.dispatchEvent(new Event('scrollend')))
    waiting.set(scroller, setTimeout(end, pauseMs))
  }
  const passive = { capture: true, passive: true }
  const touch = ({ touches }: Event & Partial<TouchEvent>) => {
    isTouched = touches!.length > 0
  }
  addEventListener('scroll', ({ target }) => waitFor(target!), passive)
  addEventListener(
    'touchstart',
    (event) => {
      touch(event)
      // What is touched may be gone before the finger, and then nobody else hears of its end.
      for (const type of ['touchend', 'touchcancel']) event.target!.addEventListener(type, touch, passive)
    },
    passive,
  )
}
