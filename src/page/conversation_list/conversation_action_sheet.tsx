import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import type { ConversationActions } from '../../logic/conversation_list/conversation_actions'
import type { ImConversationItemVm } from '../../model/im/im_view_models'
import css from './conversation_action_sheet.module.css'
import { ConversationIcon, type ConversationIconName } from './conversation_icon'

type Choice = 'togglePinned' | 'toggleMuted' | 'delete'

export async function showConversationActionSheet(
  item: ImConversationItemVm,
  actions: ConversationActions,
): Promise<void> {
  const choice = await XDialog.showBottomSheet<Choice>({
    builder: (route) => (
      <XBottomDialogSheet title="会话操作" surfaceKey="conversation_action_sheet">
        <div class={css.tiles}>
          <ConversationActionTile
            icon="pin"
            title={item.isPinned ? '取消置顶' : '置顶会话'}
            dataKey="conversation_action_pin"
            onTap={() => route.close('togglePinned')}
          />
          <ConversationActionTile
            icon={item.isMuted ? 'bell' : 'bellOff'}
            title={item.isMuted ? '关闭免打扰' : '消息免打扰'}
            dataKey="conversation_action_mute"
            onTap={() => route.close('toggleMuted')}
          />
          <ConversationActionTile
            icon="bin"
            title="删除会话"
            isDestructive
            dataKey="conversation_action_delete"
            onTap={() => route.close('delete')}
          />
        </div>
      </XBottomDialogSheet>
    ),
  })
  if (choice) await actions[choice](item)
}

interface ConversationActionTileProps {
  readonly icon: ConversationIconName
  readonly title: string
  readonly isDestructive?: boolean
  readonly dataKey: string
  readonly onTap: () => void
}

const ConversationActionTile = ({
  icon,
  title,
  isDestructive,
  dataKey,
  onTap,
}: ConversationActionTileProps) => (
  <button
    type="button"
    class={css.tile}
    data-key={dataKey}
    data-destructive={isDestructive || undefined}
    data-ink=""
    onClick={() => onTap()}
  >
    <ConversationIcon name={icon} size={22} />
    {title}
  </button>
)
