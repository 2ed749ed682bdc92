import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { AppEmojiTextEditingController } from '../../../logic/common/app_emoji_text_editing_controller'
import type { LiveRoomMessages } from '../../../logic/live_room/live_room'

/** What the user writes to the room. The room keeps the draft when the composer closes. */
export class RoomComposer extends Lifetime {
  readonly text = new AppEmojiTextEditingController()
  field: HTMLElement | null = null
  @reactive accessor isEmojiOpen: boolean
  @reactive accessor isSending = false

  constructor(
    private readonly messages: LiveRoomMessages,
    startsWithEmoji: boolean,
  ) {
    super()
    this.isEmojiOpen = startsWithEmoji
    const { composerDraft: text } = messages
    this.text.value = { text, start: text.length, end: text.length }
    this.effect(() => {
      messages.composerDraft = this.text.text
    })
    // The room empties the draft when a message is out, also one that was sent before this composer opened.
    this.effect(() => {
      if (messages.composerDraft === '') this.text.text = ''
    })
  }

  get canSend(): boolean {
    return this.text.text.trim() !== '' && !this.isSending
  }

  /** True when the message is out. Otherwise the user has been told why. */
  async send(): Promise<boolean> {
    if (!this.canSend) return false
    this.isSending = true
    const isSent = await this.messages.sendRoomMessage(this.text.text)
    this.isSending = false
    return isSent
  }

  toggleEmoji(): void {
    this.isEmojiOpen = !this.isEmojiOpen
    if (this.isEmojiOpen) this.field?.blur()
    else this.field?.focus()
  }
}
