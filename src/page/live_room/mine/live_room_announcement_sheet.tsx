/*
 * Opens a sheet with a text field for the announcement and gives back what was written when the
 * save button is tapped. Nothing is stored here: the caller puts the result where it belongs.
 */
import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import css from './live_room_announcement_sheet.module.css'
import { SaveSheet } from './save_sheet'

/** The announcement as the user has written it; nothing when they leave it as it was. */
export const showLiveRoomAnnouncementSheet = (
  page: Route,
  announcement: string,
): Promise<string | undefined> =>
  XDialog.showBottomSheet<string>({
    page,
    barrierLabel: '房间公告',
    builder: (sheet) => <AnnouncementSheet sheet={sheet} announcement={announcement} />,
  })

function AnnouncementSheet({
  sheet,
  announcement,
}: {
  readonly sheet: Route
  /**
   * Fills the field at the start; later changes to it are not picked up.
   */
  readonly announcement: string
}) {
  // Made once, so typed text survives redraws.
  const [text] = useState(() => new TextController(announcement))
  return (
    <SaveSheet
      surfaceKey="live_room_announcement_sheet"
      title="房间公告"
      titleKey="live_room_announcement_title"
      save={{
        width: 68,
        text: '保存',
        dataKey: 'live_room_announcement_save_button',
        // The text is read at the tap and trimmed. An emptied field closes with '', which differs
        // from the undefined of a dismissed sheet: the first clears the announcement, the second
        // keeps it.
        onPressed: () => sheet.close(text.text.trim()),
      }}
    >
      <div class={css.body}>
        <p class={css.notice} data-key="live_room_announcement_notice">
          ※ 请文明合规编辑公告，内容简洁正向，共同维护良好平台环境，违规内容将无法提交并按平台规则处理
        </p>
        <XTextField
          controller={text}
          class={css.field}
          lines={10}
          maxLength={250}
          counterKey="live_room_announcement_counter"
          placeholder="请输入公告内容"
          autofocus
          dataKey="live_room_announcement_input"
        />
      </div>
    </SaveSheet>
  )
}
