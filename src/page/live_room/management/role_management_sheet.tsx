/*
 * Shows the members who hold one of two roles, a tab for each, and lets the user add or remove
 * them. The chosen tab is the sheet's own state, while the members are read from `roles` on each
 * render, so nothing is copied that could go stale. Adding passes through two further dialogs on
 * top of this sheet, a picker and then a confirmation, before `roles.add` is called. Removing is a
 * single tap without a question, held back while the list's length is unsettled.
 */
import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { useSettled } from '../../../lib_base/widgets/basic/use_settled'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { LiveRoom, LiveRoomManagedRole } from '../../../logic/live_room/live_room'
import { nameOnSeat } from '../../../model/live_room/room/live_room_seats'
import type { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { MemberList, MemberRow } from './member_list'
import css from './role_management_sheet.module.css'
import { showLiveRoomRoleMemberPickerSheet } from './role_member_picker_sheet'

/**
 * `roles` gives the members and candidates and takes the changes; `currentAudioRoom` serves just
 * to draw the owner's row.
 */
type Room = Pick<LiveRoom, 'roles' | 'currentAudioRoom'>

/**
 * Texts by role. `key` goes into the data keys and differs from the role's own name for `admin`,
 * whose tab and add button are marked `host`. A role added to `tabs` needs an entry here too,
 * since the sheet looks its texts up without a fallback.
 */
const looks = {
  admin: {
    tab: '主持管理',
    label: '主持',
    key: 'host',
    add: '添加主持人',
    empty: '当前暂无主持成员',
    noCandidates: '当前暂无可添加的主持候选人',
    powers: '包括：上下麦，房间名、封面、背景设置等',
  },
  reception: {
    tab: '普通接待',
    label: '接待',
    key: 'reception',
    add: '添加接待',
    empty: '当前暂无接待成员',
    noCandidates: '当前暂无可添加的接待候选人',
    powers: '包括：自由上下麦，管理自己麦位，抱用户上麦，清空公屏消息',
  },
} as const
/**
 * Left to right as the tabs are drawn.
 */
const tabs = ['admin', 'reception'] as const

/** Who helps the owner to run the room. Done when the sheet is gone. */
export const showLiveRoomRoleManagementSheet = (
  page: Route,
  room: Room,
  initialRole: LiveRoomManagedRole,
): Promise<void> =>
  XDialog.showBottomSheet<void>({
    page,
    barrierLabel: '角色管理',
    builder: (sheet) => <RoleManagementSheet sheet={sheet} room={room} initialRole={initialRole} />,
  })

interface RoleManagementSheetProps {
  readonly sheet: Route
  readonly room: Room
  /**
   * Picks the tab to start on. It seeds the state once, so a later change of the prop wouldn't
   * move the tab.
   */
  readonly initialRole: LiveRoomManagedRole
}

function RoleManagementSheet({ sheet, room, initialRole }: RoleManagementSheetProps) {
  const [role, setRole] = useState(initialRole)
  const { roles, currentAudioRoom } = room
  const members = roles.membersOf(role)
  // Fed with the length, not the members: the remove buttons are disabled until the hook calls
  // that number settled. This keeps a quick second tap from hitting the row that has just moved up
  // under the finger.
  const isSettled = useSettled(members.length)
  // Falsy on the reception tab or without a current room. Otherwise the owner heads the list with
  // no remove button, and the empty text stays away even when `members` is empty. `ownerOf` skips
  // blank texts: with a seat name of '' and a room name of ' Jazz ', the row reads 'Jazz'.
  const owner = role === 'admin' && currentAudioRoom && ownerOf(currentAudioRoom)
  const { label, key, add, empty, noCandidates, powers } = looks[role]
  // `role` is the one from the render in which the button was tapped, so the candidates, the texts
  // and the final `add` agree on it through both waits.
  const choose = async () => {
    // Taken at the tap, so the picker works on this list for as long as it is open.
    const candidates = roles.candidatesFor(role)
    const member = await showLiveRoomRoleMemberPickerSheet(sheet, candidates, {
      title: add,
      empty: noCandidates,
    })
    // The picker was closed without a choice, so there is nothing to confirm.
    if (!member) return
    // Spells out the powers that come with the role before they are given. Opened on `sheet`, so
    // the role sheet stays beneath it and is there again afterwards.
    const isSure = await XDialog.showAlert({
      page: sheet,
      title: '权限配置',
      message: powers,
      confirmText: '确认添加',
      cancelText: '稍后再说',
    })
    if (isSure) roles.add(role, member)
  }
  return (
    <XBottomDialogSheet
      surfaceKey="live_room_role_management_sheet"
      backgroundColor="#0e0718e6"
      headerPadding={{ left: 15, top: 20, right: 15 }}
      bodyPadding={{ left: 15, top: 14, right: 15, bottom: 15 }}
      header={
        <Tabs class={css.tabs}>
          {tabs.map((tab) => (
            <Tab
              key={tab}
              isSelected={tab === role}
              data-key={`live_room_role_management_${looks[tab].key}_tab`}
              onClick={() => setRole(tab)}
            >
              {looks[tab].tab}
            </Tab>
          ))}
        </Tabs>
      }
    >
      <div class={css.panel}>
        <MemberList empty={!owner && members.length === 0 && empty}>
          {owner && <MemberRow member={owner} avatarSize={60} note={<small data-role="owner">房主</small>} />}
          {members.map((member) => (
            <MemberRow
              key={member.userId}
              member={member}
              avatarSize={60}
              note={<small data-role={role}>{label}</small>}
            >
              <button
                type="button"
                class={css.remove}
                disabled={!isSettled}
                data-key={`live_room_role_management_remove_${member.userId.trim()}`}
                onClick={() => roles.remove(role, member)}
              >
                移除
              </button>
            </MemberRow>
          ))}
        </MemberList>
        <div class={css.add}>
          <XButton
            variant="primaryGradient"
            width="100%"
            text={add}
            dataKey={`live_room_role_management_add_${key}_button`}
            onPressed={() => void choose()}
          />
        </div>
      </div>
    </XBottomDialogSheet>
  )
}

/** The owner as they sit on the host's seat; while they don't, as the room tells of them. */
const ownerOf = ({ hostSeat, header, summary }: Audio11SeatRoomViewData) => ({
  displayName: nameOnSeat(hostSeat) || summary.roomName.trim() || '房主',
  avatarAsset: hostSeat.avatar.trim() || header.ownerAvatar.trim() || summary.coverUrl,
  avatarFrameUrl: hostSeat.avatarFrameUrl.trim() || header.ownerAvatarFrameUrl,
  avatarFrameSnapshot: hostSeat.avatarFrame ?? header.ownerAvatarFrame,
})
