import { untracked } from '@preact/signals'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { Reloads } from '../../lib_base/controller/reloads'
import type { ViewState } from '../../lib_base/controller/view_state'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import { UserManager } from '../../manager/user/user_manager'
import { ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import type { ImConversationItemVm } from '../../model/im/im_view_models'
import type { AppBannerItem } from '../../model/system/app_banner'
import { nextMicros } from '../../platform/clock/clock'
import type { ImConversation } from '../../platform/im/im_conversation'
import { ImProfileStore } from '../../service/im/im_profile_store'
import { BannerApiService } from '../../service/system/banner_api_service'
import { ConversationActions } from './conversation_actions'
import { ConversationBanners } from './conversation_banners'
import { ConversationProfiles } from './conversation_profiles'
import { ConversationRows } from './conversation_rows'

export interface ConversationListLogicOptions extends BaseLogicOptions {
  readonly session?: ImSessionManager
  readonly users?: UserManager
  readonly profiles?: Pick<ImProfileStore, 'getCachedProfiles' | 'prefetchProfiles'>
  readonly bannerApi?: Pick<BannerApiService, 'fetchBanners'>
}

export interface ConversationRefresh {
  readonly forceReconnect?: boolean
  /** The user hasn't asked for it, and reads on meanwhile. */
  readonly silent?: boolean
}

/** How many rows' people are asked after once the list is there. */
const firstRows = 20

const log = (text: string) => logger.info(`会话列表: ${text}`)
const logError = (text: string, error: unknown) => logger.error(`会话列表: ${text}`, { error })

/** The message tab: whom one has talked to, the latest first. */
export class ConversationListLogic extends BaseLogic {
  @reactive private accessor tick = 0
  readonly actions: ConversationActions
  readonly #rows = new ConversationRows()
  readonly #session: ImSessionManager
  readonly #users: UserManager
  readonly #store: NonNullable<ConversationListLogicOptions['profiles']>
  readonly #profiles: ConversationProfiles
  readonly #banners: ConversationBanners
  readonly #refreshes = new Reloads(() => this.#refresh())
  #next: ConversationRefresh = {}
  /** The refresh that runs waits for a connection. */
  #isConnecting = false

  constructor(options: ConversationListLogicOptions = {}) {
    super(options)
    this.#session = options.session ?? registry.find(ImSessionManager)
    this.#users = options.users ?? registry.find(UserManager)
    this.#store = options.profiles ?? registry.find(ImProfileStore)
    this.#profiles = new ConversationProfiles(this, this.#rows, this.#store)
    this.#banners = new ConversationBanners(options.bannerApi ?? new BannerApiService(this.api), this.clock)
    this.actions = new ConversationActions(this.#session, this.#rows)
  }

  protected override onInit(): void {
    super.onInit()
    void this.refreshConversations()
    let isFirst = true
    this.effect(() => {
      void this.#session.conversationRevision
      if (!isFirst) untracked(() => void this.refreshConversations({ silent: true }))
      isFirst = false
    })
    this.every(60_000, () => this.tick++)
    this.listen(this.#session.messageStream, (message) => this.#rows.note(message))
    this.listen(this.#session.connectionStatusStream, (status) => {
      if (status !== 'connected') return
      void this.#banners.load({ silent: true })
      // A refresh that waits for the connection reads after it; one that reads already may miss what came with it.
      if (!this.#isConnecting) void this.refreshConversations({ silent: true })
    })
  }

  /** Rows show as soon as there are any. What is set here stands in their place. */
  override get state(): ViewState {
    return this.items.length > 0 ? 'idle' : super.state
  }
  get items(): readonly ImConversationItemVm[] {
    return this.#rows.items
  }
  /** Changes once a minute: a row's "10:01" holds for a day only. */
  get now(): number {
    void this.tick
    return this.clock.now()
  }
  get messageBanners(): readonly AppBannerItem[] {
    return this.#banners.items
  }
  get isRefreshing(): boolean {
    return this.#refreshes.isRunning
  }
  /** Empty while the connection is as it should be. */
  get connectionHint(): string {
    return this.#session.statusText.trim()
  }
  get canRetryConnection(): boolean {
    return this.#session.phase !== 'connecting'
  }

  /** Never fails. Who asks while it runs may know of something newer, so then it runs once more. */
  refreshConversations = (how: ConversationRefresh = {}): Promise<void> => {
    if (!this.isRefreshing) this.#next = how
    else {
      log('刷新已忽略: 正在加载')
      if (this.#isConnecting) void this.#showStored()
    }
    return this.#refreshes.run({ fresh: true })
  }

  retryConnection = async (): Promise<void> => {
    log('触发强制重连刷新')
    await this.refreshConversations({ forceReconnect: true })
  }

  /** The list has been scrolled. */
  followScroll(scrollTop: number, height: number): void {
    this.#profiles.follow(scrollTop, height)
  }

  openConversation = async (item: ImConversationItemVm): Promise<void> => {
    const { conversation, conversationType, profile, targetUserId } = item
    if (targetUserId === '') return AppToast.show('缺少聊天对象，暂时无法打开会话')
    const args = new ImChatRouteArgs({ conversation, conversationType, profile, targetUserId })
    await openPage('/chat/detail', args)
    if (!this.isAlive) return
    this.#profiles.introduceKnown([targetUserId])
    await this.refreshConversations({ silent: true })
  }

  async #refresh(): Promise<void> {
    const { forceReconnect = false, silent = false } = this.#next
    this.#next = { silent: true }
    // Asked for a connection without a user, the session clears up once more, and tells this list to refresh
    // again.
    if (!this.isAlive || !this.#users.isLogin) return
    const trace = `traceId=conversation_list_${nextMicros(this.clock)}`
    void this.#banners.load({ silent })
    if (!silent && this.items.length === 0) this.setBusy()
    log(`刷新开始: ${trace} forceReconnect=${forceReconnect} silent=${silent}`)
    try {
      await this.#load(trace, forceReconnect)
    } catch (error) {
      if (this.isAlive) this.#fail(trace, error)
    }
  }

  async #load(trace: string, forceReconnect: boolean): Promise<void> {
    const session = this.#session
    if (!session.hasConfig) throw new Error('聊天服务配置缺失，请稍后重试')
    this.#isConnecting = forceReconnect || !session.isConnected
    if (this.#isConnecting) await this.#showStored()
    const connection = session.ensureConnected({ forceReconnect })
    // With a connection there is nothing to wait for.
    if (this.#isConnecting) await connection
    this.#isConnecting = false
    const problem = this.connectionHint || '聊天服务连接失败，请稍后重试'
    let failure = session.isConnected ? undefined : new Error(problem)
    let conversations: readonly ImConversation[] = []
    try {
      conversations = await session.fetchConversations()
      log(`刷新获取会话成功: ${trace} total=${conversations.length}`)
    } catch (error) {
      logError(`刷新获取会话失败: ${trace}`, error)
      failure ??= error as Error
    }
    if (!this.isAlive) return
    if (conversations.length === 0 && failure) {
      if (this.items.length === 0) throw failure
      return
    }
    this.#show(conversations)
    log(`刷新成功: ${trace} itemCount=${conversations.length}`)
  }

  /** A connection may take its time; what this device knows is there at once. Never fails. */
  async #showStored(): Promise<void> {
    try {
      await this.#session.prepareLocalCache()
      const conversations = await this.#session.fetchConversations()
      if (this.isAlive && conversations.length > 0) this.#show(conversations)
    } catch (error) {
      logError('读取本地会话失败', error)
    }
  }

  #show(conversations: readonly ImConversation[]): void {
    const userIds = conversations.map(({ targetId }) => targetId)
    this.#rows.show(conversations, this.#store.getCachedProfiles(userIds))
    this.setEmpty()
    this.#profiles.forget()
    void this.#profiles.load(0, firstRows)
  }

  #fail(trace: string, error: unknown): void {
    logError(`刷新失败: ${trace}`, error)
    const message = BaseLogic.resolveErrorMessage(error, '加载会话列表失败')
    if (this.items.length > 0) AppToast.show(message)
    else this.setError(9999, message)
  }
}
