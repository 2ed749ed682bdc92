/*
 * Ties the parts of one conversation together and answers the page's questions about it. The
 * constructor builds the parts in the order of their needs, and `onInit` connects them to the
 * session's streams and starts the first load. An incoming message goes to the list, then to the
 * gift effects, then into the conversation, and last it is marked as read. What the page shows of
 * the other person, and whether one may write, is worked out on each access from the peer, the
 * loading and the session, so there is no copy here to keep up to date.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import { Reloads } from '../../lib_base/controller/reloads'
import { logger } from '../../lib_base/log/x_log'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import { UserManager } from '../../manager/user/user_manager'
import type { ChatBubbleSnapshot } from '../../model/decoration/chat_bubble_snapshot'
import type { ChatAvatarPresentationModel } from '../../model/im/chat_avatar_presentation_model'
import type { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import type { ImChatProfile } from '../../model/im/im_chat_profile'
import { ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import { normalizeImTargetUserId, resolveImConversationType } from '../../model/im/im_conversation_identity'
import type { ImReceivedMessage } from '../../model/im/im_session'
import { type AppLifeCycle, browserLifeCycle } from '../../platform/host/app_life_cycle'
import type { ImConversation, ImConversationType } from '../../platform/im/im_conversation'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import {
  type ChatMediaPickerService,
  WechatChatMediaPickerService,
} from '../../service/im/chat_media_picker_service'
import { ImApiGateway } from '../../service/im/im_api_gateway'
import { ImProfileStore } from '../../service/im/im_profile_store'
import { blockChanges } from '../../service/social/block_changes'
import { ChatAvatars } from './chat_avatars'
import type { ChatDetail } from './chat_detail'
import { ChatInputDraft } from './chat_input_draft'
import { ChatLoading, type ChatLoadOptions } from './chat_loading'
import { ChatMessageList } from './chat_message_list'
import { ChatMessageSender } from './chat_message_sender'
import { ChatPeer, type ChatPeerParts } from './chat_peer'
import { type ChatRoles, createChatRoles } from './chat_roles'

/**
 * Whatever is left out comes from the registry or from a default of its own, so a test can replace
 * a single part.
 */
export interface ChatDetailLogicOptions extends BaseLogicOptions {
  readonly session?: ImSessionManager
  readonly users?: UserManager
  readonly imApi?: ChatPeerParts['imApi']
  readonly profiles?: ChatPeerParts['profiles']
  readonly mediaPickerService?: ChatMediaPickerService
  readonly lifeCycle?: AppLifeCycle
  readonly preferences?: Preferences
  readonly createRoles?: (chat: ChatDetail) => ChatRoles
}

/** How the other one stands to the user. */
const statuses = {
  official: { text: '官方通知', isReachable: false },
  blocked: { text: '已拉黑', isReachable: false },
  takesOrders: { text: '可接单', isReachable: true },
  takesNoOrders: { text: '不可接单', isReachable: false },
  online: { text: '在线', isReachable: true },
  offline: { text: '离线', isReachable: false },
}

const notConfigured = '聊天服务配置缺失，请稍后重试'
/**
 * Stands for a missing connection and for a failed load alike.
 */
const connecting = '聊天服务连接中，请稍后再试'

/** One conversation: whom one talks to, whether one may write, and the roles that do the rest. */
export class ChatDetailLogic extends BaseLogic implements ChatDetail {
  readonly conversation: ImConversation
  readonly messages: ChatMessageList
  readonly sending: ChatMessageSender
  readonly draft: ChatInputDraft
  readonly gifts: ChatRoles['gifts']
  readonly giftEffects: ChatRoles['giftEffects']
  readonly voice: ChatRoles['voice']
  readonly skills: ChatRoles['skills']
  readonly actions: ChatRoles['actions']
  readonly #session: ImSessionManager
  readonly #users: UserManager
  readonly #lifeCycle: AppLifeCycle
  readonly #peer: ChatPeer
  readonly #avatars: ChatAvatars
  readonly #loading: ChatLoading
  /** How many pages show it now. */
  #viewers = 0
  /**
   * Field initialisers run before the constructor's body has set `#session`, so the session is
   * read inside the function, when a mark is due.
   */
  readonly #reads = new Reloads(() => this.#session.markConversationRead(this.conversation))

