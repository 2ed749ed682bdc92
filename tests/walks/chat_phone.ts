import { AppPhone } from '../support/near/app_phone'
import { ChatWindow } from './chat_window'

/** Somebody's phone, on which they chat. */
export class ChatPhone extends AppPhone<ChatWindow> {
  /** It has refused to store something. */
  hadNoRoom = false
  /** A window was closed, and what it was sending stays open until the next start. */
  hasClosedWindow = false
  /** The last messages of the chats that were deleted here, by the other one. */
  readonly deleted = new Map<string, string>()

  protected createWindow(): ChatWindow {
    return new ChatWindow(this)
  }

  /** The next things that are to be stored find no room. */
  loseRoom(): void {
    if (!this.window) return
    this.hadNoRoom = true
    this.window.page.refusedWrites = 5
  }

  closeWindow(): void {
    if (this.windows.length < 2) return
    this.hasClosedWindow = true
    this.window?.vanish()
  }

  /** The window loads anew, and shows the same chat. */
  reload(): void {
    const { window } = this
    const targetUserId = window?.chat?.targetUserId
    window?.look('hidden')
    window?.vanish()
    const next = this.openWindow()
    if (this.account && targetUserId) next.openChat(targetUserId)
  }
}
