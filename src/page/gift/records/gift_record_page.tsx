/*
 * Shows the user's gift records in two tabs, one for gifts sent and one for gifts received. The
 * logic is made from the route's arguments, and the view takes only `tabs` from it. The tab key,
 * `sent` or `received`, picks the list, the empty text and the way a record is drawn, so these
 * three agree within a pane.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import { GiftRecordLogic } from '../../../logic/gift/gift_record_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { ListTabsView } from '../../common/list/list_tabs_view'
import { PagedMonthList } from '../../common/list/paged_month_list'
import { GiftRecordListItem } from './gift_record_list_item'
import css from './gift_record_page.module.css'

export const giftRecordPage = definePage({
  create: (route) => new GiftRecordLogic(route.args),
  // The tab key also ends the list's data key, which keeps the two panes apart: `sent` gives
  // `gift_record_easy_refresh_sent`.
  view: ({ logic: { tabs } }) => (
    <main class={css.page} data-key="gift_record_page">
      <CommonAppBar
        appBarKey="gift_record_app_bar"
        backButtonKey="gift_record_back_button"
        backButtonBackgroundColor="#fff"
        title={<span data-key="gift_record_page_title">礼物</span>}
      />
      <ListTabsView
        tabs={tabs}
        labels={{ sent: '我送出的礼物', received: '我收到的礼物' }}
        keyPrefix="gift_record"
        pane={(tab) => (
          <PagedMonthList
            list={tabs.lists[tab]}
            emptyMessage={tab === 'sent' ? '暂无送礼记录' : '暂无收礼记录'}
            dataKey={`gift_record_easy_refresh_${tab}`}
            keyPrefix="gift_record"
            cardKey="gift_record_group_card"
            itemHeight={90}
            render={(record) => <GiftRecordListItem record={record} tab={tab} />}
          />
        )}
      />
    </main>
  ),
})
