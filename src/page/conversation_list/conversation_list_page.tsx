import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { RefreshController } from '../../lib_base/controller/refresh_controller'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { ListPresses } from '../../lib_base/widgets/list/list_presses'
import { VirtualMasonry } from '../../lib_base/widgets/list/virtual_masonry'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { StateBusyWidget } from '../../lib_base/widgets/state/view_state_widget'
import { ConversationListLogic } from '../../logic/conversation_list/conversation_list_logic'
import { CommonPrimaryTabHeader } from '../common/bars/common_text_indicator'
import { ChatConnectionBanner } from '../common/chat/chat_connection_banner'
import { ChatEmptyState, ChatErrorState } from '../common/chat/chat_states'
import { CommonEasyRefresh } from '../common/list/common_easy_refresh'
import { showConversationActionSheet } from './conversation_action_sheet'
import { ConversationBannersView } from './conversation_banners_view'
import { ConversationListItem } from './conversation_list_item'
import css from './conversation_list_page.module.css'

interface ConversationListProps {
  readonly list: ConversationListLogic
  readonly route: Route
}

export const conversationListPage = definePage({
  create: () => new ConversationListLogic(),
  view: ({ logic, route }) => (
    <main class={css.page} data-key="conversation_list_page">
      <div class={css.header}>
        <CommonPrimaryTabHeader
          text="聊天"
          textKey="conversation_list_title"
          indicatorKey="conversation_list_title_underline"
        />
      </div>
      <Connection list={logic} />
      <div class={css.body}>
        {getPageStateView(
          logic,
          () => (
            <Conversations list={logic} route={route} />
          ),
          {
            busyWidget: (
              <div class={css.busy}>
                <StateBusyWidget />
              </div>
            ),
            emptyWidget: <NoConversations list={logic} route={route} />,
            errorWidget: <Failure list={logic} />,
          },
        )}
      </div>
    </main>
  ),
})

/** The banner unfolds when the connection is gone for longer, and keeps its words while it folds up. */
function Connection({ list }: Pick<ConversationListProps, 'list'>) {
  const { connectionHint } = list
  const last = useRef('')
  last.current = connectionHint || last.current
  return (
    <div
      class={css.connection}
      data-key={connectionHint ? 'conversation_list_connection_banner' : undefined}
      inert={!connectionHint}
    >
      <div class={css.folded}>
        <ChatConnectionBanner
          message={last.current}
          isBusy={list.isRefreshing}
          onRetry={list.canRetryConnection ? () => void list.retryConnection() : undefined}
          retryKey="conversation_list_retry_button"
          iconKey="conversation_list_connection_icon"
        />
      </div>
    </div>
  )
}

const Failure = ({ list }: Pick<ConversationListProps, 'list'>) => (
  <div class={css.instead} data-key="conversation_list_error">
    <ChatErrorState message={list.viewStateError?.message} onRetry={() => void list.retryConnection()} />
  </div>
)

const NoConversations = ({ list, route }: ConversationListProps) => (
  <div class={css.instead} data-key="conversation_list_empty_body">
    <ConversationBannersView banners={list.messageBanners} mayTurn={() => route.isVisible} />
    <div class={css.empty} data-key="conversation_list_empty">
      <ChatEmptyState title="还没有聊天记录" message="你聊过的人会出现在这里" />
    </div>
  </div>
)

function Conversations({ list, route }: ConversationListProps) {
  const scroller = useRef<HTMLElement | null>(null)
  const [refreshes] = useState(() => new RefreshController())
  useLayoutEffect(() => {
    const find = (id: string) => list.items.find((item) => item.id === id)
    const presses = new ListPresses({
      onTap(id) {
        const item = find(id)
        if (item) void list.openConversation(item)
      },
      onLongPress(id) {
        const item = find(id)
        if (item) void showConversationActionSheet(item, list.actions)
      },
    })
    return presses.attach(scroller.current!)
  }, [list])
  const refresh = async () => {
    await list.refreshConversations()
    return 'success' as const
  }
  const follow = () => {
    const { scrollTop, clientHeight } = scroller.current!
    list.followScroll(scrollTop, clientHeight)
  }
  return (
    <div class={css.list} onScrollCapture={follow}>
      <CommonEasyRefresh
        controller={refreshes}
        onRefresh={refresh}
        scrollerRef={(element) => {
          scroller.current = element
        }}
        dataKey="conversation_list_easy_refresh"
      >
        <div class={css.content} data-key="conversation_list_view">
          <ConversationBannersView banners={list.messageBanners} mayTurn={() => route.isVisible} />
          <div class={css.card}>
            <VirtualMasonry
              items={list.items}
              columns={1}
              rowGap={0}
              columnGap={0}
              rowsAhead={11}
              scroller={() => scroller.current}
              estimateHeight={() => 90}
              render={(item) => <ConversationListItem item={item} list={list} />}
              dataKey="conversation_list_card"
            />
          </div>
        </div>
      </CommonEasyRefresh>
    </div>
  )
}
