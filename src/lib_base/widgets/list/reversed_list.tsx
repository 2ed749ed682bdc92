import { untracked } from '@preact/signals'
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
  const [, redraw] = useState({})
  const [scroll] = useState(() => new ReversedScroll(controller, () => redraw({})))
  scroll.options = props
  useLayoutEffect(() => scroll.attach(list.current!), [scroll])

  const last = useRef<readonly Row[]>([])
  const came = last.current === rows ? 0 : newRows(last.current.map(keyOf), rows.map(keyOf))
  if (last.current !== rows) untracked(() => scroll.rowsCome(rows.length, came))
  useLayoutEffect(() => {
    scroll.rowsCame(came)
    last.current = rows
  }, [rows])
  const first = Math.max(0, rows.length - scroll.drawn.count)

  return (
    <div ref={list} class={[css.list, props.class].filter(Boolean).join(' ')} data-key={props.dataKey}>
      <div class={css.body} data-top={props.startsAtTop || undefined}>
        {first === 0 && props.header}
        {rows.slice(first).map((row, at) => {
          const previous = rows[first + at - 1]
          return (
            <div key={keyOf(row)} class={css.row}>
              <DrawnOnce of={[row, previous]} render={() => props.render(row, previous)} />
            </div>
          )
        })}
      </div>
    </div>
  )
}
