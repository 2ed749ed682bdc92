import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { px } from '../../ext/px'
import css from './wheel.module.css'

export interface WheelProps<Item> {
  readonly items: readonly Item[]
  /** The index of the item in the middle. */
  readonly selected: number
  readonly labelOf?: (item: Item) => ComponentChild
  /** Stands beside the number in the middle row. */
  readonly unit?: string
  /** For who can't see what the wheel is for. */
  readonly label?: string
  readonly rowHeight?: number
  readonly height?: number
  /** The font size of the row in the middle. */
  readonly fontSize?: number
  /** The item in the middle, while the wheel turns; at once for a tapped one. */
  readonly onTurn: (index: number) => void
  readonly onRest?: () => void
  readonly dataKey?: string
  readonly itemKey?: (item: Item) => string
}

/** A wheel of choices. The browser turns it and lets it snap, so it runs smoothly under the thumb. */
export function Wheel<Item>(props: WheelProps<Item>) {
  const { items, selected, labelOf = String, unit, rowHeight = 50, height = 250, fontSize = 22 } = props
  const list = useRef<HTMLDivElement>(null)
  /** Where the wheel turns by itself after a tap. What passes by meanwhile isn't chosen. */
  const goal = useRef<number | undefined>(undefined)
  const [middle, setMiddle] = useState(selected)
  const shown = () => Math.round((list.current?.scrollTop ?? 0) / rowHeight)
  // The wheel stands elsewhere only when its item is gone, such as the 31st in a shorter month.
  useLayoutEffect(() => {
    if (list.current && goal.current === undefined && shown() !== selected) {
      list.current.scrollTop = selected * rowHeight
    }
    setMiddle(selected)
  }, [selected, items.length])
  const choose = (index: number) => {
    if (index === middle) return
    setMiddle(index)
    props.onTurn(index)
  }
  const turn = () => {
    if (goal.current === undefined) choose(Math.max(0, Math.min(shown(), items.length - 1)))
  }
  const letGo = () => {
    goal.current = undefined
  }
  const goTo = (index: number) => {
    goal.current = index
    choose(index)
    list.current?.scrollTo({ top: index * rowHeight, behavior: 'smooth' })
  }
  return (
    <div class={css.wheel} style={{ '--height': px(height), '--row': px(rowHeight), fontSize: px(fontSize) }}>
      <div
        ref={list}
        class={css.list}
        data-key={props.dataKey}
        role="listbox"
        aria-label={props.label ?? unit}
        tabIndex={0}
        onPointerDown={letGo}
        onWheel={letGo}
        onScroll={turn}
        onScrollEnd={() => {
          letGo()
          turn()
          props.onRest?.()
        }}
      >
        {items.map((item, index) => (
          <div
            key={index}
            class={css.row}
            data-key={props.itemKey?.(item)}
            role="option"
            aria-selected={index === middle}
            onClick={() => goTo(index)}
          >
            <div class={css.item}>{labelOf(item)}</div>
          </div>
        ))}
      </div>
      {unit && (
        <span class={css.unit} style={{ '--digits': `${items.at(-1)}`.length }} aria-hidden="true">
          <small>{unit}</small>
        </span>
      )}
    </div>
  )
}

/** Wheels side by side, with a band behind them that marks what is chosen. */
export const Wheels = ({ children }: { readonly children: ComponentChild }) => (
  <div class={css.wheels}>{children}</div>
)
