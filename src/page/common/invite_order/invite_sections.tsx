import type { ComponentChild } from 'preact'
import { useState } from 'preact/hooks'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { CommonTextIndicator } from '../bars/common_text_indicator'
import css from './invite_sections.module.css'

export type InviteSection = 'ongoing' | 'completed'

const sections: readonly InviteSection[] = ['ongoing', 'completed']
const labels = { ongoing: '进行中的约单', completed: '已完成的约单' }

interface InviteSectionsProps {
  /** Its parts are found by this and their name: "home_order" gives "home_order_tab_ongoing". */
  readonly keyPrefix: string
  readonly onShow?: (section: InviteSection) => void
  readonly render: (section: InviteSection) => ComponentChild
}

/** Open orders and finished ones, side by side. */
export function InviteSections({ keyPrefix, onShow, render }: InviteSectionsProps) {
  const [shown, setShown] = useState<InviteSection>('ongoing')
  const show = (section: InviteSection) => {
    setShown(section)
    onShow?.(section)
  }
  const [pages] = useState(() => new PageScroll(0, { onTurn: (at) => show(sections[at] ?? 'ongoing') }))
  return (
    <>
      <Tabs class={css.tabs} data-key={`${keyPrefix}_tab_bar`}>
        {sections.map((section, at) => (
          <Tab
            key={section}
            class={css.tab}
            isSelected={section === shown}
            data-key={`${keyPrefix}_tab_${section}`}
            onClick={() => {
              if (section !== shown) show(section)
              pages.goTo(at, 220)
            }}
          >
            <CommonTextIndicator
              text={labels[section]}
              indicatorKey={`${keyPrefix}_tab_indicator_${labels[section]}`}
              gap={3}
              indicatorWidth={20}
              indicatorHeight={3}
              indicatorBackground="var(--brand-gradient)"
              selected={section === shown}
              animated
            />
          </Tab>
        ))}
      </Tabs>
      <SnapPager scroll={pages} class={css.panes} dataKey={`${keyPrefix}_page_view`}>
        {sections.map(render)}
      </SnapPager>
    </>
  )
}
