/*
 * Shows the people the user follows and the user's followers in two tabs. The logic holds one
 * paged list per tab, and the pane function looks up the list by tab, both for the paging and for
 * the rows. A row shows when the follow took place and has a button to follow or unfollow, and
 * tapping the row itself opens that person's space. Unfollowing asks for confirmation first, while
 * following happens at once.
 */
import { definePage } from '../../lib_base/routers/page_entry'
import { FollowRelationLogic } from '../../logic/social/follow_relation_logic'
import type { FollowRelationItem } from '../../model/social/follow_relation_models'
import { FollowRelationRouteArgs } from '../../model/social/follow_relation_route_args'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { ListTabsView } from '../common/list/list_tabs_view'
import { PagedListView } from '../common/list/paged_list_view'
import { PersonList } from '../common/social/person_list'
import { showSocialUnfollowConfirmDialog } from '../common/social/social_unfollow_confirm_dialog'
import { SocialUserRow } from '../common/social/social_user_row'
import css from './social_page.module.css'

export const followRelationPage = definePage({
  // The route's arguments are parsed here, so the logic gets the parsed result and not the raw
  // values.
  create: (route) => new FollowRelationLogic(FollowRelationRouteArgs.tryParse(route.args)),
  view: ({ logic }) => (
    <main class={css.page} data-key="follow_relation_page">
      <CommonAppBar
        appBarKey="follow_relation_app_bar"
        backButtonKey="follow_relation_back_button"
        title={<span data-key="follow_relation_page_title">关注与粉丝</span>}
      />
      <ListTabsView
        tabs={logic.tabs}
        labels={logic.labels}
        keyPrefix="follow_relation"
        pane={(tab) => (
          <PagedListView
            list={logic.tabs.lists[tab]}
            emptyMessage={tab === 'following' ? '暂无我关注的人' : '暂无我的粉丝'}
            dataKey={`follow_relation_easy_refresh_${tab}`}
          >
            {(scroller) => (
              <PersonList
                people={logic.tabs.lists[tab].items}
                scroller={scroller}
                keyPrefix="follow_relation"
                render={(item) => <Row logic={logic} item={item} />}
              />
            )}
          </PagedListView>
        )}
      />
    </main>
  ),
})

/**
 * The button can be pressed if the person is already followed or may be followed. So someone with
 * canFollow false can still be unfollowed, and the button is disabled just when both flags are
 * false. It shows as busy by the user's id, while the data keys use the record's id; the two must
 * not be swapped.
 */
function Row({ logic, item }: { readonly logic: FollowRelationLogic; readonly item: FollowRelationItem }) {
  const { id, following, canFollow, followedAtText } = item
  // Serves both directions, as the logic gets the item and works out the change from it. Following
  // calls it directly; for unfollowing it is handed to the dialog as the callback.
  const change = () => void logic.handleRelationAction(item)
  return (
    <SocialUserRow
      record={item}
      keyPrefix="follow_relation_item"
      detail={<time data-key={`follow_relation_item_time_${id}`}>{followedAtText}</time>}
      action={
        <button
          type="button"
          class={css.follow}
          data-following={following || undefined}
          data-ink=""
          data-key={`follow_relation_item_action_${id}`}
          aria-busy={logic.changingIds.has(item.user.userId)}
          disabled={!following && !canFollow}
          onClick={() => (following ? void showSocialUnfollowConfirmDialog(change) : change())}
        >
          {following ? '取消关注' : '关注'}
        </button>
      }
      onTap={() => void logic.openSpace(item)}
    />
  )
}
