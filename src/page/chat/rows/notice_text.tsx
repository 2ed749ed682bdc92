import type { JsonMap } from '../../../lib_base/util/record_reader'
import type { ImSysNotifyButton } from '../../../model/im/im_sys_notify_message_content'
import { openNoticeButton } from '../../../routers/app_link_navigation'
import css from './notice_text.module.css'

interface NoticeTextProps {
  readonly text: string
  readonly button?: ImSysNotifyButton
  /** What the notice is about. */
  readonly extra: JsonMap
  readonly dataKey: string
  readonly buttonKey: string
}

/** A notice's text, and a button that leads to what it is about. */
export const NoticeText = ({ text, button, extra, dataKey, buttonKey }: NoticeTextProps) => (
  <div class={css.notice} data-key={dataKey}>
    <p data-selectable="">{text}</p>
    {button?.isUsable && (
      <button
        type="button"
        class={css.button}
        data-ink=""
        data-key={buttonKey}
        onClick={() => void openNoticeButton(button, extra)}
      >
        {button.text.trim()}
      </button>
    )}
  </div>
)
