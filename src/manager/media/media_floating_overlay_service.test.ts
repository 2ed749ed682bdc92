import { expect, test } from 'vitest'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { MediaFloatingOverlayService } from './media_floating_overlay_service'

const room = (roomId: string) => ({
  routeArgs: new LiveRoomRouteArgs({ roomId }),
  roomId,
  roomName: '',
  coverUrl: '',
  speakerRtcUserId: '',
  speakerName: '',
  speakerAvatar: '',
  hasActiveSpeaker: false,
})
const call = (statusText: string) =>
  ({ displayName: '阿远', mediaMode: 'audio', avatarUrl: '', statusText }) as const
const nothing = () => {}

test('one window at a time: a room replaces, a call refreshes, and only its own kind hides it', () => {
  let hasScreen = true
  const floating = new MediaFloatingOverlayService(() => hasScreen)
  floating.showLiveRoom(room('r1'), nothing, nothing)
  const first = floating.shown?.id
  floating.updateCall(call('x'))
  floating.hide('call')
  expect(floating.visibleKind).toBe('liveRoom')
  floating.showLiveRoom(room('r2'), nothing, nothing)
  expect(floating.shown?.id).not.toBe(first)

  floating.showCall(call('呼叫中'), nothing)
  const card = floating.shown?.id
  floating.showCall(call('00:01'), nothing)
  expect(floating.shown).toMatchObject({ id: card, data: { statusText: '00:01' } })

  hasScreen = false
  expect(floating.showCall(call('00:02'), nothing)).toBe(false)
  expect(floating.visibleKind).toBe('call')
  expect(floating.showLiveRoom(room('r3'), nothing, nothing)).toBe(false)
  expect(floating.visibleKind).toBeUndefined()
})
