import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import css from './live_room_announcement_sheet.module.css'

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
  readonly announcement: string
}) {
  const [text] = useState(() => new TextController(announcement))
  return (
    <XBottomDialogSheet
      surfaceKey="live_room_announcement_sheet"
      borderRadius="20px 20px 0 0"
      headerPadding={{ left: 15, top: 24, right: 15 }}
      header={
        <div class={css.header}>
          <h2 data-key="live_room_announcement_title">房间公告</h2>
          <XButton
            variant="custom"
            backgroundColor="#23c562"
            textStyle={{ color: '#ffffff', fontSize: '12px' }}
            width={68}
            height={34}
            borderRadius={17}
            text="保存"
            dataKey="live_room_announcement_save_button"
            onPressed={() => sheet.close(text.text.trim())}
          />
        </div>
      }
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
    </XBottomDialogSheet>
  )
}
