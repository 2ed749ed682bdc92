/*
 * Maps the back end's words for a role to the app's own, ignoring case. Whatever isn't known
 * becomes audience, the role with the fewest rights.
 */
import { readText } from '../../../lib_base/util/record_reader'

/** What a user is in a voice room. */
export type LiveRoomParticipantRole = 'audience' | 'speaker' | 'host' | 'admin' | 'reception'

/**
 * Keys must be lower case, as the lookups lower the value first. Audience needs no entry, being
 * the fallback.
 */
const roles: ReadonlyMap<string, LiveRoomParticipantRole> = new Map([
  ['speaker', 'speaker'],
  ['host', 'host'],
  ['admin', 'admin'],
  ['reception', 'reception'],
])

/** Snapshots use further words for the same. */
const snapshotRoles: typeof roles = new Map([
  ...roles,
  ['mic_user', 'speaker'],
  ['owner', 'host'],
  ['room_owner', 'host'],
  ['manager', 'admin'],
  ['moderator', 'admin'],
  ['assistant', 'reception'],
  ['receptionist', 'reception'],
])

export const readParticipantRole = (value: unknown): LiveRoomParticipantRole =>
  roles.get(readText(value).toLowerCase()) ?? 'audience'

/**
 * Here "owner" gives host, while readParticipantRole gives audience for it.
 */
export const readSnapshotRole = (value: unknown): LiveRoomParticipantRole =>
  snapshotRoles.get(readText(value).toLowerCase()) ?? 'audience'
