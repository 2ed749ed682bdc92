import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { QuestionSheet } from '../../common/sheets/question_sheet'
import css from './live_room_mic_reject_reason_sheet.module.css'

const reasons = ['麦位已满', '暂时不方便上麦', '申请已失效']

/** Asks why somebody doesn't get a seat. Nothing when the user thinks better of it. */
export const showLiveRoomMicRejectReasonSheet = (page: Route): Promise<string | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '拒绝上麦申请',
    builder: (sheet) => <LiveRoomMicRejectReasonSheet sheet={sheet} />,
  })

function LiveRoomMicRejectReasonSheet({ sheet }: { readonly sheet: Route }) {
  const [own] = useState(() => new TextController())
  const submit = () => {
    const reason = own.text.trim()
    if (reason === '') AppToast.show('请输入拒绝原因')
    else sheet.close(reason)
  }
  return (
    <QuestionSheet
      surfaceKey="live_room_mic_reject_reason_sheet"
      title="拒绝上麦申请"
      gap={8}
      cancelKey="live_room_mic_reject_reason_cancel"
      confirmText="使用自定义原因"
      confirmKey="live_room_mic_reject_custom_confirm"
      onConfirm={submit}
    >
      <div class={css.reasons}>
        {reasons.map((reason, index) => (
          <button
            key={reason}
            type="button"
            data-key={`live_room_mic_reject_reason_${index}`}
            onClick={() => sheet.close(reason)}
          >
            {reason}
          </button>
        ))}
      </div>
      <XTextField
        controller={own}
        class={css.own}
        placeholder="输入其他原因"
        label="其他原因"
        maxLength={30}
        counterKey="live_room_mic_reject_custom_reason_count"
        enterKeyHint="done"
        onSubmit={submit}
        dataKey="live_room_mic_reject_custom_reason_field"
      />
    </QuestionSheet>
  )
}
