import type { ComponentChild } from 'preact'
import { useState } from 'preact/hooks'
import type { ListTabs } from '../../../lib_base/controller/list_tabs'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { CommonTextIndicator } from '../bars/common_text_indicator'
import css from './list_tabs_view.module.css'

interface ListTabsViewProps<Tab extends string> {
  readonly tabs: Pick<ListTabs<Tab, unknown>, 'current' | 'select'>
  /** In the order in which they stand. */
  readonly labels: Readonly<Record<Tab, string>>
  /** Such as "gift_record": the tabs are then found as "gift_record_tab_sent". */
  readonly keyPrefix: string
  /** In place of "gift_record_page_view". */
  readonly pagerKey?: string
  readonly paneKeys?: Readonly<Record<Tab, string>>
  readonly pane: (tab: Tab) => ComponentChild
}

const turnMs = 220

/** Lists side by side below their names. They turn with the finger and at a tap. */
export function ListTabsView<Tab extends string>(props: ListTabsViewProps<Tab>) {
  const { tabs, labels, keyPrefix, pagerKey = `${keyPrefix}_page_view`, paneKeys, pane } = props
  const names = Object.keys(labels) as Tab[]
  const [pages] = useState(
    () => new PageScroll(names.indexOf(tabs.current), { onTurn: (index) => void tabs.select(names[index]!) }),
  )
  return (
    <>
      <Tabs class={css.tabs} data-key={`${keyPrefix}_tab_bar`}>
        {names.map((tab, index) => (
          <Tab
            key={tab}
            class={css.tab}
            isSelected={tab === tabs.current}
            data-key={`${keyPrefix}_tab_${tab}`}
            onClick={() => {
              if (tab !== tabs.current) void tabs.select(tab)
              pages.goTo(index, turnMs)
            }}
          >
            <CommonTextIndicator
              text={labels[tab]}
              textKey={`${keyPrefix}_tab_text_${tab}`}
              indicatorKey={`${keyPrefix}_tab_indicator_${tab}`}
              gap={4}
              indicatorWidth={8}
              indicatorHeight={2}
              indicatorBackground="#23c562"
              selected={tab === tabs.current}
              animated
            />
          </Tab>
        ))}
      </Tabs>
      <SnapPager scroll={pages} class={css.panes} dataKey={pagerKey}>
        {names.map((tab) => (
          <section key={tab} class={css.pane} inert={tab !== tabs.current} data-key={paneKeys?.[tab]}>
            {pane(tab)}
          </section>
        ))}
      </SnapPager>
    </>
  )
}
