/*
 * Shows the chat's message list with made-up messages, so that its looks can be seen without a
 * real conversation. Each page creates a `SampleChatLogic`, whose `chat` getter presents a few
 * local fields in the shape of a `ChatDetail`. The footer buttons and the loading of older
 * messages change those fields, and the getters inside `chat` pass the current values to the list.
 * One table of pages feeds both the routes and the entries that open them.
 */
import type { SampleGroup } from '../../lib_base/comm/sample'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { appNavigator } from '../../lib_base/routers/navigator'
import { definePage } from '../../lib_base/routers/page_entry'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import type { ChatDetail } from '../../logic/chat/chat_detail'
import { chatMessageRow } from '../../logic/chat/chat_message_row'
import { ChatBubbleSnapshot } from '../../model/decoration/chat_bubble_snapshot'
import { noInsets } from '../../model/decoration/edge_insets'
import { ChatAvatarPresentationModel } from '../../model/im/chat_avatar_presentation_model'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import type { ImMessage } from '../../platform/im/im_message'
import css from './chat.samples.module.css'
import { history, media, notices, sampleText } from './chat_messages.samples'
import { ChatDetailMessageList } from './message_list'

interface Look {
  /** Both people wear a bubble, and the other one an avatar frame. */
  readonly isWorn?: boolean
  /**
   * Takes away the footer, the input panel and further history.
   */
  readonly isSystemConversation?: boolean
}

/** As much of a chat as its messages need. */
export class SampleChatLogic extends BaseLogic {
  @reactive accessor rows: readonly ImChatMessageVm[]
  @reactive accessor isLoadingMore = false
  /**
   * The `stableKey` of the row whose voice message plays, or empty for none, so no more than one
   * plays at a time.
   */
  @reactive accessor playing = ''
  /**
   * Counts the user's own new messages and is not reactive itself; `say` replaces `rows`, which
   * is, in the same call.
   */
  sent = 0

  constructor(
    messages: readonly ImMessage[],
    private readonly look: Look,
  ) {
    super()
    this.rows = messages.map((message) => chatMessageRow(message, 'me'))
  }

  get chat(): ChatDetail {
    // Inside the nested getters `this` would be the small object around them, so the logic needs a
    // name they can close over.
    const logic = this
    const { isWorn, isSystemConversation } = this.look
    const says = (text: string) => async () => void AppToast.show(text)
    const chat = {
      isSystemConversation,
      isInitializing: false,
      shouldShowInputPanel: !isSystemConversation,
      pageTitle: '月亮',
      peerProfile: isWorn ? { displayName: '月亮', chatBubble: bubble('berry', '#A8325F') } : undefined,
      peerAvatarPresentation: person(`${media}/faces/3.webp`, '月亮', isWorn ? 'moon' : ''),
      selfAvatarPresentation: person('', '我'),
      selfChatBubbleSnapshot: isWorn ? bubble('starry', '#FFFFFF', 'sticker_star.webp') : undefined,
      messages: {
        // A getter, not a copied value: a `chat` object that is held on to still gives the latest
        // rows after `rows` is replaced. The getters below work the same way.
        get rows() {
          return logic.rows
        },
        get imagePreviewMessages() {
          return logic.rows.filter((row) => row.isImageLike)
        },
        get isLoadingMore() {
          return logic.isLoadingMore
        },
        hasMoreHistory: !isSystemConversation,
        // Since `hasMoreHistory` stays true for ordinary chats, older messages can be loaded
        // without end.
        loadMoreHistory: () => logic.loadOlder(),
      },
      sending: {
        get localSendCounter() {
          return logic.sent
        },
        resendMessage: says('再发一次'),
      },
      voice: {
        isPlaying: (key: string) => logic.playing === key,
        // With `a` playing, a tap on `b` moves the mark to `b`, and a second tap on `b` clears it.
        async toggle({ stableKey }: ImChatMessageVm) {
          logic.playing = logic.playing === stableKey ? '' : stableKey
        },
      },
      giftEffects: { replay: says('重播礼物') },
      actions: {
        callAgain: says('再打一次'),
        openCompanionSpace: says('对方的空间'),
        openMySpace: says('我的空间'),
      },
    }
    // The cast hides from the compiler that most of a `ChatDetail` is absent. When the message
    // list starts to read another member, it must be added above by hand, or it is undefined at
    // run time.
    return chat as unknown as ChatDetail
  }

  say(isOwn: boolean): void {
    // Builds a new array because the accessor notices an assignment, not a push into the old one.
    this.rows = [...this.rows, chatMessageRow(sampleText(isOwn), 'me')]
    if (isOwn) this.sent++
  }

  /**
   * Acts like a slow server: after 600 ms it puts 20 messages in front of the others. Indexes 0,
   * 3, 6 and so on up to 18 are the user's own, which makes 7 against 13 from the other side.
   */
  async loadOlder(): Promise<void> {
    // The flag is set before the wait, so calls made meanwhile return at once and no batch is
    // added twice.
    if (this.isLoadingMore) return
    this.isLoadingMore = true
    await new Promise((done) => this.after(600, () => done(undefined)))
    const older = Array.from({ length: 20 }, (_, at) => chatMessageRow(sampleText(at % 3 === 0), 'me'))
    // `rows` is read after the wait, so messages said during it are kept.
    this.rows = [...older, ...this.rows]
    this.isLoadingMore = false
  }
}

/**
 * With no corner given, `cornerAnimation` is the empty string instead of an object with a URL that
 * ends in a bare folder.
 */
const bubble = (name: string, textColor: string, corner = '') =>
  ChatBubbleSnapshot.fromJson({
    chatBubbleMaterialUrl: `${media}/bubbles/${name}.webp`,
    textColor,
    cornerAnimation: corner && { topRightUrl: `${media}/effects/${corner}` },
  })

/**
 * An empty `frame` stays empty for the same reason; `moon` becomes a path ending in
 * `/frames/moon.webp`.
 */
const person = (avatarUrl: string, fallbackText: string, frame = '') =>
  new ChatAvatarPresentationModel({
    avatarUrl,
    fallbackText,
    avatarFrameUrl: frame && `${media}/frames/${frame}.webp`,
    frameInsets: noInsets,
  })

const page = (messages: readonly ImMessage[], look: Look = {}) =>
  definePage({
    // Each logic maps the messages into its own array, so what is said on one page doesn't show up
    // on another that uses the same `history`.
    create: () => new SampleChatLogic(messages, look),
    view: ({ logic }) => (
      <main class={css.page}>
        <ChatDetailMessageList chat={logic.chat} />
        {!look.isSystemConversation && (
          <footer class={css.bar}>
            <XButton variant="dialogSecondary" text="对方说话" onPressed={() => logic.say(false)} />
            <XButton variant="dialogPrimary" text="自己说话" onPressed={() => logic.say(true)} />
          </footer>
        )}
      </main>
    ),
  })

/**
 * Each key is the sample's title and also the last part of its route name.
 */
const pages = {
  每一种消息: page(history),
  戴着装扮: page(history, { isWorn: true }),
  系统通知: page(notices, { isSystemConversation: true }),
  还没有消息: page([]),
}

/**
 * Both lists come from the same keys, so the name that `open` pushes matches a registered page.
 * The pages already exist, and `load` is async only to fit the shape of an entry.
 */
export const samples: SampleGroup = {
  title: '聊天的消息',
  pages: Object.entries(pages).map(([name, page]) => ({ name: `/samples/${name}`, load: async () => page })),
  samples: Object.keys(pages).map((name) => ({ name, open: () => appNavigator.push(`/samples/${name}`) })),
}
