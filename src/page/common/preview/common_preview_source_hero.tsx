import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'

const sources = new Map<string, HTMLElement>()

interface CommonPreviewSourceHeroProps {
  /** The same as the preview item's, and no other thumbnail's on the screen. Without one nothing flies. */
  readonly heroTag?: string
  /** The thumbnail: one element. */
  readonly children: ComponentChildren
}

/** The thumbnail that a picture flies from when it is opened, and back to. */
export function CommonPreviewSourceHero({ heroTag, children }: CommonPreviewSourceHeroProps) {
  const holder = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const element = holder.current
    if (heroTag === undefined || !element) return
    sources.set(heroTag, element)
    return () => {
      if (sources.get(heroTag) === element) sources.delete(heroTag)
    }
  }, [heroTag])
  return (
    <div ref={holder} style={{ display: 'contents' }}>
      {children}
    </div>
  )
}

/** The thumbnail of that tag, while there is one. */
export const findHeroSource = (heroTag: string | undefined): Element | undefined =>
  heroTag === undefined ? undefined : (sources.get(heroTag)?.firstElementChild ?? undefined)
