/** What the public sees of a room. */
export interface RoomProfile {
  readonly name: string
  readonly coverUrl: string
  readonly themeId: string
  readonly announcement: string
}

export interface Seat {
  /** '' where nobody sits. */
  readonly userId: string
  /** Whether a moderator has silenced who sits there. */
  readonly isMuted: boolean
}

/** Somebody's wish for a seat, and what has become of it. */
export interface Application {
  readonly id: string
  readonly status: 'PENDING' | 'REJECTED' | 'EXPIRED' | 'CANCELED'
  readonly seatIndex: number | null
  readonly appliedAt: number
  readonly expiresAt: number
  /** Why it was rejected. */
  readonly reason: string
}

/** Somebody in a room. */
export interface Member {
  readonly userId: string
  /** '' for those who were there before anybody had a phone: they stay without a heartbeat. */
  readonly deviceId: string
  readonly application?: Application
}

type StaffRole = 'admin' | 'reception'
export type Role = 'host' | StaffRole | 'speaker' | 'audience'

export interface Room {
  readonly id: string
  readonly ownerUserId: string
  /** What goes on in it, in a word. */
  readonly tag: string
  readonly reviewStatus: 'PENDING_REVIEW' | 'APPROVED' | 'REJECTED'
  readonly published: RoomProfile | null
  readonly pending: RoomProfile | null
  /** When the pending profile came. */
  readonly submittedAt: number
  readonly rejectReason: string
  readonly isOpen: boolean
  /** One of those that are there from the start. */
  readonly isSample?: true
  /** There once its owner has opened it. */
  readonly openedAt?: number
  /** New at each opening. */
  readonly sessionId: string
  /** Rises with each change. */
  readonly revision: number
  /** The host's, and ten more. */
  readonly seats: readonly Seat[]
  /** In the order in which they came. */
  readonly members: readonly Member[]
  readonly staff: Readonly<Record<string, StaffRole>>
  readonly bannedUserIds: readonly string[]
  readonly heat: number
  /** What everybody was given since the room opened, in diamonds. */
  readonly charm: Readonly<Record<string, number>>
  /** Stands above the room's messages. */
  readonly featured: { readonly userId: string; readonly message: string } | null
}

export const emptySeats: readonly Seat[] = Array.from({ length: 11 }, () => ({ userId: '', isMuted: false }))

export const memberOf = (room: Room, userId: string): Member | undefined =>
  room.members.find((member) => member.userId === userId)

/** -1 for who has none. */
export const seatIndexOf = (room: Room, userId: string): number =>
  room.seats.findIndex((seat) => seat.userId === userId)

export function roleOf(room: Room, userId: string): Role {
  if (userId === room.ownerUserId) return 'host'
  return room.staff[userId] ?? (seatIndexOf(room, userId) >= 0 ? 'speaker' : 'audience')
}

export const isModerator = (room: Room, userId: string): boolean =>
  ['host', 'admin', 'reception'].includes(roleOf(room, userId))

/** Who waits for a seat, the first first. */
export const applicantsOf = (room: Room): readonly (Member & { readonly application: Application })[] =>
  room.members
    .flatMap((member) => {
      const { application } = member
      return application?.status === 'PENDING' ? [{ ...member, application }] : []
    })
    .sort((a, b) => a.application.appliedAt - b.application.appliedAt)

// What changes when somebody sits down, gets up or goes

export const withSeat = (room: Room, seatIndex: number, userId: string): Pick<Room, 'seats'> => ({
  seats: room.seats.map((seat, at) => {
    if (at === seatIndex) return { userId, isMuted: false }
    return seat.userId === userId && userId !== '' ? { userId: '', isMuted: false } : seat
  }),
})

export const withoutSeat = (room: Room, userId: string): Pick<Room, 'seats'> =>
  withSeat(room, seatIndexOf(room, userId), '')

export const withoutMember = (room: Room, userId: string): Pick<Room, 'seats' | 'members'> => ({
  ...withoutSeat(room, userId),
  members: room.members.filter((member) => member.userId !== userId),
})

export const withApplication = (
  room: Room,
  userId: string,
  application: Application | undefined,
): Pick<Room, 'members'> => ({
  members: room.members.map((member) =>
    member.userId === userId
      ? { userId, deviceId: member.deviceId, ...(application && { application }) }
      : member,
  ),
})
