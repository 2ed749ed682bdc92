/*
 * Shows the blocked users in a list that can be pulled to refresh, with a button on each row to
 * unblock that user. The logic owns the list, its loading state and the set of removals under way.
 * The page maps the loading state to a view, and the same list component serves both the filled
 * and the empty state. Each row then looks up in the shared logic whether its button may be
 * pressed.
 */
import { useRef } from 'preact/hooks'
import { definePage } from '../../lib_base/routers/page_entry'
import { Spinner } from '../../lib_base/widgets/basic/spinner'
import { useSettled } from '../../lib_base/widgets/basic/use_settled'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { StateEmptyWidget, StateErrorWidget } from '../../lib_base/widgets/state/view_state_widget'
import { BlacklistPageLogic } from '../../logic/settings/blacklist_page_logic'
import type { BlacklistUser } from '../../model/settings/blacklist_user'
import { ChatAvatar } from '../common/avatar/chat_avatar'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { CommonEasyRefresh } from '../common/list/common_easy_refresh'
import { PersonList, PersonRow } from '../common/social/person_list'
import css from './blacklist_page.module.css'

interface BlacklistProps {
  readonly logic: BlacklistPageLogic
}

export const blacklistPage = definePage({
  // The retry button of the error view calls load() on the list, while pulling down calls its
  // refresh.
  create: () => new BlacklistPageLogic(),
  view: ({ logic }) => (
    <main class={css.page} data-key="blacklist_page">
      <CommonAppBar title="黑名单" />
      <div class={css.body}>
        {getPageStateView(
          logic.users,
          () => (
            <Users logic={logic} />
          ),
          {
            emptyWidget: <Users logic={logic} />,
            errorWidget: (
              <StateErrorWidget
                message={logic.users.viewStateError?.message}
                actionLabel="重试"
                onPressed={() => void logic.users.load()}
                dataKey="blacklist_error"
              />
            ),
          },
        )}
      </div>
    </main>
  ),
})

/** The list can be pulled down also when it is empty. */
function Users({ logic }: BlacklistProps) {
  // refresh is taken off the list object and passed on as a bare function, so if it uses "this" it
  // has to be bound or an arrow function.
  const { items, refresh, refreshController } = logic.users
  // Filled by the refresh container below and read by PersonList through a function, because the
  // element isn't there yet during the first render.
  const scroller = useRef<HTMLElement | null>(null)
  return (
    <CommonEasyRefresh
      controller={refreshController}
      onRefresh={refresh}
      scrollerRef={(element) => {
        // The container owns the scrolling element. Without this hand-over PersonList would only
        // ever get null.
        scroller.current = element
      }}
      dataKey="blacklist_easy_refresh"
      scrollKey="blacklist_list_view"
    >
      {items.length === 0 ? (
        <div class={css.empty} data-key="blacklist_empty">
          <StateEmptyWidget message="暂无黑名单用户" />
        </div>
      ) : (
        <PersonList
          people={items}
          scroller={() => scroller.current}
          keyPrefix="blacklist"
          render={(user) => <UserTile logic={logic} user={user} />}
        />
      )}
    </CommonEasyRefresh>
  )
}

/**
 * The empty text for 'unknown' is falsy, so the row leaves out the gender badge where it would
 * otherwise draw a blank one.
 */
const genders = { male: '男', female: '女', unknown: '' }

/**
 * The button is disabled for two separate reasons: a removal of this user is running, or the row's
 * position hasn't settled. Only the first shows the spinner and sets aria-busy.
 */
function UserTile({ logic, user }: BlacklistProps & { readonly user: BlacklistUser }) {
  const { userId, displayName, avatar, gender } = user
  // Removals are tracked by user ID, so several rows can be busy at once without blocking the
  // others.
  const isBusy = logic.removingIds.has(userId)
  // The hook gets the row's current position. When a user above is removed, a row at index 3 moves
  // to 2, and the button stays disabled until the hook reports it as settled. indexOf compares by
  // identity, so the user has to be the very object held in items; a copy would give -1.
  const isSettled = useSettled(logic.users.items.indexOf(user))
  return (
    <PersonRow
      keyPrefix="blacklist_item"
      id={userId}
      name={displayName}
      avatar={<ChatAvatar size={52} avatarUrl={avatar} name={displayName} />}
      detail={
        genders[gender] && (
          <i class={css.gender} data-gender={gender}>
            {genders[gender]}
          </i>
        )
      }
      action={
        <button
          type="button"
          class={css.remove}
          data-ink=""
          data-key={`blacklist_remove_button_${userId}`}
          aria-label={`解除拉黑${displayName}`}
          aria-busy={isBusy}
          disabled={isBusy || !isSettled}
          onClick={() => void logic.removeUser(user)}
        >
          {isBusy ? <Spinner size={14} /> : '解除'}
        </button>
      }
    />
  )
}
