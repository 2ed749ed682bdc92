import type { Page } from 'playwright-core'
import { at } from './find'
import { openLink } from './inside'

/** Opens a voice room, and waits until one is in. */
export async function enterRoom(phone: Page, roomId: string): Promise<void> {
  await openLink(phone, `/live-room?roomId=${roomId}`)
  // A handle on the view would keep it alive when one has left.
  await phone
    .locator(at(`live_room_bottom_bar_${roomId}`))
    .first()
    .waitFor()
}
