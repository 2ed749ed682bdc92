import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import { ChatIcon, type ChatIconName } from '../chat_icon'
import css from './chat_sheet.module.css'

export async function showChatMoreSheet({ actions, chatInfo }: ChatDetail): Promise<void> {
  const choice = await XDialog.showBottomSheet<'report' | 'block'>({
    builder: (route) => (
      <XBottomDialogSheet title="更多选项">
        <div class={css.actions}>
          <ChatMoreAction icon="report" label="举报" onTap={() => route.close('report')} />
          <ChatMoreAction
            {...(chatInfo.isBlocked ? blocked : notBlocked)}
            onTap={() => route.close('block')}
          />
        </div>
      </XBottomDialogSheet>
    ),
  })
  if (choice === 'report') await actions.openReport()
  // As the sheet said: whether they are blocked may only be known since.
  if (choice === 'block') await actions.setBlocked(!chatInfo.isBlocked)
}

const notBlocked = { icon: 'block', label: '拉黑' } as const
const blocked = { icon: 'addPerson', label: '已拉黑', hint: '（点击解除）', isActive: true } as const

interface ChatMoreActionProps {
  readonly icon: ChatIconName
  readonly label: string
  readonly hint?: string
  readonly isActive?: boolean
  readonly onTap: () => void
}

const ChatMoreAction = ({ icon, label, hint, isActive, onTap }: ChatMoreActionProps) => (
  <button type="button" class={css.action} data-active={isActive || undefined} onClick={() => onTap()}>
    <span class={css.actionIcon} data-ink="">
      <ChatIcon name={icon} size={34} />
    </span>
    {label}
    {hint && <small class={css.hint}>{hint}</small>}
  </button>
)
