/*
 * Lists users barred from or kicked out of a room, as a sheet or as a full page. `args.list` picks
 * the texts and keys from `looks`, and `args.remove` decides whether rows get a button to lift the
 * entry. Both entries share one kind of logic and the same `List`, which shows the logic's users
 * as they come. The logic also tracks which removals are under way.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { useSettled } from '../../../lib_base/widgets/basic/use_settled'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { RoomUserListLogic } from '../../../logic/live_room/room_user_list_logic'
import type { LiveRoomUserItem } from '../../../model/live_room/people/live_room_user_item'
import type { LiveRoomUserListArgs } from '../../../model/live_room/people/live_room_user_list_args'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { LiveRoomImage } from '../pieces/live_room_image'
import css from './room_user_list.module.css'

/**
 * The keys of this table are the values `args.list` can take, so a new kind of list needs an entry
 * here. The texts only describe the list: the 30 days are not applied in this code, which filters
 * nothing.
 */
const looks = {
  blacklist: {
    title: '房间黑名单',
    description: '加入黑名单的用户将无法再次进入当前语音房',
    empty: '当前暂无房间黑名单用户',
    failure: '房间黑名单加载失败，请重试',
    key: 'live_room_blacklist',
    rowKey: 'live_room_blacklist_user_',
  },
  kickedUsers: {
    title: '被踢用户',
    description: '展示最近30天内被踢出房间的用户',
    empty: '最近30天暂无被踢用户',
    failure: '被踢用户加载失败，请重试',
    key: 'live_room_kicked_users',
    rowKey: 'live_room_kicked_user_',
  },
}

interface ListProps {
  readonly logic: RoomUserListLogic
}

/**
 * Route arguments arrive as `unknown`, so whoever opens the sheet or the page has to pass
 * `LiveRoomUserListArgs`.
 */
const create = ({ args }: { readonly args: unknown }) => new RoomUserListLogic(args as LiveRoomUserListArgs)

export const roomUserListSheet = definePage({
  create,
  view: ({ logic }) => {
    const { title, key } = looks[logic.args.list]
    return (
      <XBottomDialogSheet
        surfaceKey={`${key}_sheet`}
        title={title}
        headerPadding={{ left: 15, top: 24, right: 15 }}
        borderRadius="20px 20px 0 0"
      >
        <div class={css.sheet}>
          <List logic={logic} />
        </div>
      </XBottomDialogSheet>
    )
  },
})

export const roomUserListPage = definePage({
  create,
  view: ({ logic }) => {
    const { title, key } = looks[logic.args.list]
    return (
      <main class={css.page} data-key={`${key}_page`}>
        <CommonAppBar title={title} />
        <div class={css.content}>
          <List logic={logic} />
        </div>
      </main>
    )
  },
})

/**
 * The states for loading, empty and failed replace the default ones, so they fit inside the card.
 * The failure text is itself the button that loads again.
 */
const List = ({ logic }: ListProps) => {
  const { description, empty, failure, key } = looks[logic.args.list]
  return (
    <>
      <p class={css.description}>{description}</p>
      <section class={css.card}>
        {getPageStateView(
          logic,
          () => logic.users.map((user) => <Row key={user.userId} {...{ logic, user }} />),
          {
            busyWidget: <Spinner />,
            emptyWidget: <p class={css.note}>{empty}</p>,
            errorWidget: (
              <button
                type="button"
                class={css.note}
                data-key={`${key}_retry_button`}
                onClick={() => void logic.load()}
              >
                {failure}
              </button>
            ),
          },
        )}
      </section>
    </>
  )
}

function Row({ logic, user }: ListProps & { readonly user: LiveRoomUserItem }) {
  // `removingIds` is searched with the trimmed id, so the logic has to store ids trimmed as well.
  // Otherwise the row would never show `处理中`.
  const userId = user.userId.trim()
  const isRemoving = logic.removingIds.has(userId)
  // Follows the row's place in the list, which shifts when one above it goes: the third row moves
  // from index 2 to 1 if the first is removed. The button stays disabled until the hook reports
  // the row settled, and also while its own removal runs.
  const isSettled = useSettled(logic.users.indexOf(user))
  return (
    <div class={css.row} data-key={`${looks[logic.args.list].rowKey}${userId}`}>
      <span class={css.avatar}>
        <LiveRoomImage source={user.avatar} placeholderStyle="voice" placeholderLabel={user.displayName} />
      </span>
      <span class={css.name}>{user.displayName}</span>
      {logic.args.remove && (
        <button
          type="button"
          class={css.remove}
          disabled={isRemoving || !isSettled}
          data-key={`live_room_blacklist_remove_button_${userId}`}
          onClick={() => void logic.remove(user)}
        >
          {isRemoving ? '处理中' : '解除'}
        </button>
      )}
    </div>
  )
}
