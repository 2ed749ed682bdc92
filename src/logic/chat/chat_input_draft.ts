import { signal } from '@preact/signals'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import { Turns } from '../../lib_base/util/turns'
import type { ImSessionManager } from '../../manager/im/im_session_manager'
import type { Clock } from '../../platform/clock/clock'
import type { AppLifeCycle } from '../../platform/host/app_life_cycle'
import type { ChatDraft, ChatScope } from './chat_detail'

const delayMs = 600

export interface ChatInputDraftParts {
  readonly chat: ChatScope
  readonly session: ImSessionManager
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
    this.own(parts.lifeCycle.onChange((state) => void (state === 'hidden' && this.flush())))
  }

  /** Looks for what the user wrote before. */
  async restore(): Promise<void> {
    const { chat, session, proposal } = this.parts
    this.#find(chat.conversation.draft?.trim())
    if (session.hasConfig) {
      try {
        const draft = await session.getDraft(chat.conversation)
        if (this.#isSettled) return
        this.#stored = draft
        this.#find(draft)
      } catch (error) {
        logger.error(`聊天草稿远端恢复失败: targetUserId=${chat.targetUserId}`, { error })
      }
    }
    if (this.text === '') this.#find(proposal.trim())
    this.#isSettled = this.#stored !== undefined
  }

  #find(text = ''): void {
    if (this.#isSettled || text.trim() === '') return
    this.text = text
    this.restored.value = text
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

  /** The text was sent, or stays in the field. */
  settle(text: string, isSent: boolean): void {
    this.#leaving = ''
    this.#isSettled = true
    if (isSent) this.text = textWithout(this.text, text)
    void this.flush()
  }

  flush(): Promise<void> {
    this.#cancelTimer()
    return this.#writes.run(() => this.#write())
  }

  async #write(): Promise<void> {
    const { chat, session } = this.parts
    const rest = textWithout(this.text, this.#leaving)
    const draft = rest.trim() === '' ? '' : rest
    if (!this.#isSettled || draft === this.#stored || chat.targetUserId === '' || !session.hasConfig) return
    try {
      if (draft === '') await session.clearDraft(chat.conversation)
      else await session.saveDraft(chat.conversation, draft)
      this.#stored = draft
    } catch (error) {
      const action = draft === '' ? 'clear' : 'save'
      const about = `targetUserId=${chat.targetUserId} action=${action} length=${draft.length}`
      logger.error(`聊天草稿写入失败: ${about}`, { error })
    }
  }

  override close(): void {
    if (this.isAlive) void this.flush()
    super.close()
  }
}
