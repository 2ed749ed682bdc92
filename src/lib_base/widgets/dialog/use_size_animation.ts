import { useLayoutEffect, useRef } from 'preact/hooks'

/** Lets a sheet that changes its height glide to the new one, its lower edge in place. */
export function useSizeAnimation(durationMs: number | undefined) {
  const element = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const sheet = element.current
    if (!durationMs || !sheet || matchMedia('(prefers-reduced-motion: reduce)').matches) return
    let height = sheet.offsetHeight
    const observer = new ResizeObserver(() => {
      const change = sheet.offsetHeight - height
      height = sheet.offsetHeight
      if (change === 0) return
      sheet.animate([{ transform: `translateY(${change}px)` }, { transform: 'none' }], {
        duration: durationMs,
        easing: 'cubic-bezier(0.215, 0.61, 0.355, 1)',
        composite: 'accumulate',
      })
    })
    observer.observe(sheet)
    return () => observer.disconnect()
  }, [durationMs])
  return element
}
