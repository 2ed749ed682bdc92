/*
 * Shows the chat's rows in a reversed list, or a busy or empty state while there are none. A
 * ReversedListController is shared between the list, the effect that jumps to the end and the
 * button that counts new messages. After a change of the rows or of the send counter, the effect
 * compares them with the previous ones and jumps only for the user's own messages. Others'
 * messages leave the scrolling to the list.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { ReversedListController } from '../../lib_base/controller/reversed_list_controller'
import { ReversedList } from '../../lib_base/widgets/list/reversed_list'
import { StateBusyWidget, StateEmptyWidget } from '../../lib_base/widgets/state/view_state_widget'
import type { ChatDetail } from '../../logic/chat/chat_detail'
import { shouldShowMessageTime } from '../../model/im/im_time_util'
import css from './message_list.module.css'
import { ChatMessageBubble } from './rows/chat_message_bubble'

/** A chat's messages. Who reads older ones stays there until they write something themselves. */
export function ChatDetailMessageList({ chat }: { chat: ChatDetail }) {
  const [list] = useState(() => new ReversedListController())
  const { messages } = chat
  const { rows } = messages
  const { localSendCounter } = chat.sending
  // What the effect saw last time. It starts with the present values, so the first run finds no
  // difference and does not jump.
  const last = useRef({ rows, localSendCounter })
  useLayoutEffect(() => {
    const before = last.current
    last.current = { rows, localSendCounter }
    const newest = rows.at(-1)
    // Growing alone is not enough: when 20 older rows are loaded above 30, there are 50, but the
    // last key is the same. A changed last key alone is not enough either, as when the last row is
    // removed.
    const isNew = rows.length > before.rows.length && newest?.stableKey !== before.rows.at(-1)?.stableKey
    // A message that the user has written on another device counts too.
    if (localSendCounter > before.localSendCounter || (isNew && newest?.isOutgoing)) list.toEnd()
  }, [rows, localSendCounter])

  // Stands below the hooks, which have to run in the same order on every draw, with rows or
  // without.
  if (rows.length === 0)
    return (
      <div class={css.empty}>
        {chat.isInitializing ? (
          <div class={css.busy}>
            <StateBusyWidget />
          </div>
        ) : (
          <StateEmptyWidget title="还没有消息记录" message="发个招呼，开始聊天吧" />
        )}
      </div>
    )
  // Without an input panel the list is the last thing on the page, and the style sheet is told so.
  // Once no older history is left, reaching the top calls nothing.
  return (
    <div class={css.room} data-ends-page={!chat.shouldShowInputPanel || undefined}>
      <ReversedList
        controller={list}
        rows={rows}
        keyOf={(row) => row.stableKey}
        render={(row, previous) => (
          <ChatMessageBubble chat={chat} message={row} showTime={shouldShowMessageTime(row, previous)} />
        )}
        header={<HistoryIndicator chat={chat} />}
        onReachTop={messages.hasMoreHistory ? () => messages.loadMoreHistory() : undefined}
        class={css.list}
        dataKey="chat_detail_message_list"
      />
      <Position list={list} />
    </div>
  )
}

const HistoryIndicator = ({ chat: { messages } }: { chat: ChatDetail }) => (
  <p class={css.history}>
    {messages.isLoadingMore ? '正在加载更早的消息...' : messages.hasMoreHistory && '继续上滑可加载更早的消息'}
  </p>
)

/** Where the reader stands, and what has come in below meanwhile. */
const Position = ({ list }: { list: ReversedListController }) => (
  <>
    <i hidden data-key="chat_detail_message_list_stable" />
    <i
      hidden
      data-key={`chat_detail_message_list_mode_${list.isAtEnd ? 'follow_tail' : 'browsing_history'}`}
    />
    {list.newRowCount > 0 && (
      <button type="button" class={css.tip} data-key="chat_detail_new_messages" onClick={() => list.toEnd()}>
        <svg width="12" height="12" viewBox="0 0 12 12" aria-hidden="true">
          <path d="M6 1.5v9M2 6.5l4 4 4-4" />
        </svg>
        {list.newRowCount} 条新消息
      </button>
    )}
  </>
)
