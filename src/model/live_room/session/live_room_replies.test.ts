import { expect, test } from 'vitest'
import { MyLiveRoomInfo } from '../mine/my_live_room_info'
import {
  LiveRoomCommandResp,
  LiveRoomGiftSendResp,
  LiveRoomHeartbeatResp,
  LiveRoomRtcTokenPayload,
} from './live_room_replies'

test('a command’s reply names its room, or asks for a fresh look', () => {
  expect(() => LiveRoomCommandResp.parse({ selfDelta: {} })).toThrow('语音房命令响应缺少实时房间')
  expect(LiveRoomCommandResp.parse({ requiresSnapshotRefresh: 'yes' }).replacesMicApplicants).toBe(false)
  const reply = LiveRoomCommandResp.parse({
    roomId: 'r',
    selfDelta: { role: 'speaker', seatIndex: '0' },
    micApplyPatch: null,
    rtcGrant: { publishAudioAllowed: 1 },
  })
  expect(reply).toMatchObject({ selfRole: 'speaker', selfSeatIndex: 0, replacesMicApplicants: true })
  expect(reply.rtcGrant).toMatchObject({ agoraChannelId: 'r', publishAudioAllowed: true })
})

test('what a reply leaves out has a default', () => {
  expect(LiveRoomHeartbeatResp.fromJson({}).heartbeatInterval).toBe(30_000)
  expect(LiveRoomHeartbeatResp.fromJson({ heartbeatSeconds: '20' }).heartbeatInterval).toBe(20_000)
  expect(LiveRoomRtcTokenPayload.of({ id: 'x' }, 'r')).toMatchObject({ roomId: 'x', agoraChannelId: 'r' })
  const gift = LiveRoomGiftSendResp.fromJson({ success: 1, animationUrl: 'a.svga', seatPatches: [{}] })
  expect(gift.remainingDiamonds).toBeUndefined()
  expect([gift.animationResource.format, gift.hasLightweightPatch]).toEqual(['svga', true])
})

test.each([
  [{ heatText: ' ', heatValue: 999_999 }, '999999'],
  [{ heatValue: 1_234_567 }, '123.5w'],
  [{ heat: 5, heatValue: 9 }, '5'],
  [{}, '0'],
])('an own room’s heat from %j', (json, heat) => {
  expect(MyLiveRoomInfo.fromJson(json).resolvedHeatText).toBe(heat)
})

test('the owner sees what is under review, the public what was published', () => {
  const profiles = { publishedProfile: { name: '旧' }, pendingProfile: { name: '新' } }
  expect(MyLiveRoomInfo.fromJson({ ...profiles, canEnter: 'true' })).toMatchObject({
    reviewStatus: 'pendingReview',
    displayName: '新',
    canEnter: false,
  })
  expect(MyLiveRoomInfo.fromJson({ ...profiles, reviewStatus: 'approved' }).displayName).toBe('旧')
  expect(
    MyLiveRoomInfo.fromJson({ pendingProfile: { name: '新' }, reviewStatus: 'APPROVED' }).displayName,
  ).toBe('新')
})
