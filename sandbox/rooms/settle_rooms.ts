/*
 * Turns the sample list into open, approved rooms, seating the accounts found by mobile number.
 * One dice serves the shuffle, the guest counts, heat and charm, so the order of the draws
 * matters.
 */
import type { Accounts } from '../accounts/accounts'
import { people } from '../accounts/people'
import { Dice } from '../core/dice'
import { emptySeats, type Room } from './room'
import { sampleRooms } from './sample_rooms'

/**
 * Opens the rooms that are there from the start, with people in them; everybody is in one at most. The first belongs
 * to 13800000001, and has a moderator (13800000004) and a receptionist (13800000002).
 */
export function settleRooms(accounts: Accounts, add: (room: Omit<Room, 'id'>) => Room): void {
  const dice = new Dice(23)
  // Whoever has no account vanishes here, as the empty array is flattened away, and those behind
  // move up a place. The next line gives out roles by position, so the order of people counts.
  const residents = people.flatMap(({ mobile = '' }) => accounts.findBy('mobile', mobile)?.userId ?? [])
  const [owner = '', receptionist = '', guest = '', moderator = '', ...others] = residents
  const guests = dice.shuffle(others)
  // Hosts are cut out of the guests, so that nobody who hosts a room is also seated in another.
  const hosts = [owner, ...guests.splice(0, sampleRooms.length - 1)]
  for (const [at, [name, tag, themeId, , announcement]] of sampleRooms.entries()) {
    const isFirst = at === 0
    const host = hosts[at] ?? ''
    // Splicing uses guests up: once none are left, a room has its host alone.
    const seated = [host, ...(isFirst ? [moderator, guest] : guests.splice(0, dice.roll(1, 2)))]
    const published = { name, coverUrl: `/media/rooms/${at + 1}.webp`, themeId, announcement }
    // The members' empty device ids exempt them from the heartbeat check in Stays.
    add({
      ownerUserId: host,
      tag,
      reviewStatus: 'APPROVED',
      published,
      pending: null,
      submittedAt: 0,
      rejectReason: '',
      isOpen: true,
      isSample: true,
      sessionId: `session-${at + 1}`,
      revision: 1,
      seats: emptySeats.map((seat, index) => ({ ...seat, userId: seated[index] ?? '' })),
      members: [...seated, ...(isFirst ? [receptionist] : [])].map((userId) => ({ userId, deviceId: '' })),
      staff: isFirst ? { [moderator]: 'admin', [receptionist]: 'reception' } : {},
      bannedUserIds: [],
      heat: Math.round((dice.roll(200, 1300) / 10) ** 2),
      charm: Object.fromEntries(seated.map((userId) => [userId, dice.roll(0, 900)])),
      featured: isFirst ? { userId: moderator, message: '点歌请先上麦，跑调也有掌声' } : null,
    })
  }
}
