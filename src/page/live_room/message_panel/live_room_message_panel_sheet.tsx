/*
 * Shows the user's chats in a bottom sheet and swaps the list for a chat, inside the same sheet,
 * when one is tapped. One piece of state decides between the two: `chat` holds the arguments of
 * the open chat, and undefined means the list. The chat is the ordinary chat page, embedded, and
 * its closing leads back to the list and not out of the sheet. Items, loading and errors live in
 * `panel`, which outlasts the sheet.
 */
import { useState } from 'preact/hooks'
import { EmbeddedPage } from '../../../lib_base/routers/embedded_page'
import type { Route } from '../../../lib_base/routers/route'
import { CrossFade } from '../../../lib_base/widgets/basic/cross_fade'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { LiveRoomMessagePanel } from '../../../logic/live_room/live_room'
import type { ImChatRouteArgs } from '../../../model/im/im_chat_route_args'
import { buildImConversationKey } from '../../../model/im/im_conversation_identity'
import css from './live_room_message_panel_sheet.module.css'
import { MessagePanelCard } from './message_panel_card'

/** The user's latest chats, to read, answer and invite from without leaving the room. */
export async function showLiveRoomMessagePanelSheet(page: Route, panel: LiveRoomMessagePanel): Promise<void> {
  // Not awaited, so the sheet opens at once and shows the spinner or the old items meanwhile.
  void panel.refresh()
  // Opening the panel counts as viewing it, whether or not a chat is then opened.
  panel.markViewed()
  await XDialog.showBottomSheet({
    page,
    barrierLabel: '聊天消息',
    builder: () => <LiveRoomMessagePanelSheet panel={panel} />,
  })
}

interface PanelProps {
  readonly panel: LiveRoomMessagePanel
}

function LiveRoomMessagePanelSheet({ panel }: PanelProps) {
  const [chat, setChat] = useState<ImChatRouteArgs>()
  // Names the open chat for the cross-fade, which otherwise gets 'list'. A change of this value is
  // what tells it that the content is another. In the data key the first colon becomes an
  // underscore.
  const key = chat && buildImConversationKey(chat.resolvedConversationType, chat.normalizedTargetUserId)
  // Focus is let go before the chat is taken away, so that a text field in it doesn't hold the
  // on-screen keyboard open over the list. The check is there because the active element can be
  // null or something other than an HTML element.
  const showList = () => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    setChat(undefined)
  }
  return (
    <XBottomDialogSheet surfaceKey="live_room_message_panel" backgroundColor={chat ? '#ffffff' : '#f5f8fa'}>
      <div
        class={css.stage}
        data-chat={chat && ''}
        data-keeps-top=""
        data-key={chat && 'chat_detail_sheet_body'}
      >
        <CrossFade of={key ?? 'list'} class={css.fade}>
          {chat ? (
            <div class={css.chat} data-key={`message_panel_detail_stage_${key?.replace(':', '_')}`}>
              <EmbeddedPage
                name="/chat/detail"
                args={chat}
                dataKey="chat_detail_embedded_host"
                onClosed={showList}
              />
            </div>
          ) : (
            <ListStage panel={panel} onOpen={(args) => setChat(args)} />
          )}
        </CrossFade>
      </div>
    </XBottomDialogSheet>
  )
}

interface ListStageProps extends PanelProps {
  /**
   * May be given undefined, which sets the state to what it already was and so leaves the list on
   * the screen.
   */
  readonly onOpen: (chat: ImChatRouteArgs | undefined) => void
}

/**
 * Wraps the four possible states of the list, so the heading stays put while they change.
 */
const ListStage = ({ panel, onOpen }: ListStageProps) => (
  <div class={css.list} data-key="message_panel_list_stage">
    <h2 data-key="live_room_message_panel_title">聊天</h2>
    <div class={css.content} data-key="live_room_message_panel_content_card">
      <Chats panel={panel} onOpen={onOpen} />
    </div>
  </div>
)

/**
 * The checks run in a fixed order: loading, error, empty, list. The first that holds wins, so
 * items already there are hidden during loading and after an error.
 */
function Chats({ panel, onOpen }: ListStageProps) {
  const { items, isLoading, errorText } = panel
  if (isLoading) {
    return (
      <div class={css.state} data-key="live_room_message_panel_loading">
        <Spinner size={28} />
      </div>
    )
  }
  // An empty text means no error. Trying again calls the same `refresh` as the opening of the
  // sheet.
  if (errorText !== '') {
    return (
      <div class={css.state} data-key="live_room_message_panel_error">
        {errorText}
        <button
          type="button"
          data-key="live_room_message_panel_retry_button"
          onClick={() => void panel.refresh()}
        >
          重试
        </button>
      </div>
    )
  }
  // Reached only after loading and error are ruled out, so an empty array here really means no
  // chats.
  if (items.length === 0) {
    return (
      <div class={css.state} data-key="live_room_message_panel_empty">
        暂无聊天消息
      </div>
    )
  }
  // The key joins kind and user id, because a notice and a chat could carry the same id. The
  // chat's arguments are worked out at the tap and not for each row in advance.
  return (
    <ul data-key="live_room_message_panel_list">
      {items.map((item) => (
        <MessagePanelCard
          key={`${item.kind}_${item.targetUserId}`}
          item={item}
          onOpen={() => onOpen(panel.chatArgsOf(item))}
          onInvite={() => void panel.inviteUser(item)}
        />
      ))}
    </ul>
  )
}
