import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { ImService } from '../../sandbox/im/im_service'
import { at, onTop } from './find'
import { openLink } from './inside'
import type { Resident, Town } from './town'

/** The room that one is in, not one that is still going out of sight. */
export const inRoom = onTop('/live-room')

/** Opens a voice room, and waits until one is in. */
export async function enterRoom(phone: Page, roomId: string): Promise<void> {
  await openLink(phone, `/live-room?roomId=${roomId}`)
  // A handle on the view would keep it alive when one has left.
  await phone.locator(`${inRoom} ${at(`live_room_bottom_bar_${roomId}`)}`).waitFor()
}

/** Who has come in hears the room a moment later: what happens before then, their phone never tells. */
export async function hearRoom(town: Town, roomId: string, phones: readonly Resident[]): Promise<void> {
  const { rooms } = town.sandbox.service(ImService)
  await expect.poll(() => phones.every(({ userId }) => rooms.members(roomId).has(userId))).toBe(true)
}
