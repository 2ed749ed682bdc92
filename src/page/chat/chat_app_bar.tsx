/*
 * Fills the top bar of a chat with a back button, the other person's name and status, and the
 * actions. Everything shown is read from the `ChatDetail`, and the bar keeps no state. The status
 * line is marked unknown for a companion whose skills aren't known yet. Leaving is the caller's
 * business, through `onBack`.
 */
import type { ChatDetail } from '../../logic/chat/chat_detail'
import { CommonAppBar } from '../common/bars/common_app_bar'
import css from './chat_app_bar.module.css'
import { ChatPictureButton } from './chat_picture_button'
import { showChatMoreSheet } from './sheets/chat_more_sheet'

interface ChatAppBarProps {
  readonly chat: ChatDetail
  readonly onBack: () => void
}

/**
 * In a system conversation `actions` is false, so neither the fold button nor the menu is drawn,
 * and the title leaves out the dot that shows whether the other one can be reached.
 */
export const ChatAppBar = ({ chat, onBack }: ChatAppBarProps) => (
  <CommonAppBar
    appBarKey="chat_detail_app_bar"
    backgroundColor="#fff"
    titleSpacing={8}
    title={<ChatDetailTitle chat={chat} />}
    leadingWidth={55}
    leading={
      <div class={css.back}>
        <ChatPictureButton
          picture="figma_back_button"
          icon="back"
          size={36}
          label="返回"
          dataKey="chat_detail_back_button"
          onTap={onBack}
        />
      </div>
    }
    actions={!chat.isSystemConversation && <ChatActions chat={chat} />}
  />
)

/** Who the other one is. Unseen until that is known, so that no id stands there for a name. */
const ChatDetailTitle = ({ chat }: { chat: ChatDetail }) => (
  <div class={css.group} data-unknown={!chat.peerProfile || undefined} data-key="chat_detail_title_group">
    <span class={css.title} data-key="chat_detail_title">
      {chat.pageTitle}
    </span>
    <span class={css.status} data-unknown={(chat.isPeerCompanion && !chat.skills.isKnown) || undefined}>
      {!chat.isSystemConversation && <i class={css.dot} data-on={chat.isPeerReachable || undefined} />}
      <span data-key="chat_detail_status">{chat.statusText}</span>
    </span>
  </div>
)

/**
 * The fold button exists only while there is a skill card to show. It flips `isCardExpanded`,
 * which comes back as `data-open`; when closed the attribute is absent, not false. The sheet's
 * promise is dropped, as nothing here waits for it.
 */
const ChatActions = ({ chat }: { chat: ChatDetail }) => (
  <div class={css.actions}>
    {chat.skills.shouldShowCard && (
      <div class={css.fold} data-open={chat.skills.isCardExpanded || undefined}>
        <ChatPictureButton
          picture="figma_icon_title_down"
          icon="down"
          size={24}
          label="展开或收起技能卡"
          dataKey="chat_detail_title_down_button"
          pictureKey="chat_detail_title_down_figma_icon"
          onTap={() => chat.skills.toggleExpanded()}
        />
      </div>
    )}
    <ChatPictureButton
      picture="figma_icon_more"
      icon="more"
      size={24}
      label="更多"
      dataKey="chat_detail_more_button"
      onTap={() => void showChatMoreSheet(chat)}
    />
  </div>
)
