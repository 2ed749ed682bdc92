import {
  elementScroll,
  observeElementOffset,
  observeElementRect,
  Virtualizer,
  type VirtualizerOptions,
} from '@tanstack/virtual-core'
import { useLayoutEffect, useState } from 'preact/hooks'

interface Options
  extends Omit<
    VirtualizerOptions<HTMLElement, HTMLElement>,
    'observeElementRect' | 'observeElementOffset' | 'scrollToFn' | 'onChange'
  > {
  /** True while what scrolls isn't this list. */
  readonly isAside?: () => boolean
}

/** Tells a long list which of its rows are near enough to be drawn, and where. */
export function useVirtualizer({
  isAside = () => false,
  ...options
}: Options): Virtualizer<HTMLElement, HTMLElement> {
  const [, redraw] = useState({})
  const all: VirtualizerOptions<HTMLElement, HTMLElement> = {
    ...options,
    observeElementRect,
    observeElementOffset: (list, tell) => {
      // A list that comes while another one scrolls counts as standing at its top.
      if (isAside()) tell(0, false)
      return observeElementOffset(list, (offset, isScrolling) => {
        if (!isAside()) tell(offset, isScrolling)
      })
    },
    // While another list scrolls, the measuring of this one's rows must not move it.
    scrollToFn: (...place) => {
      if (!isAside()) elementScroll(...place)
    },
    onChange: () => redraw({}),
  }
  const [virtualizer] = useState(() => new Virtualizer(all))
  virtualizer.setOptions(all)
  useLayoutEffect(() => virtualizer._didMount(), [virtualizer])
  useLayoutEffect(() => virtualizer._willUpdate())
  return virtualizer
}
