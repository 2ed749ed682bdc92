/*
 * Shows visit records in tabs, one paged list for each. The logic supplies the tabs, their labels
 * and the lists, and the pane function uses the tab to pick the list that feeds both the paging
 * and the rows. A row adds a line of text that depends on the tab as well as the record, and
 * tapping it opens that person's space through the logic.
 */
import { definePage } from '../../lib_base/routers/page_entry'
import { VisitRecordLogic } from '../../logic/social/visit_record_logic'
import { VisitRecordRouteArgs } from '../../model/social/visit_record_route_args'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { ListTabsView } from '../common/list/list_tabs_view'
import { PagedListView } from '../common/list/paged_list_view'
import { PersonList } from '../common/social/person_list'
import { SocialUserRow } from '../common/social/social_user_row'
import css from './social_page.module.css'

export const visitRecordPage = definePage({
  // Raw route arguments are parsed before the logic sees them, so it is built from the parsed
  // result.
  create: (route) => new VisitRecordLogic(VisitRecordRouteArgs.tryParse(route.args)),
  // The empty message is 暂无 followed by the tab's label, so changing a label changes that message
  // too and both must read well together. Lists and labels are looked up by the same tab value,
  // which means a new tab needs an entry in both.
  view: ({ logic }) => (
    <main class={css.page} data-key="visit_record_page">
      <CommonAppBar
        appBarKey="visit_record_app_bar"
        backButtonKey="visit_record_back_button"
        title={<span data-key="visit_record_page_title">访问记录</span>}
      />
      <ListTabsView
        tabs={logic.tabs}
        labels={logic.labels}
        keyPrefix="visit_record"
        pane={(tab) => (
          <PagedListView
            list={logic.tabs.lists[tab]}
            emptyMessage={`暂无${logic.labels[tab]}`}
            dataKey={`visit_record_easy_refresh_${tab}`}
          >
            {(scroller) => (
              <PersonList
                people={logic.tabs.lists[tab].items}
                scroller={scroller}
                keyPrefix="visit_record"
                render={(record) => (
                  <SocialUserRow
                    record={record}
                    keyPrefix="visit_record_item"
                    detail={
                      <span data-key={`visit_record_item_action_${record.id}`}>
                        {logic.actionTextOf(tab, record)}
                      </span>
                    }
                    onTap={() => void logic.openSpace(record)}
                  />
                )}
              />
            )}
          </PagedListView>
        )}
      />
    </main>
  ),
})
