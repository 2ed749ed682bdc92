import type { Page } from 'playwright-core'
import { at, onTop } from './find'
import { openLink } from './inside'

/** The room that one is in, not one that is still going out of sight. */
export const inRoom = onTop('/live-room')

/** Opens a voice room, and waits until one is in. */
export async function enterRoom(phone: Page, roomId: string): Promise<void> {
  await openLink(phone, `/live-room?roomId=${roomId}`)
  // A handle on the view would keep it alive when one has left.
  await phone.locator(`${inRoom} ${at(`live_room_bottom_bar_${roomId}`)}`).waitFor()
}
