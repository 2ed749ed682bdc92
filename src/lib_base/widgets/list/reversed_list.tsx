import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { ReversedListController } from '../../controller/reversed_list_controller'
import { DrawnOnce } from './drawn_once'
import { newRows } from './new_rows'
import css from './reversed_list.module.css'
import { ReversedScroll } from './reversed_scroll'

export interface ReversedListProps<Row> {
  readonly controller: ReversedListController
  /** The newest row last. */
  readonly rows: readonly Row[]
  readonly keyOf: (row: Row) => string
  /** A row is drawn again when it or the one before it is another. What else changes in it must be reactive. */
  readonly render: (row: Row, previous: Row | undefined) => ComponentChild
  /** Above the oldest row. */
  readonly header?: ComponentChild
  /** A list that is shorter than its room begins at the top of it, not at the lower end. */
  readonly startsAtTop?: boolean
  /** Who is this near to the end still follows it, in pixels. */
  readonly nearEnd?: number
  /** Loads older rows when the reader comes near the oldest one; not again before it is done. */
  readonly onReachTop?: () => unknown
  /** How near that is, in pixels. */
  readonly loadAhead?: number
  /** The reader begins to drag the list. */
  readonly onDrag?: () => void
  /** Padding and --row-gap belong here. */
  readonly class?: string
  readonly dataKey?: string
}

/**
 * A list that stands at its lower end, as a chat does: it follows its newest row. Who has gone up to read stays at the
 * same words, whatever comes in, grows or is put in front.
 */
export function ReversedList<Row>(props: ReversedListProps<Row>) {
  const { controller, rows, keyOf } = props
  const list = useRef<HTMLDivElement>(null)
  const [scroll] = useState(() => new ReversedScroll(controller))
  scroll.options = props
  useLayoutEffect(() => scroll.attach(list.current!), [scroll])

  const last = useRef<readonly Row[]>([])
  useLayoutEffect(() => {
    scroll.rowsCame(newRows(last.current.map(keyOf), rows.map(keyOf)))
    last.current = rows
  }, [rows])

  return (
    <div ref={list} class={[css.list, props.class].filter(Boolean).join(' ')} data-key={props.dataKey}>
      <div class={css.body} data-top={props.startsAtTop || undefined}>
        {props.header}
        {rows.map((row, at) => (
          <div key={keyOf(row)} class={css.row}>
            <DrawnOnce of={[row, rows[at - 1]]} render={() => props.render(row, rows[at - 1])} />
          </div>
        ))}
      </div>
    </div>
  )
}
