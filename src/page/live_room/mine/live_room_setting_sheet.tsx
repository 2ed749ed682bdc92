/*
 * Lets the user edit their room's settings in a sheet and, after a successful save, passes the
 * result to the room they are in. `LiveRoomSettingLogic` lives exactly as long as the sheet: it is
 * opened before and closed after, and holds the form in between. The rows open further sheets on
 * top of this one and write their results into that form, which reaches the back end through the
 * save button alone. A dismissed sheet gives no result, and the running room is then left alone.
 */
import type { ComponentChild } from 'preact'
import { openSheet } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import type { LiveRoom } from '../../../logic/live_room/live_room'
import { LiveRoomSettingLogic } from '../../../logic/live_room/mine/live_room_setting_logic'
import {
  showLiveRoomBlacklistSheet,
  showLiveRoomKickedUsersSheet,
} from '../../../logic/live_room/room_user_list_logic'
import type { MyLiveRoomInfo } from '../../../model/live_room/mine/my_live_room_info'
import { chevronPath, LineIcon } from '../../common/icons/line_icon'
import { AnnouncementValue } from './announcement_value'
import { showLiveRoomAnnouncementSheet } from './live_room_announcement_sheet'
import { showLiveRoomNameSheet } from './live_room_name_sheet'
import css from './live_room_setting_sheet.module.css'
import { MyLiveRoomCoverPicker } from './my_live_room_form'
import { SaveSheet } from './save_sheet'

/**
 * One part of the room is enough: it takes the saved settings and feeds the two user lists.
 */
type Room = Pick<LiveRoom, 'moderation'>

/** Lets the user change their own room from inside a room. When it is this one, everybody sees it at once. */
export async function showLiveRoomSettingSheet(page: Route, room: Room): Promise<void> {
  const logic = new LiveRoomSettingLogic()
  // Before the sheet is shown, so its first render already finds the logic open.
  logic.open()
  const saved = await XDialog.showBottomSheet<MyLiveRoomInfo>({
    page,
    barrierLabel: '语音房设置',
    builder: (sheet) => <LiveRoomSettingSheet logic={logic} room={room} sheet={sheet} />,
  })
  // Reached when the sheet has gone, saved or not. The logic is closed before the room is told.
  logic.close()
  // Called for a save of the user's own room, whichever room they are in; which one it concerns is
  // left to `moderation`.
  if (saved) room.moderation.applyManagedRoomInfo(saved)
}

interface Props {
  readonly logic: LiveRoomSettingLogic
  readonly room: Room
  readonly sheet: Route
}

function LiveRoomSettingSheet(props: Props) {
  const { logic, sheet } = props
  // The sheet closes only with a result. When `save` gives nothing, it stays open with the form as
  // it was, for another try.
  const save = async () => {
    const saved = await logic.save()
    if (saved) sheet.close(saved)
  }
  // The save button stays outside the state view, so it is there during loading and errors too,
  // but disabled until the logic is idle and unlocked.
  return (
    <SaveSheet
      surfaceKey="live_room_setting_sheet"
      title="语音房设置"
      titleKey="live_room_setting_title"
      save={{
        width: 86,
        iconSpacing: 6,
        text: logic.isSaving ? '保存中' : '保存',
        loading: logic.isSaving,
        disabled: logic.isLocked || !logic.isIdle,
        disabledForegroundColor: logic.isSaving ? '#ffffff' : '#ffffffa6',
        dataKey: 'live_room_setting_save_button',
        onPressed: () => void save(),
      }}
    >
      <div class={css.body}>
        {getPageStateView(
          logic,
          () => (
            <Settings {...props} />
          ),
          { errorActionLabel: '重新加载', errorOnPressed: () => void logic.loadInitial() },
        )}
      </div>
    </SaveSheet>
  )
}

/**
 * The rows for name, theme, announcement and cover go through `unlocked`. The blacklist and the
 * kicked users don't, since they leave the form alone and can be opened during a save.
 */
function Settings({ logic, sheet, room: { moderation } }: Props) {
  const { form } = logic
  /** Does nothing while the settings are on their way to the back end. */
  const unlocked = (edit: () => Promise<void>) => () => {
    // Looked up at the tap and not at the render. An editing sheet that is already open isn't
    // stopped by it.
    if (!logic.isLocked) void edit()
  }
  const editName = unlocked(async () => {
    // Undefined means the editor was dismissed, and the form's text is written back unchanged.
    form.name.text = (await showLiveRoomNameSheet(sheet, form.name.text.trim())) ?? form.name.text
  })
  const chooseTheme = unlocked(async () => {
    // Lets the theme sheet mark the current choice.
    const args = { selectedThemeId: form.themeId }
    const theme = await openSheet('/live-room/mine/theme-sheet', args, { page: sheet })
    // Without a theme chosen, the form keeps the old one.
    if (theme) form.chooseTheme(theme)
  })
  const editAnnouncement = unlocked(async () => {
    // `??` and not `||`, because '' is a real answer here: it clears the announcement.
    form.announcement = (await showLiveRoomAnnouncementSheet(sheet, form.announcement)) ?? form.announcement
  })
  return (
    <div class={css.rows}>
      <section>
        <h3 class={css.title} data-key="live_room_setting_cover_title">
          房间封面
        </h3>
        <MyLiveRoomCoverPicker
          coverUrl={form.coverUrl}
          uploading={form.isUploadingCover}
          dataKey="live_room_setting_cover_picker"
          onTap={unlocked(() => form.pickCover(sheet))}
        />
      </section>
      <ActionRow label="房间名称" name="room_name" onTap={editName}>
        <TextValue
          text={form.name.text}
          placeholder="请输入房间名称"
          dataKey="live_room_setting_room_name_value"
        />
      </ActionRow>
      <ActionRow label="背景主题" name="theme" onTap={chooseTheme}>
        <TextValue text={form.themeName} placeholder="请选择" />
      </ActionRow>
      <ActionRow
        label="房间黑名单"
        name="blacklist"
        onTap={() => void showLiveRoomBlacklistSheet(sheet, moderation)}
      />
      <ActionRow
        label="被踢用户"
        name="kicked_users"
        onTap={() => void showLiveRoomKickedUsersSheet(sheet, moderation)}
      />
      <ActionRow label="公告" name="announcement" onTap={editAnnouncement}>
        <AnnouncementValue text={form.announcement.trim()} />
      </ActionRow>
    </div>
  )
}

interface ActionRowProps {
  readonly label: string
  /**
   * Goes into the row's data key; it isn't shown.
   */
  readonly name: string
  readonly onTap: () => void
  /**
   * The current value, left out by the rows that merely lead to a list.
   */
  readonly children?: ComponentChild
}

/**
 * The whole row is one button, so a tap on the value or the chevron counts as well.
 */
const ActionRow = ({ label, name, onTap, children }: ActionRowProps) => (
  <button type="button" class={css.row} data-key={`live_room_setting_${name}_row`} onClick={onTap}>
    {label}
    <span class={css.value}>{children}</span>
    <LineIcon path={chevronPath} size={18} />
  </button>
)

interface TextValueProps {
  readonly text: string
  readonly placeholder: string
  readonly dataKey?: string
}

/**
 * Blank text gives way to the placeholder, and `data-empty` lets the style tell the two apart.
 */
const TextValue = ({ text, placeholder, dataKey }: TextValueProps) => (
  <span class={css.text} data-empty={text.trim() === '' || undefined} data-key={dataKey}>
    {text.trim() || placeholder}
  </span>
)
