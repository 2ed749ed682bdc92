/*
 * Draws a chat from a ChatDetailLogic that is shared by tag: the route's arguments give both the
 * tag and, when a new logic has to be made, its constructor argument. The parts of the page read
 * that logic and hand taps back to it, while a ChatInput belonging to the route holds what is
 * being written. Visibility drives the rest: when the route comes into view the draft is shown and
 * the logic is told, and when it is covered or removed both are undone.
 */
import { useLayoutEffect, useState } from 'preact/hooks'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { AppSystemUiRegion } from '../../lib_base/widgets/basic/app_system_ui_region'
import type { ChatDetail } from '../../logic/chat/chat_detail'
import { ChatDetailLogic } from '../../logic/chat/chat_detail_logic'
import { buildImChatDetailLogicTag, ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import { darkIcons } from '../../platform/system_bars/system_bars'
import { ChatConnectionBanner } from '../common/chat/chat_connection_banner'
import { ChatEmptyState, ChatErrorState } from '../common/chat/chat_states'
import { ChatAppBar } from './chat_app_bar'
import css from './chat_detail_page.module.css'
import { ChatGiftEffectsView } from './gift/chat_gift_effects_view'
import { ChatInput } from './input/chat_input'
import { ChatInputPanel } from './input/chat_input_panel'
import { ChatDetailMessageList } from './message_list'
import { showChatSkillSwitchSheet } from './sheets/chat_skill_switch_sheet'
import { ChatSkillTagCardSlot } from './skill_card/chat_skill_tag_card_slot'

/**
 * Arguments of another class count as none, so the tag and the logic below are made from the same
 * value.
 */
const argsOf = ({ args }: Route) => (args instanceof ImChatRouteArgs ? args : undefined)

export const chatDetailPage = definePage({
  share: (route) => ({ as: ChatDetailLogic, tag: buildImChatDetailLogicTag(argsOf(route)) }),
  create: (route) => new ChatDetailLogic(argsOf(route)),
  // A route that has an outer page leaves the system bars to that page; only one that stands alone
  // sets the dark icons.
  view: ({ logic, route }) =>
    route.page ? (
      <ChatDetailPage chat={logic} route={route} />
    ) : (
      <AppSystemUiRegion style={darkIcons}>
        <ChatDetailPage chat={logic} route={route} />
      </AppSystemUiRegion>
    ),
})

interface ChatDetailPageProps {
  readonly chat: ChatDetailLogic
  readonly route: Route
}

/** Two people's chat, as a page of its own or in a voice room's sheet. */
function ChatDetailPage({ chat, route }: ChatDetailPageProps) {
  // The initializer runs once, so redraws keep the same ChatInput and with it the text, the cursor
  // and the emoji state.
  const [input] = useState(() => route.own(new ChatInput(chat)))
  const { isVisible } = route
  // The draft is compared each time the page comes into view, before the browser paints, so an
  // outdated text is not seen first. While the route is hidden no cleanup is registered, so show()
  // and hide() stay paired.
  useLayoutEffect(() => {
    if (!isVisible) return
    input.showDraft()
    const hide = chat.show()
    return () => {
      hide()
      // The page that now covers the chat may have its own sound.
      void chat.voice.stop()
    }
  }, [isVisible, chat, input])
  return (
    <main class={css.page} data-key="chat_detail_page">
      <ChatAppBar chat={chat} onBack={() => route.close()} />
      <Connection chat={chat} />
      <div class={css.room}>
        <SkillCard chat={chat} />
        <div class={css.body} onClick={() => input.rest()}>
          <Messages chat={chat} />
        </div>
      </div>
      {chat.shouldShowInputPanel && <ChatInputPanel chat={chat} input={input} />}
      <ChatGiftEffectsView chat={chat} />
    </main>
  )
}

const Connection = ({ chat }: { chat: ChatDetail }) =>
  chat.connectionHint ? (
    <ChatConnectionBanner message={chat.connectionHint} onRetry={() => void chat.retryInitialize()} />
  ) : null

const SkillCard = ({ chat }: { chat: ChatDetail }) => (
  <ChatSkillTagCardSlot
    card={chat.skills.card}
    isExpanded={chat.skills.shouldShowCard && chat.skills.isCardExpanded}
    onOrder={() => void chat.skills.openOrderConfirm()}
    onSwitch={() => void showChatSkillSwitchSheet(chat)}
  />
)

function Messages({ chat }: { chat: ChatDetailLogic }) {
  // Empty is asked before error, so a chat for which both hold shows the greeting and no retry.
  if (chat.isEmpty) return <ChatEmptyState title="还没有消息记录" message="发个招呼，开始聊天吧" />
  if (chat.isError)
    return <ChatErrorState message={chat.initErrorMessage} onRetry={() => void chat.retryInitialize()} />
  return <ChatDetailMessageList chat={chat} />
}
