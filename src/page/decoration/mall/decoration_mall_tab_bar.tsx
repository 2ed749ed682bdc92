/*
 * Draws the tab labels and a mark that slides between them, following the position of the pages.
 * Reading the `place` signal during render redraws the bar with each move, while a tap only
 * reports its index.
 */
import type { ReadonlySignal } from '@preact/signals'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import type { DecorationMallTabItem } from '../../../model/decoration/decoration_mall_tabs'
import css from './decoration_mall_tab_bar.module.css'

interface DecorationMallTabBarProps {
  readonly tabs: readonly DecorationMallTabItem[]
  /** Where the pages stand: 1.5 is half way from the second to the third. */
  readonly place: ReadonlySignal<number>
  readonly onTap: (index: number) => void
}

/** Its labels grow and its bar moves with the finger that turns the pages. */
export function DecorationMallTabBar({ tabs, place, onTap }: DecorationMallTabBarProps) {
  const row = useRef<HTMLDivElement>(null)
  const [middles, setMiddles] = useState<readonly number[]>([])
  useLayoutEffect(() => {
    // The mark is a child of the row as well, after the tabs. Cutting at `tabs.length` keeps it
    // out of the measuring.
    const labels = [...(row.current?.children ?? [])].slice(0, tabs.length) as HTMLElement[]
    setMiddles(labels.map(({ offsetLeft, offsetWidth }) => offsetLeft + offsetWidth / 2))
  }, [tabs])
  // Keeps the position among the tabs: with four of them, 3.2 becomes 3.
  const at = Math.min(tabs.length - 1, Math.max(0, place.value))
  // With middles at 40, 120 and 200, a position of 1.25 puts the mark at 120 + 80 × 0.25 = 140.
  // Before the first measuring both ends are 0.
  const [before = 0, after = before] = [middles[Math.floor(at)], middles[Math.ceil(at)]]
  return (
    <Tabs ref={row} class={css.bar} data-key="decoration_tab_bar">
      {tabs.map(({ label, type }, index) => {
        // Falls from 1 on the tab itself to 0 one whole tab away. At 1.25 the second tab has 0.75
        // and counts as selected, the third 0.25; at exactly 1.5 neither is above 0.5.
        const emphasis = Math.max(0, 1 - Math.abs(at - index))
        return (
          <Tab
            key={type}
            class={css.tab}
            isSelected={emphasis > 0.5}
            data-key={`decoration_tab_${label}`}
            onClick={() => onTap(index)}
          >
            <span
              style={{ transform: `scale(${(12 + 2 * emphasis) / 14})`, opacity: 0.62 + 0.38 * emphasis }}
            >
              {label}
            </span>
          </Tab>
        )
      })}
      <i class={css.mark} style={{ transform: `translateX(${before + (after - before) * (at % 1)}px)` }} />
    </Tabs>
  )
}
