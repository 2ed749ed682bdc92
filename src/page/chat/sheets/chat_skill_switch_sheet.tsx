import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import type { ImChatSkillCardVm } from '../../../model/im/im_view_models'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { ChatIcon } from '../chat_icon'
import css from './chat_sheet.module.css'
import { ChatSheetActionTile } from './chat_sheet_action_tile'

/** Shows all skills that the other one offers. A choice leads to that skill on their own page. */
export async function showChatSkillSwitchSheet({ actions, skills }: ChatDetail): Promise<void> {
  const { options } = skills
  if (options.length === 0) {
    AppToast.show('该技能暂不可用')
    return
  }
  const chosen = await XDialog.showBottomSheet<ImChatSkillCardVm>({
    barrierLabel: '聊天技能入口',
    builder: (route) => (
      <XBottomDialogSheet title="TA 的技能" scrollableBody maxHeightFactor={0.7}>
        <div class={css.tiles}>
          {options.map((card) => (
            <ChatSheetActionTile
              key={card.companionSkillId}
              icon={<ChatSkillIcon card={card} />}
              title={card.displaySkillName}
              subtitle={card.normalizedPriceText}
              dataKey={`chat_skill_switch_${card.companionSkillId.trim()}`}
              onTap={() => route.close(card)}
            />
          ))}
        </div>
      </XBottomDialogSheet>
    ),
  })
  if (chosen) await actions.openCompanionSpace('skill', chosen)
}

function ChatSkillIcon({ card }: { card: ImChatSkillCardVm }) {
  const url = card.normalizedSkillIconUrl
  if (url === '')
    return (
      <span data-key="chat_skill_switch_icon_fallback">
        <ChatIcon name="skill" size={21} />
      </span>
    )
  return (
    <HomeNetworkImage
      url={url}
      width={40}
      height={40}
      circular
      placeholderStyle="post"
      placeholderLabel={card.displaySkillName}
      dataKey={`chat_skill_switch_icon_${card.companionSkillId.trim()}`}
    />
  )
}
