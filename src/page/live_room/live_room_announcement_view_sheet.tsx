/*
 * Shows a room's announcement in a bottom sheet with a title, a close button and a body for the
 * text. Blank text opens nothing. The sheet's builder receives the sheet itself, and the close
 * button uses that to shut it.
 */
import type { Route } from '../../lib_base/routers/route'
import { LoadAssetImage } from '../../lib_base/widgets/basic/load_image'
import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { closePath, LineIcon } from '../common/icons/line_icon'
import css from './live_room_announcement_view_sheet.module.css'

/** Shows the whole of a room's announcement. */
export async function showLiveRoomAnnouncementViewSheet(page: Route, announcement: string): Promise<void> {
  // Trimming takes white space from the two ends only, so line breaks within the announcement stay
  // in the text.
  const text = announcement.trim()
  // Returns before a sheet is made, so callers may pass an empty announcement: their await simply
  // ends with nothing shown.
  if (text === '') return
  await XDialog.showBottomSheet({
    page,
    barrierLabel: '房间公告',
    builder: (sheet) => (
      <XBottomDialogSheet
        surfaceKey="live_room_announcement_display_sheet"
        borderRadius="12px 12px 0 0"
        header={
          <div class={css.header}>
            <span class={css.sign}>
              <LoadAssetImage url="assets/live_room/icons/audio_room_announcement_icon.webp" />
            </span>
            <h2 data-key="live_room_announcement_display_title">房间公告</h2>
            <button
              type="button"
              aria-label="关闭"
              data-key="live_room_announcement_display_close_button"
              onClick={() => sheet.close()}
            >
              <LineIcon path={closePath} size={16} />
            </button>
          </div>
        }
        headerPadding={{ left: 20, top: 24, right: 20 }}
        bodyPadding={{ left: 20, top: 16, right: 20, bottom: 22 }}
      >
        <div class={css.body} data-key="live_room_announcement_display_scroll_view">
          <p data-key="live_room_announcement_display_text">{text}</p>
        </div>
      </XBottomDialogSheet>
    ),
  })
}
