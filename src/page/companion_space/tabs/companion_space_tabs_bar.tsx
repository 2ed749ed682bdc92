import type { ReadonlySignal } from '@preact/signals'
import type { RefObject } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { px } from '../../../lib_base/ext/px'
import { charactersOf } from '../../../lib_base/util/characters'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { CompanionSpaceBackButton } from '../pieces/space_pieces'
import css from './companion_space_tabs_bar.module.css'

interface SpaceTabItem {
  readonly key: string
  readonly label: string
  /** Skills have tabs as wide as their names. */
  readonly isSkill?: boolean
}

interface CompanionSpaceTabsBarProps {
  readonly barRef: RefObject<HTMLDivElement | null>
  readonly tabs: readonly SpaceTabItem[]
  readonly selectedIndex: ReadonlySignal<number>
  /** At the top of the screen it has the way back. */
  readonly isPinned: ReadonlySignal<boolean>
  readonly onTap: (index: number) => void
  readonly onBack: () => void
}

function widthOf({ label, isSkill }: SpaceTabItem): number {
  const count = charactersOf(label).length
  if (!isSkill) return 58
  if (count <= 4) return 74
  return count <= 7 ? 104 : 132
}

export function CompanionSpaceTabsBar({ tabs, ...props }: CompanionSpaceTabsBarProps) {
  const [selectedIndex, isPinned] = [props.selectedIndex.value, props.isPinned.value]
  const row = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const tab = row.current?.children[selectedIndex] as HTMLElement | undefined
    if (!row.current || !tab) return
    const left = tab.offsetLeft - row.current.offsetLeft - (row.current.clientWidth - tab.offsetWidth) / 2
    row.current.scrollTo({ left, behavior: 'smooth' })
  }, [selectedIndex])
  return (
    <div ref={props.barRef} class={css.bar} data-pinned={isPinned || undefined}>
      <div class={css.back} inert={!isPinned}>
        <CompanionSpaceBackButton onTap={props.onBack} />
      </div>
      <Tabs ref={row} class={css.tabs}>
        {tabs.map((tab, index) => (
          <Tab
            key={tab.key}
            class={css.tab}
            isSelected={index === selectedIndex}
            data-key={tab.key}
            style={{ width: px(widthOf(tab)) }}
            onClick={() => props.onTap(index)}
          >
            <span>{tab.label}</span>
            <i />
          </Tab>
        ))}
      </Tabs>
    </div>
  )
}
