/*
 * Shows the owner's page for managing their room: the room's card, the members by role and the
 * ways to the blacklist and the kicked users. The page is pushed as a route, whose entry makes one
 * `MyLiveRoomAdminLogic` and draws from it. That logic holds the selected tab, the members and the
 * loading state, so the components here keep no state and just pass taps on to it. Members are
 * only shown on this page; changing them happens in the room, which the card and the large button
 * both lead to.
 */
import { appNavigator } from '../../../lib_base/routers/navigator'
import { definePage } from '../../../lib_base/routers/page_entry'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import {
  MyLiveRoomAdminLogic,
  type MyLiveRoomAdminMember,
} from '../../../logic/live_room/mine/my_live_room_admin_logic'
import type { MyLiveRoomLogic } from '../../../logic/live_room/mine/my_live_room_logic'
import { openLiveRoomUserListPage } from '../../../logic/live_room/room_user_list_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { chevronPath, LineIcon } from '../../common/icons/line_icon'
import { LiveRoomImage } from '../pieces/live_room_image'
import css from './my_live_room_admin_page.module.css'
import { MyLiveRoomRoomCard } from './my_live_room_room_card'

/** Done when the page is gone. */
export const showMyLiveRoomAdminPage = (mine: MyLiveRoomLogic): Promise<void> =>
  appNavigator.push({
    name: 'my_live_room_admin_page_route',
    subjectOf: () => '',
    load: async () =>
      definePage({
        // The logic gets its own route and shares `mine` with whoever opened the page, so an
        // opening under way there shows on the button here.
        create: (route) => new MyLiveRoomAdminLogic(route, mine),
        view: ({ logic }) => <MyLiveRoomAdminPage logic={logic} />,
      }),
  })

interface Props {
  readonly logic: MyLiveRoomAdminLogic
}

/**
 * The room's card waits until there is a room, while the headings, the role card and the two rows
 * are drawn without it. The rows call the list pages directly, not through the logic.
 */
const MyLiveRoomAdminPage = ({ logic }: Props) => (
  <main class={css.page} data-key="my_live_room_admin_page">
    <CommonAppBar title={<span data-key="my_live_room_admin_title">管理设置</span>} />
    <div class={css.content} data-key="my_live_room_admin_scroll_view">
      {logic.room && <MyLiveRoomRoomCard room={logic.room} onTap={() => void logic.openRoomManagement()} />}
      <h2 class={css.title} data-key="my_live_room_admin_role_title">
        角色管理
      </h2>
      <RoleCard logic={logic} />
      <h2 class={css.title} data-key="my_live_room_admin_more_title">
        其他管理
      </h2>
      <ActionRow
        label="房间黑名单"
        name="blacklist"
        onTap={() => void openLiveRoomUserListPage('blacklist')}
      />
      <ActionRow
        label="被踢用户"
        name="kicked_users"
        onTap={() => void openLiveRoomUserListPage('kickedUsers')}
      />
    </div>
  </main>
)

/**
 * Labels by tab. The tab is called `host` where a member's role is called `admin`, so the two sets
 * of names can't be swapped.
 */
const tabs = { host: '主持人管理', reception: '接待管理' } as const

/**
 * The loading state covers the member list alone: the tabs and the large button stay usable while
 * it is busy or has failed. A retry loads the snapshot again. The button's text depends on whether
 * the room is open, but its action is the same call, so opening the room first is up to the logic.
 */
const RoleCard = ({ logic }: Props) => (
  <section class={css.roles} data-key="my_live_room_admin_role_card">
    <Tabs class={css.tabs}>
      {(['host', 'reception'] as const).map((tab) => (
        <Tab
          key={tab}
          isSelected={tab === logic.selectedTab}
          data-key={`my_live_room_admin_${tab}_tab`}
          onClick={() => {
            // A plain assignment to the logic, not to component state. The tab's highlight and the
            // wording of the empty text both follow from it.
            logic.selectedTab = tab
          }}
        >
          {tabs[tab]}
        </Tab>
      ))}
    </Tabs>
    <div class={css.card}>
      <div class={css.members}>
        {getPageStateView(
          logic,
          () => (
            <Members logic={logic} />
          ),
          {
            busyWidget: (
              <span class={css.busy}>
                <Spinner size={26} stroke={2.4} />
              </span>
            ),
            errorWidget: (
              <button
                type="button"
                class={css.retry}
                data-key="my_live_room_admin_retry_button"
                onClick={() => void logic.loadSnapshot()}
              >
                {logic.viewStateError?.message}，点击重试
              </button>
            ),
          },
        )}
      </div>
      <XButton
        variant="primaryGradient"
        width="100%"
        text={logic.isOpen ? '进入房间管理' : '开播并进入房间管理'}
        loading={logic.mine.isDoing('opening')}
        dataKey="my_live_room_admin_enter_button"
        onPressed={() => void logic.openRoomManagement()}
      />
    </div>
  </section>
)

/**
 * Drawn by the state view once there is content to show, so an empty array here means nobody to
 * list and not that loading is under way. The text then depends on the tab.
 */
function Members({ logic: { members, selectedTab } }: Props) {
  if (members.length === 0) {
    return (
      <p class={css.empty} data-key="my_live_room_admin_empty">
        {selectedTab === 'host' ? '当前暂无主持成员' : '当前暂无接待成员'}
      </p>
    )
  }
  return (
    <ul data-key="my_live_room_admin_member_list">
      {members.map((member) => (
        <MemberTile key={member.userId} member={member} />
      ))}
    </ul>
  )
}

/**
 * Has the owner as well, who can be among the listed members although there is no tab for them.
 */
const roles = { owner: '房主', admin: '主持', reception: '接待' } as const

/**
 * The nickname doubles as the label of the placeholder picture. The badge takes its text from
 * `roles` and its style from the raw role, so a new role needs both.
 */
const MemberTile = ({ member }: { readonly member: MyLiveRoomAdminMember }) => (
  <li class={css.member} data-key={`my_live_room_admin_member_${member.userId}`}>
    <span class={css.avatar}>
      <LiveRoomImage source={member.avatarUrl} placeholderStyle="voice" placeholderLabel={member.nickname} />
    </span>
    <span class={css.name}>
      {member.nickname}
      <small data-role={member.role}>{roles[member.role]}</small>
    </span>
  </li>
)

interface ActionRowProps {
  readonly label: string
  /**
   * Part of the data key and not seen by the user.
   */
  readonly name: string
  readonly onTap: () => void
}

/**
 * `onTap` is called without the click event, in keeping with its type. Unlike the rows of the
 * settings sheet, these show no value, just the label and the chevron.
 */
const ActionRow = ({ label, name, onTap }: ActionRowProps) => (
  <button
    type="button"
    class={css.action}
    data-key={`my_live_room_admin_${name}_row`}
    onClick={() => onTap()}
  >
    {label}
    <LineIcon path={chevronPath} size={16} />
  </button>
)
