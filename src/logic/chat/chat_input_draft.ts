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
  readonly restored = signal('')
  text = ''
  /** The user has written, or everything that could be found was found. */
  #isSettled = false
  /** As it is kept; undefined while that is unknown. */
  #stored: string | undefined
  /** A text on its way: its message keeps it, so the draft needn't. */
  #leaving = ''
  #cancelTimer = () => {}
  readonly #writes = new Turns()

  constructor(private readonly parts: ChatInputDraftParts) {
    super(parts.clock)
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
    this.text = noted ?? (found.trim() === '' ? proposal.trim() : found)
    this.restored.value = this.text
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

  /** The text is on its way. Its message is kept, so the draft needn't keep it too. */
  leave(text: string): void {
    this.#leaving = text
    void this.flush()
  }

  /** The text was sent, or stays in the field. Of a chat that has closed meanwhile, its message tells. */
  settle(text: string, isSent: boolean): void {
    if (!this.isAlive) return
    this.#leaving = ''
    this.#isSettled = true
    if (isSent) this.text = textWithout(this.text, text)
    void this.flush()
  }

  flush(): Promise<void> {
    this.#cancelTimer()
    return this.#writes.run(() => this.#write())
  }

  /** What the stored draft lacks; undefined when it is as it should be. */
  get #unsaved(): string | undefined {
    const { chat, session } = this.parts
    const rest = textWithout(this.text, this.#leaving)
    const draft = rest.trim() === '' ? '' : rest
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
    }
  }

  /** A page that is reloaded, or that the phone ends, has no time left for the store. */
  #saveAtOnce(): void {
    const draft = this.#unsaved
    if (draft === undefined) return
    try {
      this.parts.preferences.set(this.#noteKey, draft)
    } catch (error) {
      logger.warning(`聊天草稿暂存失败: error=${error}`)
    }
    void this.flush()
  }

  get #noteKey(): string {
    const { chat, users } = this.parts
    return `chat_draft_v1_${users.userId}_${buildImConversationKey(chat.conversationType, chat.targetUserId)}`
  }

  override close(): void {
    if (this.isAlive) void this.flush()
    super.close()
  }
}
