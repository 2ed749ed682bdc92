/*
 * Opens a sheet to edit the room's name and gives back the trimmed name once the user confirms.
 * The button and the enter key share one way out, which refuses a blank name. A caller therefore
 * gets either a name with something in it or undefined, and never ''.
 */
import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { longestRoomName } from '../../../logic/live_room/mine/live_room_profile_form'
import css from './live_room_name_sheet.module.css'

/** The room's name as the user has written it; nothing when they leave it as it was. */
export const showLiveRoomNameSheet = (page: Route, name: string): Promise<string | undefined> =>
  XDialog.showBottomSheet<string>({
    page,
    barrierLabel: '编辑房间名称',
    builder: (sheet) => <NameSheet sheet={sheet} initialName={name} />,
  })

function NameSheet({ sheet, initialName }: { readonly sheet: Route; readonly initialName: string }) {
  // One controller for the sheet's life, filled with the name it was opened with.
  const [text] = useState(() => new TextController(initialName))
  // Worked out on each render, and used both for the button's disabled state and for the result,
  // so the two can't disagree.
  const name = text.text.trim()
  const finish = () => {
    // The button is disabled for a blank name, but the enter key still gets here. For '   ' the
    // trimmed name is '' and the sheet stays open.
    if (name !== '') sheet.close(name)
  }
  return (
    <XBottomDialogSheet
      surfaceKey="live_room_setting_room_name_editor_sheet"
      borderRadius="20px 20px 0 0"
      bodyPadding={{ left: 15, top: 16, right: 15, bottom: 20 }}
    >
      <h2 class={css.title}>房间名称</h2>
      <XTextField
        controller={text}
        class={css.field}
        maxLength={longestRoomName}
        placeholder="请输入房间名称"
        enterKeyHint="done"
        autofocus
        onSubmit={finish}
        dataKey="live_room_setting_room_name_input"
      />
      <XButton
        variant="custom"
        backgroundColor="#23c562"
        disabledBackgroundColor="#d3d8de"
        disabledForegroundColor="#ffffff"
        textStyle={{ color: '#ffffff', fontSize: '14px' }}
        width="100%"
        height={48}
        borderRadius={24}
        text="完成"
        disabled={name === ''}
        dataKey="live_room_setting_room_name_editor_confirm"
        onPressed={finish}
      />
    </XBottomDialogSheet>
  )
}