  constructor(args = new ImChatRouteArgs({ targetUserId: '' }), options: ChatDetailLogicOptions = {}) {
    // The options come after `viewState`, so a caller can start the chat in another state.
    super({ viewState: 'idle', ...options })
    // A default is evaluated only where its option is undefined: passing a part also spares the
    // lookup in the registry.
    const {
      session = registry.find(ImSessionManager),
      users = registry.find(UserManager),
      imApi = registry.find(ImApiGateway),
      profiles = registry.find(ImProfileStore),
      mediaPickerService: mediaPicker = new WechatChatMediaPickerService(),
      lifeCycle = browserLifeCycle,
      preferences = browserPreferences,
      createRoles = createChatRoles,
    } = options
    const { clock } = this
    const markRead = () => this.#markRead()
    // `skills` is set at the end of this constructor. The peer must not call this earlier, as
    // there would be nothing to load on.
    const onChange = () => void this.skills.loadIfNeeded()
    this.#session = session
    this.#users = users
    this.#lifeCycle = lifeCycle
    // Has to stand before the parts are made: they get `this`, and `targetUserId` and the
    // conversation's type are read from it.
    this.conversation = args.buildSdkConversation()
    this.#peer = new ChatPeer({ chat: this, imApi, profiles, profile: args.profile, onChange })
    this.#avatars = new ChatAvatars(users, this.#peer)
    this.messages = new ChatMessageList(this, session, users)
    const common = { chat: this, session, users, clock }
    const proposal = args.draftText
    this.draft = this.own(new ChatInputDraft({ ...common, lifeCycle, preferences, proposal }))
    const { draft, messages } = this
    // The user may have been silenced meanwhile.
    const onUnsent = () => void this.#peer.loadInfo()
    const serverNow = () => this.serverNow
    this.sending = new ChatMessageSender({
      ...common,
      messages,
      draft,
      mediaPicker,
      markRead,
      onUnsent,
      serverNow,
    })
    // Comes after the list, the draft and the peer, since it is handed all three.
    this.#loading = new ChatLoading({ ...common, messages, draft, peer: this.#peer, markRead })
    // Made last because the roles receive the whole chat: by now the conversation, the messages,
    // the draft and the sending are in place. Only the roles themselves are still undefined on it
    // while this runs.
    const roles = createRoles(this)
    this.gifts = roles.gifts
    this.giftEffects = roles.giftEffects
    this.voice = roles.voice
    this.skills = roles.skills
    this.actions = roles.actions
    // `in` also finds a method that an instance has from its class. Roles with nothing to end are
    // passed over.
    for (const role of Object.values(roles)) if ('close' in role) this.own(role)
  }

