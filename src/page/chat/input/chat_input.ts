import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import type { ChatDetail } from '../../../logic/chat/chat_detail'
import { AppEmojiTextEditingController } from '../../../logic/common/app_emoji_text_editing_controller'
import type { AppEmojiEntry } from '../../../model/common/app_emoji'

/**
 * What the user writes with: a field, and below it the phone's keyboard or the emoji. Only the field is drawn anew
 * while they write.
 */
export class ChatInput extends Lifetime {
  readonly text = new AppEmojiTextEditingController()
  field: HTMLElement | null = null
  @reactive accessor isEmojiOpen = false
  /** The emoji take over the keyboard's place, or leave it to the keyboard. */
  @reactive accessor isForKeyboard = false
  readonly #chat: ChatDetail

  constructor(chat: ChatDetail) {
    super()
    this.#chat = chat
    this.own(chat.draft.revision.subscribe(() => this.showDraft()))
  }

  /** Shows the chat's draft, which another page of the same chat may have changed. */
  showDraft(): void {
    const { text } = this.#chat.draft
    if (this.text.text !== text) this.text.value = { text, start: text.length, end: text.length }
  }

  /** The text leaves the field once its message stands in the chat. */
  send(): void {
    if (!this.isEmojiOpen) this.field?.focus()
    void this.#chat.sending.sendText(this.text.text)
  }

  addEmoji(entry: AppEmojiEntry): void {
    this.text.insertEmoji(entry)
    this.#chat.draft.onDraftChanged(this.text.text)
  }

  deleteLast(): void {
    this.text.deleteBeforeSelection()
    this.#chat.draft.onDraftChanged(this.text.text)
  }

  toggleEmoji(): void {
    if (this.isEmojiOpen) {
      this.showKeyboard()
      this.field?.focus()
    } else {
      this.isForKeyboard = this.#isKeyboardUp
      this.isEmojiOpen = true
      this.field?.blur()
    }
  }

  /** The field has been tapped. */
  showKeyboard(): void {
    this.isForKeyboard = true
    this.isEmojiOpen = false
  }

  /** Puts the keyboard and the emoji away: the user turns to the messages. */
  rest(): void {
    this.isForKeyboard = false
    this.isEmojiOpen = false
    this.field?.blur()
  }

  get #isKeyboardUp(): boolean {
    return !!this.field?.closest('[data-keyboard]')
  }
}
