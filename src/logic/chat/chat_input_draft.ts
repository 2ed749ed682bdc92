import { signal } from '@preact/signals'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import { Turns } from '../../lib_base/util/turns'
import type { ImSessionManager } from '../../manager/im/im_session_manager'
import type { UserManager } from '../../manager/user/user_manager'
import { buildImConversationKey } from '../../model/im/im_conversation_identity'
import type { Clock } from '../../platform/clock/clock'
import type { AppLifeCycle } from '../../platform/host/app_life_cycle'
import type { Preferences } from '../../platform/preferences/preferences'
import type { ChatDraft, ChatScope } from './chat_detail'

const delayMs = 600

export interface ChatInputDraftParts {
  readonly chat: ChatScope
  readonly session: ImSessionManager
  readonly users: UserManager
  readonly preferences: Preferences
  readonly lifeCycle: AppLifeCycle
  readonly clock: Clock
  /** What whoever opened the chat proposes to write. */
  readonly proposal: string
}

/** What is left of a text that the user went on writing while its beginning was sent. */
export function textWithout(text: string, sent: string): string {
  const at = sent === '' ? -1 : text.indexOf(sent)
  if (at < 0) return text
  const rest = text.slice(0, at) + text.slice(at + sent.length)
  return rest.trim() === '' ? '' : rest
}

/** Keeps what the user has written and not sent yet. */
export class ChatInputDraft extends Lifetime implements ChatDraft {
  readonly revision = signal(0)
  text = ''
  /** The user has written, or everything that could be found was found. */
  #isSettled = false
  /** As it is kept; undefined while that is unknown. */
  #stored: string | undefined
  /** The text on its way has left the field. */
  #hasLeft = false
  #cancelTimer = () => {}
  readonly #writes = new Turns()
  readonly #noteKey: string

  constructor(private readonly parts: ChatInputDraftParts) {
    super(parts.clock)
    const { chat, users } = parts
    const place = buildImConversationKey(chat.conversationType, chat.targetUserId)
    this.#noteKey = `chat_draft_v1_${users.userId}_${place}`
    this.own(parts.lifeCycle.onChange((state) => state === 'hidden' && this.#saveAtOnce()))
  }

  /** Looks for what the user wrote before. Once the user has typed, nothing that is found touches the text. */
  async restore(): Promise<void> {
    const { chat, preferences, proposal, session } = this.parts
    if (this.#isSettled) return
    let found = chat.conversation.draft ?? ''
    if (session.hasConfig) {
      try {
        found = await session.getDraft(chat.conversation)
        this.#stored ??= found
      } catch (error) {
        logger.error(`聊天草稿远端恢复失败: targetUserId=${chat.targetUserId}`, { error })
      }
    }
    if (this.#isSettled) return
    const noted = preferences.get(this.#noteKey)
    this.#show(noted ?? (found.trim() === '' ? proposal.trim() : found))
    this.#isSettled = this.#stored !== undefined
    if (noted !== undefined) void this.flush()
  }

  onDraftChanged(text: string): void {
    this.#isSettled = true
    if (text === this.text) return
    this.text = text
    this.#cancelTimer()
    this.#cancelTimer = this.after(delayMs, () => void this.flush())
  }

  /** The text is on its way, and its message keeps it. */
  leave(text: string): void {
    this.#hasLeft = true
    this.#show(textWithout(this.text, text))
    void this.flush()
  }

  /**
   * The text was sent, or comes back into the field, unless the user writes something else there already. Of a chat
   * that has closed meanwhile, its message tells.
   */
  settle(text: string, isSent: boolean): void {
    const hasLeft = this.#hasLeft
    this.#hasLeft = false
    if (!this.isAlive) return
    this.#isSettled = true
    if (isSent && !hasLeft) this.#show(textWithout(this.text, text))
    if (!isSent && hasLeft && this.text.trim() === '') this.#show(text)
    void this.flush()
  }

  #show(text: string): void {
    if (text === this.text) return
    this.text = text
    this.revision.value++
  }

  flush(): Promise<void> {
    this.#cancelTimer()
    return this.#writes.run(() => this.#write())
  }

  /** What the stored draft lacks; undefined when it is as it should be. */
  get #unsaved(): string | undefined {
    const { chat, session } = this.parts
    const draft = this.text.trim() === '' ? '' : this.text
    const canStore = chat.targetUserId !== '' && session.hasConfig
    return this.#isSettled && canStore && draft !== this.#stored ? draft : undefined
  }

  async #write(): Promise<void> {
    const { chat, preferences, session } = this.parts
    const draft = this.#unsaved
    if (draft === undefined) return
    try {
      if (draft === '') await session.clearDraft(chat.conversation)
      else await session.saveDraft(chat.conversation, draft)
      this.#stored = draft
      preferences.remove(this.#noteKey)
    } catch (error) {
      const action = draft === '' ? 'clear' : 'save'
      const about = `targetUserId=${chat.targetUserId} action=${action} length=${draft.length}`
      logger.error(`聊天草稿写入失败: ${about}`, { error })
      // The session may have ended, as when the account is used elsewhere.
      this.#note(draft)
    }
  }

  /** A page that is reloaded, or that the phone ends, has no time left for the store. */
  #saveAtOnce(): void {
    const draft = this.#unsaved
    if (draft === undefined) return
    this.#note(draft)
    void this.flush()
  }

  #note(draft: string): void {
    try {
      this.parts.preferences.set(this.#noteKey, draft)
    } catch (error) {
      logger.warning(`聊天草稿暂存失败: error=${error}`)
    }
  }

  override close(): void {
    if (this.isAlive) void this.flush()
    super.close()
  }
}
