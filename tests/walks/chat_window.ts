import { ChatDetailLogic } from '../../src/logic/chat/chat_detail_logic'
import type { ChatRoles } from '../../src/logic/chat/chat_roles'
import { ConversationListLogic } from '../../src/logic/conversation_list/conversation_list_logic'
import { ImChatRouteArgs } from '../../src/model/im/im_chat_route_args'
import { fileStore } from '../../src/platform/files/browser_file_store'
import { ImApiGateway } from '../../src/service/im/im_api_gateway'
import { ImProfileStore } from '../../src/service/im/im_profile_store'
import type { AppPhone } from '../support/near/app_phone'
import { AppWindow } from '../support/near/app_window'

/** One window of the app with the list of the user's chats and, at times, one that is open. */
export class ChatWindow extends AppWindow {
  list: ConversationListLogic | undefined
  chat: ChatDetailLogic | undefined
  /** The numbers of the messages that the app was told of, as often as it was. */
  readonly heard: string[] = []
  #hide = () => {}
  readonly #imApi = new ImApiGateway(this.api)
  readonly #profiles = new ImProfileStore({
    currentUserId: () => this.users.userId,
    api: this.#imApi,
    preferences: this.phone.preferencesOf(this.page),
    clock: this.page.clock,
  })

  constructor(phone: AppPhone) {
    super(phone)
    this.im.messageStream.listen(({ messageUId, direction }) => {
      if (messageUId && direction === 'receive') this.heard.push(messageUId)
    })
  }

  override async begin(): Promise<void> {
    await super.begin()
    this.#closeAll()
    if (!this.phone.account) return
    this.run(() => {
      this.list = new ConversationListLogic({
        ...this.#services,
        bannerApi: { fetchBanners: async () => [] },
      })
      this.list.open()
    })
  }

  override async end(): Promise<void> {
    this.#closeAll()
    await super.end()
  }

  #closeAll(): void {
    this.closeChat()
    this.run(() => this.list?.close())
    this.list = undefined
  }

  get #services() {
    return { session: this.im, users: this.users, clock: this.page.clock, profiles: this.#profiles }
  }

  /** Puts the chat in the place of the one that is open. */
  openChat(targetUserId: string): void {
    this.closeChat()
    this.run(() => {
      const chat = new ChatDetailLogic(new ImChatRouteArgs({ targetUserId }), {
        ...this.#services,
        imApi: this.#imApi,
        lifeCycle: this.lifeCycle,
        preferences: this.phone.preferencesOf(this.page),
        mediaPickerService: { pickImages: async () => [], captureImage: async () => undefined },
        // Nothing of this is seen here.
        createRoles: () =>
          ({
            giftEffects: { playNew() {} },
            skills: { loadIfNeeded: async () => {} },
          }) as unknown as ChatRoles,
      })
      this.chat = chat
      chat.open()
      this.#hide = chat.show()
    })
  }

  closeChat(): void {
    const { chat } = this
    this.chat = undefined
    this.run(() => {
      this.#hide()
      chat?.close()
    })
    this.#hide = () => {}
  }

  /** The user does something in the chat that is open, if there is one. */
  async inChat(act: (chat: ChatDetailLogic) => unknown): Promise<void> {
    const { chat } = this
    if (chat) await this.run(() => act(chat))
  }

  /** In the chat that is open, else in the one with this person. */
  write(targetUserId: string, text: string): Promise<void> {
    if (!this.chat) this.openChat(targetUserId)
    return this.inChat(({ draft, sending }) => {
      draft.onDraftChanged(text)
      return sending.sendText(text)
    })
  }

  /** Everything in the chat that wasn't sent. */
  sendAgain(): Promise<void> {
    return this.inChat(async ({ messages, sending }) => {
      for (const row of messages.rows) if (row.sendState === 'failed') await sending.resendMessage(row)
    })
  }

  speak(): Promise<void> {
    return this.inChat(async ({ sending }) => {
      await fileStore.write('/voice.m4a', new Blob(['sound'], { type: 'audio/mp4' }))
      await sending.sendVoiceMessage(2_000, '/voice.m4a')
    })
  }
}
