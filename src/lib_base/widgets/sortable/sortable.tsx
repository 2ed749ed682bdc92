import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { DragSort, type SortOptions } from './drag_sort'
import css from './sortable.module.css'

export interface SortableProps extends Pick<SortOptions, 'layout' | 'onSort'> {
  readonly holdMs?: number
  readonly disabled?: boolean
  readonly class?: string
  readonly dataKey?: string
  readonly children: ComponentChild
}

/**
 * Items that are sorted by a long press and a drag. Each one that takes part carries `data-sort` with its index:
 *
 *   <Sortable layout="grid" onSort={(from, to) => logic.reorder(from, to)}>
 *     {photos.map((photo, index) => <Photo key={photo.id} data-sort={index} photo={photo} />)}
 *   </Sortable>
 *
 * Styles find the dragged copy in [data-sort-copy], the item that it left as [data-sort-left] and, in a grid, the one
 * whose place it would take as [data-sort-target].
 */
export function Sortable({ layout, onSort, holdMs, disabled = false, ...props }: SortableProps) {
  const area = useRef<HTMLDivElement>(null)
  const [sort] = useState(() => new DragSort())
  sort.options = { layout, onSort, disabled, holdMs: holdMs ?? (layout === 'grid' ? 180 : 500) }
  useLayoutEffect(() => sort.attach(area.current!), [sort])
  useLayoutEffect(() => sort.check())
  return (
    <div
      ref={area}
      class={[css.area, props.class].filter(Boolean).join(' ')}
      data-layout={layout}
      data-key={props.dataKey}
    >
      {props.children}
    </div>
  )
}
