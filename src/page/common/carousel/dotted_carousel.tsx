import { useState } from 'preact/hooks'
import { Carousel, type CarouselProps } from '../../../lib_base/widgets/carousel/carousel'
import css from './dotted_carousel.module.css'

interface DottedCarouselProps extends Omit<CarouselProps, 'onSelect' | 'intervalMs'> {
  /** Each dot is found by this and its slide's index. */
  readonly dotKey: string
}

/** Pictures that take turns, and dots that tell which one shows. Other pictures take another `key`. */
export function DottedCarousel({ dotKey, ...props }: DottedCarouselProps) {
  const [current, setCurrent] = useState(0)
  return (
    <div class={css.box}>
      <Carousel {...props} intervalMs={3000} onSelect={setCurrent} />
      {props.slides.length > 1 && (
        <span class={css.dots}>
          {props.slides.map((_, index) => (
            <i key={index} data-key={`${dotKey}_${index}`} data-current={index === current || undefined} />
          ))}
        </span>
      )}
    </div>
  )
}
