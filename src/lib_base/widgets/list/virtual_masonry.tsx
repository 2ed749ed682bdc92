import type { ComponentChild } from 'preact'
import { useCallback, useLayoutEffect, useRef, useState } from 'preact/hooks'
import { px } from '../../ext/px'
import { DrawnOnce } from './drawn_once'
import { useVirtualizer } from './use_virtualizer'
import css from './virtual_masonry.module.css'

interface MasonryItem {
  /** Unique in the list. */
  readonly id: string
}

export interface VirtualMasonryProps<Item extends MasonryItem> {
  readonly items: readonly Item[]
  readonly columns: number
  readonly rowGap: number
  readonly columnGap: number
  /** The element that scrolls. The masonry may stand anywhere in it. */
  readonly scroller: () => HTMLElement | null
  /** True while what scrolls isn't this list. */
  readonly isAside?: () => boolean
  /** Tells where an item begins in what scrolls; undefined for one that isn't there. */
  readonly placeRef?: (placeOf: (id: string) => number | undefined) => void
  /** About how high an item is at this width, until it has been drawn. */
  readonly estimateHeight: (item: Item, width: number) => number
  /** An item is drawn once. What changes in it must be reactive. */
  readonly render: (item: Item) => ComponentChild
  /** How many rows beyond the edges of the screen are kept ready; 3 when left out. */
  readonly rowsAhead?: number
  readonly dataKey?: string
}

/**
 * Items of any height in columns. Each goes where there is most room, and only those near the screen exist. With one
 * column it is a list, whose items may change places.
 */
export function VirtualMasonry<Item extends MasonryItem>(props: VirtualMasonryProps<Item>) {
  // An item keeps its column, also when others go. Unless the new ones stand at the end, all are given out anew.
  const laid = useRef({ items: props.items, times: 0 })
  if (props.columns > 1 && !goesOn(laid.current.items, props.items)) laid.current.times++
  laid.current.items = props.items
  return <Columns key={laid.current.times} {...props} />
}

function goesOn(before: readonly MasonryItem[], now: readonly MasonryItem[]): boolean {
  if (before === now) return true
  const ids = new Set(now.map(({ id }) => id))
  const left = before.filter(({ id }) => ids.has(id))
  return left.length > 0 && left.every(({ id }, index) => id === now[index]?.id)
}

/** Where an element begins in the list around it, wherever that stands now. */
function topIn(list: HTMLElement | null, element: HTMLElement | null): number {
  let top = 0
  for (let each = element; each && list?.contains(each); each = each.offsetParent as HTMLElement | null)
    top += each.offsetTop
  return top
}

function Columns<Item extends MasonryItem>(props: VirtualMasonryProps<Item>) {
  const { items, columns, rowGap, columnGap, estimateHeight, rowsAhead = 3 } = props
  const box = useRef<HTMLDivElement>(null)
  const [{ top, width }, setPlace] = useState({ top: 0, width: 0 })
  // In whole pixels, so that nothing in an item is off by half a pixel.
  const columnWidth = Math.floor((width - columnGap * (columns - 1)) / columns)
  const leftOf = (column: number) => (columns > 1 ? ((width - columnWidth) / (columns - 1)) * column : 0)
  // A new function at each drawing would make it measure the whole list anew, at every step of a scroll.
  const getItemKey = useCallback((index: number) => items[index]?.id ?? index, [items])
  const virtualizer = useVirtualizer({
    count: items.length,
    lanes: columns,
    laneAssignmentMode: 'measured',
    gap: rowGap,
    overscan: rowsAhead,
    scrollMargin: top,
    getScrollElement: props.scroller,
    isAside: props.isAside,
    getItemKey,
    estimateSize: (index) => (items[index] ? estimateHeight(items[index], columnWidth) : 0),
  })
  const measure = () => {
    const now = { top: topIn(props.scroller(), box.current), width: box.current?.offsetWidth ?? 0 }
    setPlace((place) => (now.top === place.top && now.width === place.width ? place : now))
  }
  useLayoutEffect(measure)
  useLayoutEffect(() => {
    const sizes = new ResizeObserver(measure)
    sizes.observe(box.current!)
    return () => sizes.disconnect()
  }, [])
  props.placeRef?.((id) => virtualizer.measurementsCache[items.findIndex((item) => item.id === id)]?.start)
  return (
    <div
      ref={box}
      class={css.masonry}
      data-key={props.dataKey}
      style={{ height: px(virtualizer.getTotalSize()) }}
    >
      {width > 0 &&
        virtualizer.getVirtualItems().map(({ index, key, lane, start }) => {
          const item = items[index]
          return (
            item && (
              <div
                key={String(key)}
                ref={virtualizer.measureElement}
                class={css.item}
                data-index={index}
                style={{
                  width: px(columnWidth),
                  transform: `translate(${leftOf(lane)}px, ${start - top}px)`,
                }}
              >
                <DrawnOnce of={[item]} render={() => props.render(item)} />
              </div>
            )
          )
        })}
    </div>
  )
}
