import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import css from './wheel.module.css'

const rowHeight = 50

interface WheelProps {
  readonly dataKey: string
  readonly values: readonly number[]
  readonly selected: number
  readonly unit: string
  /** The value in the middle, while the wheel turns. */
  readonly onTurn: (value: number) => void
  readonly onRest: () => void
}

/** A wheel of numbers. The browser turns it and lets it snap, so it runs smoothly under the thumb. */
export function Wheel({ dataKey, values, selected, unit, onTurn, onRest }: WheelProps) {
  const list = useRef<HTMLDivElement>(null)
  const at = values.indexOf(selected)
  const [middle, setMiddle] = useState(at)
  const shown = () => Math.round((list.current?.scrollTop ?? 0) / rowHeight)
  // Moves by itself only when its value had to give way.
  useLayoutEffect(() => {
    if (list.current && shown() !== at) list.current.scrollTop = at * rowHeight
    setMiddle(at)
  }, [at, values.length])
  const turn = () => {
    const index = Math.max(0, Math.min(shown(), values.length - 1))
    if (index === middle) return
    setMiddle(index)
    onTurn(values[index] ?? selected)
  }
  return (
    <div class={css.wheel}>
      <div
        ref={list}
        class={css.list}
        data-key={dataKey}
        role="listbox"
        aria-label={unit}
        tabIndex={0}
        onScroll={turn}
        onScrollEnd={onRest}
      >
        {values.map((value, index) => (
          <div
            key={value}
            class={css.row}
            role="option"
            aria-selected={index === middle}
            onClick={() => list.current?.scrollTo({ top: index * rowHeight, behavior: 'smooth' })}
          >
            {value}
          </div>
        ))}
      </div>
      <span class={css.unit} aria-hidden="true">
        {unit}
      </span>
    </div>
  )
}
