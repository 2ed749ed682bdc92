/*
 * Checks which seat and settings rights each role has, and that no role gets past the rules on
 * taken seats, the host's seat and direct access to the mic.
 */
import { expect, test } from 'vitest'
import { emptySeat } from '../room/live_room_entry_preview'
import { LiveRoomPermissionPolicy } from './live_room_permission_policy'

const hostSeat = { ...emptySeat, isHost: true }
const guestSeat = { ...emptySeat, seatIndex: 3 }

test.each([
  ['host', 'host seat, guest seat, invite, settings'],
  ['admin', 'guest seat, invite, settings'],
  ['reception', 'guest seat, invite'],
  ['speaker', ''],
  ['audience', ''],
  [undefined, ''],
] as const)('on empty seats %s may: %s', (role, expected) => {
  // The undefined role stands for somebody who hasn't entered the room yet.
  const policy = new LiveRoomPermissionPolicy(role)
  const rights = {
    'host seat': policy.canDirectSelfUpToSeat(hostSeat, true),
    'guest seat': policy.canDirectSelfUpToSeat(guestSeat, true),
    invite: policy.canInviteUserToSeat(guestSeat),
    settings: policy.canManageRoomSettings,
  }
  // Joining the names of the granted rights lets one string per role show both missing and surplus
  // rights.
  expect(
    Object.entries(rights)
      .flatMap(([right, isGiven]) => (isGiven ? right : []))
      .join(', '),
  ).toBe(expected)
  // These four are refused to every role, the host included.
  const taken = { ...guestSeat, status: 'occupied' } as const
  const refused = [
    policy.canInviteUserToSeat(hostSeat),
    policy.canInviteUserToSeat(taken),
    policy.canDirectSelfUpToSeat(taken, true),
    policy.canDirectSelfUpToSeat(guestSeat, false),
  ]
  expect(refused).not.toContain(true)
})
