/*
 * These tests hand maps of entry texts to the parsers and check both what comes out and how often
 * a warning is logged. The parsers remember the last value read under each key at module level, so
 * that memory passes from one test to the next. It does no harm here, because a remembered result
 * is used only for an identical value.
 */
import { expect, test, vi } from 'vitest'
import { logger } from '../../../lib_base/log/x_log'
import {
  parseRealtimeMembersFromEntries,
  parseRealtimeRoomFromEntries,
  parseRealtimeStateFromEntries,
  readFloatingBannerVersion,
} from './live_room_chatroom_entries'

const entries = (texts: Record<string, unknown>) => new Map(Object.entries(texts))

test('the entries tell a room, its seats, who is there and who waits', () => {
  const state = parseRealtimeStateFromEntries(
    entries({
      'vt-room': '{"roomId":"r","sessionRevision":12}',
      'vt-seats': '[{"seatIndex":"3","status":"MUTED","userId":7},"broken"]',
      'vt-members': '[{"userId":"a"},{"userId":"b","inRoom":null},{"userId":"c","deleted":"YES"}]',
      'vt-seat-requests': ' ',
    }),
  )
  expect(state?.room).toMatchObject({ roomId: 'r', sessionRevision: '12', roomName: '语音房', heatText: '0' })
  // The index becomes a number, the status lower case and the user id text, while the list item
  // that is no record is dropped.
  expect(state?.seats).toMatchObject([{ seatIndex: 3, status: 'muted', userId: '7' }])
  // An inRoom that is given as null counts as gone, whereas a member without that key is still
  // there.
  expect(state?.members.map(({ removed }) => removed)).toEqual([false, true, true])
  expect(state?.seatRequests).toEqual([])
})

test('entries that are incomplete or broken leave the snapshot to itself', () => {
  const warning = vi.spyOn(logger, 'warning').mockReturnValue()
  const room = entries({ 'vt-room': '{"roomId":"r"}' })
  // Missing seats are no failure: the function returns before it parses anything, hence no
  // warning.
  expect(parseRealtimeStateFromEntries(room)).toBeUndefined()
  expect(parseRealtimeRoomFromEntries(room)?.roomId).toBe('r')
  expect(warning).not.toHaveBeenCalled()

  const broken = entries({ 'vt-room': '{', 'vt-seats': '[]', 'vt-members-preview': '[' })
  expect(parseRealtimeStateFromEntries(broken)).toBeUndefined()
  expect(parseRealtimeRoomFromEntries(broken)).toBeUndefined()
  expect(parseRealtimeMembersFromEntries(broken)).toEqual([])
  // One warning for each of the three calls; the first stops at the room's text and never gets to
  // the seats.
  expect(warning).toHaveBeenCalledTimes(3)
})

test.each([
  [' 7 ', '7'],
  ['spring sale', 'spring sale'],
  ['{"position":"LIVE_ROOM_FLOATING","version":7}', '7'],
  ['{"version":"8"}', '8'],
  ['{"position":"HOME","version":7}', undefined],
  ['', undefined],
  [undefined, undefined],
])('the version of a banner: %s', (value, version) => {
  expect(readFloatingBannerVersion(value)).toBe(version)
})
