import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'

export const turnMs = 220

/**
 * Pages side by side that go where the selection goes. Who turns them with the finger selects, as soon as the next one
 * shows more than the last.
 */
export function useFollowedPage(
  index: number,
  {
    isSeen = true,
    onSelect,
  }: { readonly isSeen?: boolean; readonly onSelect?: (index: number) => void } = {},
): PageScroll {
  const select = useRef(onSelect)
  select.current = isSeen ? onSelect : undefined
  const [pages] = useState(() => {
    const pages: PageScroll = new PageScroll(index, { onMove: () => select.current?.(pages.nearest) })
    return pages
  })
  useLayoutEffect(() => {
    if (pages.nearest !== index) pages.goTo(index, isSeen ? turnMs : 0)
  }, [index, isSeen])
  return pages
}