  /**
   * The listeners are set up before the load starts, so a message, a change of connection or a
   * block that comes during the load isn't missed.
   */
  protected override onInit(): void {
    super.onInit()
    this.listen(this.#session.receivedMessageStream, (received) => this.#receive(received))
    this.listen(this.#session.connectionStatusStream, (status) => this.#loading.follow(status))
    this.listen(blockChanges, ({ userId, isBlocked }) => {
      // Changes for other people come through here as well; without the check, blocking anyone
      // would close this chat's input.
      if (userId === this.targetUserId) this.#peer.applyBlocked(isBlocked)
    })
    // Coming back to the app marks what arrived in the background; `#markRead` itself still checks
    // that a page shows the chat.
    this.own(this.#lifeCycle.onChange((state) => state === 'resumed' && this.#markRead()))
    void this.skills.loadIfNeeded()
    void this.loadInitialData()
  }

  /**
   * An arrow function in a field, so it keeps its `this` when it is handed on as a callback.
   */
  loadInitialData = (options?: ChatLoadOptions): Promise<void> => this.#loading.load(options)

  async retryInitialize(): Promise<void> {
    logger.info(`聊天详情重试初始化: targetUserId=${this.targetUserId}`)
    await this.loadInitialData({ forceReconnect: true })
  }

  #receive({ message, offline }: ImReceivedMessage): void {
    const { messages } = this
    // A message that the list doesn't show ends here: no row, no effect and no read mark.
    if (!messages.shows(message)) return
    const row = messages.rowOf(message)
    messages.upsertMessage(row)
    // A gift delivered later, from the time offline, gets its row but doesn't start playing.
    if (!offline && row.giftContent) this.giftEffects.playNew(row)
    messages.applyToConversation(message)
    // Comes last because the mark is made for the conversation, which has to know the new message
    // first.
    this.#markRead()
  }

  /** A page shows the chat, until the result is called. */
  show(): () => void {
    // A count and not a flag: if two pages show the chat and one goes, it is still being looked
    // at.
    this.#viewers++
    // The first load marks what it finds as read by itself.
    if (!this.isInitializing) this.#markRead()
    // To be called once per `show`. A second call would take off the view of another page, and the
    // chat would stop being marked as read in front of the user.
    return () => void this.#viewers--
  }

  /** What comes while nobody looks, as in the background or below another page, is read when the user is back. */
  #markRead(): void {
    // Both are needed. Below another page the app is resumed but there are no viewers; in the
    // background there is a viewer but the app isn't resumed.
    const isSeen = this.#viewers > 0 && this.#lifeCycle.state === 'resumed'
    // Once the user has signed out, there is nothing left to mark.
    if (this.isAlive && isSeen && this.#users.isLogin) void this.#reads.run({ fresh: true })
  }

  // Whom one talks to

  get targetUserId(): string {
    // Normalised on each access, and it is this form that a block's `userId` is compared with.
    return normalizeImTargetUserId(this.conversation.targetId)
  }
  get conversationType(): ImConversationType {
    return resolveImConversationType({ conversation: this.conversation })
  }
  get isSystemConversation(): boolean {
    return this.conversationType === 'system'
  }
  get peerProfile(): ImChatProfile | undefined {
    return this.#peer.profile
  }
  get isPeerCompanion(): boolean {
    return this.#peer.isCompanion
  }
  get chatInfo(): ImChatInfoVm {
    return this.#peer.info
  }

  get pageTitle(): string {
    return this.#peer.title
  }
  get statusText(): string {
    return statuses[this.#status].text
  }
  get isPeerReachable(): boolean {
    return statuses[this.#status].isReachable
  }
  /**
   * The first match wins, so the order matters: a companion who is blocked reads 已拉黑, not 可接单. For
   * a companion the skill card decides and the profile's `available` plays no part. Anyone else
   * without a loaded profile counts as offline.
   */
  get #status(): keyof typeof statuses {
    if (this.isSystemConversation) return 'official'
    if (this.chatInfo.isBlocked) return 'blocked'
    if (this.isPeerCompanion) return this.skills.card ? 'takesOrders' : 'takesNoOrders'
    return this.peerProfile?.available ? 'online' : 'offline'
  }
  get peerAvatarPresentation(): ChatAvatarPresentationModel {
    return this.#avatars.peer
  }
  get selfAvatarPresentation(): ChatAvatarPresentationModel {
    return this.#avatars.self
  }
  get selfChatBubbleSnapshot(): ChatBubbleSnapshot | undefined {
    return this.#users.user.chatBubbleSnapshot
  }

  // Whether one may write

  get connectionHint(): string {
    // A status of nothing but spaces becomes the empty string, which means no hint.
    return this.#session.statusText.trim()
  }
  get initErrorMessage(): string {
    return this.#loading.errorMessage
  }
  get isInitializing(): boolean {
    return this.#loading.isInitializing
  }
  /**
   * A ban or a block doesn't hide the panel; it stays, and `inputNotice` gives the reason.
   */
  get shouldShowInputPanel(): boolean {
    return !this.isSystemConversation && this.chatInfo.showInput
  }
  /**
   * A ban is named before a block, so with both set the user reads of the ban. The empty string
   * means that the chat info holds nothing against writing.
   */
  get #blockReason(): string {
    const { banSendMsg, isBlocked, showInput } = this.chatInfo
    if (banSendMsg) return '您当前暂不可发送消息'
    if (isBlocked) return '你已拉黑对方，无法发送消息'
    return showInput ? '' : '当前会话不支持输入'
  }
  /**
   * Tells less than `sendUnavailableReason`: the connection isn't mentioned, and a missing
   * configuration only after loading, so no notice flashes up while the chat opens. A ban or block
   * shows at once.
   */
  get inputNotice(): string {
    const isNotConfigured = !this.isInitializing && !this.#session.hasConfig
    return this.#blockReason || (isNotConfigured ? notConfigured : '')
  }
  /**
   * Empty means that sending is possible; gifts and `canSendMessage` rely on that. The lasting
   * reasons come first and the connection last: a blocked person in a chat that is offline gives
   * the text about the block, not 聊天服务连接中.
   */
  get sendUnavailableReason(): string {
    if (this.#blockReason) return this.#blockReason
    if (this.targetUserId === '') return '缺少聊天对象，暂时无法发送消息'
    if (!this.#session.hasConfig) return notConfigured
    // The history may still be loading; only after a failed load nothing can be sent.
    return this.isIdle && this.#session.isConnected ? '' : connecting
  }
  get canSendMessage(): boolean {
    return this.sendUnavailableReason === ''
  }
}
