import type { ComponentChild } from 'preact'
import { useEffect, useRef, useState } from 'preact/hooks'
import { picturesLoaded } from '../../../platform/image_cache/pictures_loaded'
import css from './carousel.module.css'

export interface CarouselProps {
  /** They stay the same as long as the carousel lives. Two or more go round. */
  readonly slides: readonly ComponentChild[]
  /** How long a slide shows before the next one comes by itself. */
  readonly intervalMs: number
  /** Whether it may turn by itself now. What it reads is followed. */
  readonly mayTurn: () => boolean
  readonly onSelect: (index: number) => void
  readonly dataKey?: string
}

/**
 * Slides side by side, one at a time, moved by the finger or by themselves. The first is there at once; the others, and
 * what moves them, come when all pictures in sight are there, or with a touch.
 */
export function Carousel({ slides, dataKey, ...props }: CarouselProps) {
  const root = useRef<HTMLDivElement>(null)
  const [isWhole, setWhole] = useState(slides.length < 2)
  useEffect(() => {
    let isCurrent = true
    if (!isWhole) void picturesLoaded().then(() => isCurrent && setWhole(true))
    return () => {
      isCurrent = false
    }
  }, [])
  useEffect(() => {
    if (!isWhole || slides.length < 2) return
    let end: (() => void) | undefined = () => {}
    const move = ({ moveCarousel }: typeof import('./carousel_motion')) => {
      if (end && root.current) end = moveCarousel(root.current, props)
    }
    // Without a line the first slide stays, and the next touch tries again.
    import('./carousel_motion').then(move, () => setWhole(false))
    return () => {
      end?.()
      end = undefined
    }
  }, [isWhole])
  return (
    <div ref={root} class={css.carousel} data-key={dataKey} onPointerDown={() => setWhole(true)}>
      <div class={css.slides}>
        {slides.map((slide, index) => (
          <div key={index} class={css.slide}>
            {(index === 0 || isWhole) && slide}
          </div>
        ))}
      </div>
    </div>
  )
}
