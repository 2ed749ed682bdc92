import { useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { GiftRecordLogic } from '../../../logic/gift/gift_record_logic'
import type { GiftRecordTab } from '../../../model/gift/gift_record_route_args'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { CommonTextIndicator } from '../../common/bars/common_text_indicator'
import { PagedMonthList } from '../../common/list/paged_month_list'
import { GiftRecordListItem } from './gift_record_list_item'
import css from './gift_record_page.module.css'

interface GiftRecordPageProps {
  readonly logic: GiftRecordLogic
}

export const giftRecordPage = definePage<GiftRecordLogic>({
  create: (route) => new GiftRecordLogic(route.args),
  view: GiftRecordPage,
})

const tabs: readonly GiftRecordTab[] = ['sent', 'received']
const labels = { sent: '我送出的礼物', received: '我收到的礼物' }
const turnMs = 220

function GiftRecordPage({ logic }: GiftRecordPageProps) {
  const [pages] = useState(
    () =>
      new PageScroll(tabs.indexOf(logic.tab), {
        onTurn: (index) => logic.selectTab(tabs[index] ?? 'sent'),
      }),
  )
  return (
    <main class={css.page} data-key="gift_record_page">
      <CommonAppBar
        appBarKey="gift_record_app_bar"
        backButtonKey="gift_record_back_button"
        title={<span data-key="gift_record_page_title">礼物</span>}
      />
      <nav class={css.tabs} role="tablist" data-key="gift_record_tab_bar">
        {tabs.map((tab, index) => (
          <button
            key={tab}
            type="button"
            class={css.tab}
            role="tab"
            aria-selected={tab === logic.tab}
            data-key={`gift_record_tab_${tab}`}
            onClick={() => {
              logic.selectTab(tab)
              pages.goTo(index, turnMs)
            }}
          >
            <CommonTextIndicator
              text={labels[tab]}
              indicatorKey={`gift_record_tab_indicator_${tab}`}
              gap={4}
              indicatorWidth={8}
              indicatorHeight={2}
              indicatorBackground="#23c562"
              selected={tab === logic.tab}
              animated
            />
          </button>
        ))}
      </nav>
      <SnapPager scroll={pages} class={css.panes} dataKey="gift_record_page_view">
        {tabs.map((tab) => (
          <Pane key={tab} logic={logic} tab={tab} />
        ))}
      </SnapPager>
    </main>
  )
}

const Pane = ({ logic, tab }: GiftRecordPageProps & { readonly tab: GiftRecordTab }) => (
  <section class={css.pane}>
    <PagedMonthList
      list={logic.lists[tab]}
      emptyMessage={tab === 'sent' ? '暂无送礼记录' : '暂无收礼记录'}
      dataKey={`gift_record_easy_refresh_${tab}`}
      keyPrefix="gift_record"
      itemHeight={90}
      render={(record) => <GiftRecordListItem record={record} tab={tab} />}
    />
  </section>
)
