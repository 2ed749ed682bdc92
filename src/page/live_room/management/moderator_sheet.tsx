/*
 * Builds the menu of room actions open to the current user, shows it as a bottom sheet and then
 * carries out the one they pick. The menu sheet itself does no work: it closes with the picked
 * item, and that item's `run` is called once the sheet has given its result. So the next sheet or
 * alert opens on `page` and not on top of the menu. The rights are read before the sheet opens,
 * and a change to them while it is up doesn't alter the buttons.
 */
import type { Route } from '../../../lib_base/routers/route'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { LiveRoom } from '../../../logic/live_room/live_room'
import { showLiveRoomSettingSheet } from '../mine/live_room_setting_sheet'
import css from './moderator_sheet.module.css'
import { showLiveRoomRoleManagementSheet } from './role_management_sheet'

type Room = Pick<LiveRoom, 'rights' | 'roles' | 'messages' | 'exit' | 'moderation' | 'currentAudioRoom'>

interface MenuItem {
  readonly key: string
  readonly label: string
  readonly icon: string
  readonly isOffered: boolean
  /**
   * Called after the menu has closed. Its promise is what the caller of the menu ends up waiting
   * for, so it should last as long as the action does.
   */
  readonly run: () => Promise<void>
}

/** What the user can do to run the room, by their role in it. Done when the chosen thing is done, too. */
export async function showLiveRoomModeratorSheet(page: Route, room: Room): Promise<void> {
  // Filtered once, outside `builder`, so a redraw of the sheet keeps the same buttons.
  const items = menuOf(page, room).filter(({ isOffered }) => isOffered)
  const chosen = await XDialog.showBottomSheet<MenuItem>({
    page,
    barrierLabel: '房间管理',
    builder: (sheet) => (
      <XBottomDialogSheet
        surfaceKey="live_room_moderator_sheet"
        title="房间管理"
        titleStyle={{ color: '#ffffff' }}
        backgroundColor="#0e0718e6"
        headerPadding={{ left: 20, top: 24, right: 20 }}
        bodyPadding={{ left: 20, top: 20, right: 20, bottom: 22 }}
      >
        <div class={css.menu}>
          {items.map((item) => (
            <button
              key={item.key}
              type="button"
              data-key={`live_room_moderator_menu_${item.key}_button`}
              onClick={() => sheet.close(item)}
            >
              <span>
                <LoadAssetImage url={`assets/live_room/icons/${item.icon}_icon.svg`} />
              </span>
              {item.label}
            </button>
          ))}
        </div>
      </XBottomDialogSheet>
    ),
  })
  // `chosen` is undefined when the sheet went away without a pick, and then nothing runs.
  await chosen?.run()
}

function menuOf(page: Route, room: Room): readonly MenuItem[] {
  const { rights, messages, exit } = room
  // A falsy answer leaves the room as it is; both callers act on a truthy one alone.
  const ask = (title: string, message: string) =>
    XDialog.showAlert({ page, title, message, confirmText: '确认', cancelText: '取消' })
  // The order here is the order on the screen. Both role entries hang on the same right and open
  // the same sheet, differing in the tab it starts on.
  return [
    {
      key: 'room_setting',
      label: '设置管理',
      icon: 'my_live_room_setting',
      isOffered: rights.canManageRoomSettings,
      run: () => showLiveRoomSettingSheet(page, room),
    },
    {
      key: 'host_manage',
      label: '主持人管理',
      icon: 'my_live_room_admin',
      isOffered: rights.canManageRoomRoles,
      run: () => showLiveRoomRoleManagementSheet(page, room, 'admin'),
    },
    {
      key: 'reception_manage',
      label: '接待管理',
      icon: 'my_live_room_admin',
      isOffered: rights.canManageRoomRoles,
      run: () => showLiveRoomRoleManagementSheet(page, room, 'reception'),
    },
    {
      key: 'clear_message',
      label: '清空公屏',
      icon: 'audio_room_clear_screen',
      isOffered: rights.isCurrentUserModerator,
      // The clearing isn't awaited, so the menu's promise is done as soon as the call returns.
      run: async () => {
        if (await ask('你确认要清除公屏消息吗？', '确认后将清除公屏所有消息。'))
          messages.clearPublicMessages()
      },
    },
    {
      key: 'close',
      label: '关播',
      icon: 'my_live_room_close',
      isOffered: rights.isCurrentUserHostRole,
      // Needs the host role, where clearing needs a moderator. The closing is awaited, so a
      // failure in it reaches whoever awaits the menu.
      run: async () => {
        const message = '关播后房间内全部用户均会自动退出且无法再进入，是否确认关闭？'
        if (await ask('你确认要关播吗？', message)) await exit.closeCurrentRoom()
      },
    },
  ]
}
