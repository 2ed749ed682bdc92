/*
 * Plays evenings in live rooms with several phones on one back end: opening, taking seats,
 * talking, giving gifts, leaving and closing. A phone's requests are answered directly, while what
 * the others notice reaches their events and room state later, so the tests poll for it. Time is a
 * variable that the tests move forward by hand, and work such as ending late applications or
 * dropping silent guests is called directly instead of waited for.
 */
import { afterEach, expect, test } from 'vitest'
import {
  LiveRoomEntryKey,
  readFloatingBannerVersion,
} from '../../src/model/live_room/events/live_room_chatroom_entries'
import { useBackEnd } from '../../tests/support/back_end'
import { RoomPhone } from '../../tests/support/room_phone'
import { Accounts } from '../accounts/accounts'
import { Decorations } from '../decorations/decorations'
import { RtcChannels } from '../rtc/rtc_channels'
import { Banners } from '../system/banners'
import { Diamonds } from '../wallet/diamonds'
import { Income } from '../wallet/income'
import { HouseHosts } from './house_hosts'
import { Rooms } from './rooms'
import { Seats } from './seats'
import { Stays } from './stays'

/**
 * The closure below reads this variable at each call, so adding milliseconds to it moves the
 * sandbox's clock.
 */
let now = Date.now()
const backEnd = useBackEnd({ now: () => now })
const phones: RoomPhone[] = []
afterEach(() => {
  // Taking the phones out of the list while closing them leaves it empty for the next test, so no
  // phone is closed twice.
  for (const phone of phones.splice(0)) phone.close()
})

/**
 * The names are kept as a tuple, so the result has one typed phone for each name, in the same
 * order, and can be taken apart without checks.
 */
async function people<const Names extends readonly string[]>(...names: Names) {
  const opened = await Promise.all(names.map((name) => RoomPhone.open(backEnd, name)))
  phones.push(...opened)
  return opened as { [At in keyof Names]: RoomPhone }
}

const draft = { coverUrl: '/media/rooms/1.webp', name: '周五夜谈', themeId: 'night' }
const typesOf = (phone: RoomPhone) => phone.events.map(({ type }) => type)

/** An open room with its owner in it. */
async function openRoom(owner: RoomPhone): Promise<string> {
  const { id } = await owner.api.createMyRoom(draft)
  // A new room waits for its review. Six seconds on, it is found approved, and only then can it be
  // opened.
  now += 6_000
  expect((await owner.api.fetchMyRoom())?.reviewStatus).toBe('approved')
  const { chatroomId } = await owner.api.openRoom(id)
  await owner.listen(chatroomId)
  return id
}

test.each([
  ['events first', false],
  ['entries first', true],
])('an evening in a room, %s', async (_, tellsEntriesFirst) => {
  const { sandbox } = backEnd
  // What a phone ends up with must not depend on whether the events or the room's entries are told
  // first, so the whole evening runs once each way.
  sandbox.service(Rooms).tellsEntriesFirst = tellsEntriesFirst
  const [host, singer, troll] = await people('房主阿远', '小北', '路人')
  const roomId = await openRoom(host)

  // They come, and everybody hears of it, also who comes.
  const entered = await singer.enter(roomId)
  expect([entered.selfRole, entered.selfSeatIndex]).toEqual(['audience', undefined])
  await troll.enter(roomId)
  const greetings = ['欢迎 小北 进入房间', '欢迎 路人 进入房间']
  const heard = () => singer.events.map(({ message }) => message)
  // Asks only that both greetings are there, in whatever order and among whatever else has been
  // heard.
  await expect.poll(heard).toEqual(expect.arrayContaining(greetings))
  // Whoever came last stands first.
  expect(host.room?.members.map(({ nickname }) => nickname)).toEqual(['路人', '小北', '房主阿远'])

  // The host sits down, and lets somebody up.
  const seated = await host.api.upSeat(roomId, { seatIndex: 0 })
  expect(seated).toMatchObject({
    selfRole: 'host',
    selfSeatIndex: 0,
    rtcGrant: { publishAudioAllowed: true },
  })
  // Applying only puts the singer on the host's list. The seat comes with the approval.
  const applied = await singer.api.applyMic(roomId, { expectedSeatIndex: 3 })
  expect([applied.selfMicApplyStatus, applied.replacesMicApplicants]).toEqual(['PENDING', false])
  await expect.poll(() => host.room?.seatRequests.length).toBe(1)
  const [applicant] = (await host.look(roomId)).pendingMicApplicants
  expect(applicant).toMatchObject({ userId: singer.userId, requestedSeatIndex: 3 })
  const approval = { applicantUserId: singer.userId, applyId: applicant?.applyId }
  // The host sits on seat 0, so this approval fails, and it must leave the application pending for
  // the next one. That one names no seat, and the singer gets seat 3 as asked.
  await expect(host.api.approveMicApply(roomId, { ...approval, seatIndex: 0 })).rejects.toThrow(
    '麦位已被占用',
  )
  const approved = await host.api.approveMicApply(roomId, approval)
  expect([approved.selfRole, approved.pendingMicApplicants]).toEqual(['host', []])
  await expect.poll(() => singer.events.at(-1)?.type).toBe('approveApply')
  // The event only says that a new grant is needed. The phone has to fetch the token itself, as it
  // does below.
  expect(singer.events.at(-1)).toMatchObject({ targetUserId: singer.userId, rtcGrantRequired: true })
  expect(await singer.look(roomId)).toMatchObject({ selfRole: 'speaker', selfSeatIndex: 3 })
  expect((await singer.api.fetchRtcToken(roomId)).publishAudioAllowed).toBe(true)
  expect((await troll.api.fetchRtcToken(roomId)).publishAudioAllowed).toBe(false)

  // Words and gifts reach everybody.
  const said = await singer.api.sendMessage(roomId, ' 大家晚上好 ')
  await expect.poll(() => host.events.at(-1)?.eventId).toBe(said.eventId)
  expect(host.events.at(-1)).toMatchObject({
    publicMessageContent: '大家晚上好',
    publicMessageSenderNickname: '小北',
  })
  sandbox.service(Diamonds).add(host.userId, 100)
  // The host names themselves as a receiver too, but only the singer's share is paid and counted:
  // 2 roses at 19 are 38, which leaves 62 of 100 diamonds. The seat's heat and the ranking below
  // show the same 38, and the ranking has no entry for the host.
  const gift = {
    clientRequestId: 'g',
    giftId: 'rose',
    quantity: 2,
    receiverUserIds: [host.userId, singer.userId],
  }
  const sent = await host.api.sendGift(roomId, gift)
  expect(sent).toMatchObject({ success: true, remainingDiamonds: 62 })
  // The same clientRequestId gives back the first records and takes no more diamonds, so a phone
  // that got no answer can ask again.
  expect((await host.api.sendGift(roomId, gift)).recordIds).toEqual(sent.recordIds)
  expect(sandbox.service(Diamonds).balance(host.userId)).toBe(62)
  expect(sandbox.service(Income).balance(singer.userId)).toBeGreaterThan(0)
  await expect.poll(() => singer.events.at(-1)?.message).toBe('房主阿远 送给 小北 玫瑰 ×2')
  expect(singer.events.at(-1)?.giftRecordIds).toEqual(sent.recordIds)
  expect(host.room?.seats[3]).toMatchObject({ nickname: '小北', heatText: '38' })
  const { items } = await troll.api.fetchRankings(roomId, 'charm', 'daily')
  expect(items).toMatchObject([{ userId: singer.userId, score: 38, rank: 1 }])

  // A guest can't put out or silence anybody; the host silences one guest and bans the other.
  const singersSeat = { seatIndex: 3, userId: singer.userId }
  await expect(troll.api.kickUser(roomId, { targetUserId: singer.userId })).rejects.toThrow('权限不足')
  for (const command of ['downSeat', 'muteSeat'] as const)
    await expect(troll.api[command](roomId, singersSeat)).rejects.toThrow('权限不足')
  await host.api.muteSeat(roomId, singersSeat)
  await expect.poll(() => singer.room?.seats[3]?.status).toBe('muted')
  // A ban goes further than silencing: the troll is told, and can't enter again.
  await host.api.blacklistUser(roomId, { targetUserId: troll.userId })
  await expect.poll(() => troll.events.at(-1)).toMatchObject({ type: 'banUser', targetUserId: troll.userId })
  await expect(troll.enter(roomId)).rejects.toThrow('限制进入')

  // The evening ends for everybody.
  await host.api.closeMyRoom(roomId)
  await expect.poll(() => singer.events.at(-1)?.type).toBe('closeRoom')
  await expect(singer.enter(roomId)).rejects.toThrow('房间已关播')
  // The room has closed since, but whoever was banned no longer hears of it, so the ban is still
  // the last event.
  expect(troll.events.at(-1)?.type).toBe('banUser')
  // Closing also empties the audio channel, though no phone has left it by itself.
  expect(sandbox.service(RtcChannels).uidsIn(entered.agoraChannelId)).toEqual([])
  const revisions = singer.events.map(({ sessionRevision = 0 }) => sessionRevision)
  // Revisions may repeat but must not go back. An event without one counts as 0. The copy that
  // toSorted makes matters here: sorting in place would compare the list with itself.
  expect(revisions).toEqual(revisions.toSorted((a, b) => a - b))
})

test('a heartbeat tells a phone what it has missed, and a silent one loses its place', async () => {
  const [host, guest] = await people('房主', '客人')
  const roomId = await openRoom(host)
  const { sessionId, sessionRevision } = await guest.enter(roomId)
  // Beats with the session of the first entry unless told otherwise, so each call below differs in
  // just one thing.
  const beat = (revision: string, session = sessionId) =>
    guest.api.heartbeat(roomId, { sessionId: session, sessionRevision: revision })
  expect(await beat(sessionRevision)).toMatchObject({ requiresSnapshotRefresh: false, requiresLeave: false })
  // A revision with something added to it isn't the one that the back end gave out, so the phone
  // is told to load the room anew.
  expect(await beat(`${sessionRevision}_local_5`)).toMatchObject({ requiresSnapshotRefresh: true })
  await host.api.upSeat(roomId, { seatIndex: 0 })
  // The host's sitting down has changed the room, so the revision that was current a moment ago is
  // now behind.
  expect(await beat(sessionRevision)).toMatchObject({ requiresSnapshotRefresh: true })
  expect(await beat(sessionRevision, 'yesterday')).toMatchObject({ requiresLeave: true })
  await host.api.kickUser(roomId, { targetUserId: guest.userId })
  expect(await beat(sessionRevision)).toMatchObject({ requiresLeave: true, terminationReason: 'KICKED' })

  // Someone put out can come back, unlike someone banned. The beats below still use the session id
  // of the first entry.
  await guest.enter(roomId)
  const stays = backEnd.sandbox.service(Stays)
  stays.dropSilent(60)
  // This beat falls between the first two calls of dropSilent, so the guest outlasts the second
  // and is dropped by the third. The clock stands still meanwhile.
  expect(await beat(sessionRevision)).toMatchObject({ requiresLeave: false })
  stays.dropSilent(60)
  expect(host.room?.members).toHaveLength(2)
  await host.api.heartbeat(roomId, { sessionId, sessionRevision })
  stays.dropSilent(60)
  await expect.poll(() => host.room?.members).toHaveLength(1)
  expect(await beat(sessionRevision)).toMatchObject({ terminationReason: 'HEARTBEAT_KICK' })
  await host.api.closeMyRoom(roomId)
  expect(await beat(sessionRevision)).toMatchObject({ requiresLeave: true, roomStatus: 'CLOSED' })
})

test('who signs in on another device leaves the seat that the old one had', async () => {
  const [host, guest] = await people('房主', '客人')
  const roomId = await openRoom(host)
  await guest.enter(roomId)
  await guest.api.applyMic(roomId, {})
  await host.api.approveMicApply(roomId, { applicantUserId: guest.userId })
  await expect.poll(() => host.room?.seats[1]?.userId).toBe(guest.userId)
  const accounts = backEnd.sandbox.service(Accounts)
  // The guest's phone sends nothing here. The sign-in alone has to free the seat and take the
  // guest off the list.
  accounts.signIn(accounts.find(guest.userId)!, 'another phone')
  await expect.poll(() => host.room?.seats[1]?.status).toBe('idle')
  expect(host.room?.members).toHaveLength(1)
})

test('an application ends by itself, by the one who asks or by the one who decides', async () => {
  const [host, guest] = await people('房主', '客人')
  const roomId = await openRoom(host)
  await guest.enter(roomId)
  await guest.api.applyMic(roomId, {})
  // One application at a time: a second is refused while the first is pending. After it is
  // cancelled or rejected, the guest can ask again.
  await expect(guest.api.applyMic(roomId, {})).rejects.toThrow('你已申请上麦')
  expect((await guest.api.cancelMicApply(roomId, {})).selfMicApplyStatus).toBe('CANCELED')
  await guest.api.applyMic(roomId, {})
  // Seat 0 is empty in this test, so the refusal comes from the seat being the owner's alone. The
  // application stays pending, and can still be rejected below.
  await expect(
    host.api.approveMicApply(roomId, { applicantUserId: guest.userId, seatIndex: 0 }),
  ).rejects.toThrow('主持位仅限房主')
  await host.api.rejectMicApply(roomId, { applicantUserId: guest.userId, remark: '下一轮再来' })
  expect(await guest.look(roomId)).toMatchObject({
    selfMicApplyStatus: 'REJECTED',
    selfMicApplyReason: '下一轮再来',
  })
  await guest.api.applyMic(roomId, {})
  const seats = backEnd.sandbox.service(Seats)
  // With an extra minute, an application two minutes old still stands. With none, the same one is
  // too late, though the clock hasn't moved in between.
  seats.expiryDelayMs = 60_000
  now += 2 * 60_000
  seats.endLateApplications()
  expect((await host.look(roomId)).pendingMicApplicants).toHaveLength(1)
  seats.expiryDelayMs = 0
  seats.endLateApplications()
  await expect.poll(() => typesOf(guest)).toContain('applyTimeout')
  await expect(host.api.approveMicApply(roomId, { applicantUserId: guest.userId })).rejects.toThrow(
    '申请已失效',
  )
})

test('a host without a phone lets people up, but leaves it to a moderator who has one', async () => {
  const [guest, other] = await people('客人', '另一位')
  const room = backEnd.sandbox.service(Rooms).find('800001')!
  const hosts = backEnd.sandbox.service(HouseHosts)
  // Both want the same seat. Whoever comes later gets another one.
  for (const phone of [guest, other]) {
    await phone.enter(room.id)
    await phone.api.applyMic(room.id, { expectedSeatIndex: 7 })
    // One millisecond makes it plain who asked first.
    now += 1
  }
  now += 5_000
  // The host of room 800002 is a person with a phone now, and isn't in the room.
  const accounts = backEnd.sandbox.service(Accounts)
  const owner = accounts.find(backEnd.sandbox.service(Rooms).find('800002')?.ownerUserId ?? '')!
  accounts.signIn(owner, 'phone')
  const [third] = await people('第三位')
  await third.enter('800002')
  await third.api.applyMic('800002', {})
  now += 5_000
  // After two rounds both guests of the first room have a seat, while the application in 800002
  // has to be pending still.
  for (let time = 0; time < 2; time++) hosts.answer()
  expect((await third.look('800002')).selfMicApplyStatus).toBe('PENDING')
  const seen = [await guest.look(room.id), await other.look(room.id)]
  // Whoever asked first has seat 7. The other sits on 3 without having asked for it.
  expect(seen.map(({ selfSeatIndex }) => selfSeatIndex)).toEqual([7, 3])
  expect(seen[0]?.room.header.visitorAvatars).not.toEqual([])

  const [moderatorId = ''] = Object.keys(room.staff)
  // Opens a phone for an account that exists already, found by its id, here a member of the room's
  // staff.
  const moderator = await RoomPhone.of(backEnd, moderatorId)
  phones.push(moderator)
  expect((await moderator.enter(room.id)).selfRole).toBe('reception')
  await expect(moderator.api.kickUser(room.id, { targetUserId: room.ownerUserId })).rejects.toThrow(
    '不可对房主执行该操作',
  )
  // The same guest asks again, with the moderator's phone in the room this time. The house host
  // now leaves the application alone, where it answered the earlier one.
  await other.api.downSeat(room.id, { seatIndex: 3 })
  await other.api.applyMic(room.id, {})
  now += 5_000
  hosts.answer()
  expect((await moderator.look(room.id)).pendingMicApplicants).toHaveLength(1)
})

test('who loses the seat or the right to speak isn’t heard any more, whatever their phone does', async () => {
  const [host, guest] = await people('房主', '客人')
  const roomId = await openRoom(host)
  const listener = await guest.enter(roomId)
  // The guest starts with the token of a listener, which doesn't carry a voice.
  await guest.speak(listener)
  await guest.api.applyMic(roomId, {})
  await host.api.approveMicApply(roomId, { applicantUserId: guest.userId })
  // The approval alone changes nothing for the old token. The guest is heard only after speaking
  // with a newly fetched one.
  expect(guest.isHeard).toBe(false)
  await guest.speak(await guest.api.fetchRtcToken(roomId))
  await expect.poll(() => guest.isHeard).toBe(true)
  const seat = { seatIndex: 1, userId: guest.userId }
  await host.api.muteSeat(roomId, seat)
  // The phone does nothing and keeps its token, yet it falls silent. Unmuting brings the voice
  // back without another token.
  await expect.poll(() => guest.isHeard).toBe(false)
  await host.api.unmuteSeat(roomId, seat)
  await expect.poll(() => guest.isHeard).toBe(true)
  await host.api.downSeat(roomId, seat)
  await expect.poll(() => guest.isHeard).toBe(false)
})

test('another banner is announced in every room', async () => {
  const [guest] = await people('客人')
  await guest.enter('800002')
  const { stored } = backEnd.sandbox.service(Banners)
  stored.value = { items: stored.value.items.filter(({ id }) => id !== 'party-night-room') }
  await expect
    .poll(() => readFloatingBannerVersion(guest.entries.get(LiveRoomEntryKey.floatingBannerVersion)))
    .toBeDefined()
})

test('who wears something comes in with it', async () => {
  const [host, guest] = await people('房主', '客人')
  const roomId = await openRoom(host)
  backEnd.sandbox.service(Diamonds).add(guest.userId, 1_000)
  const decorations = backEnd.sandbox.service(Decorations)
  // Bought before entering, because the event of the entry carries what the guest wears. Buying is
  // enough: nothing is put on separately.
  for (const itemId of ['banner-rose', 'mount-car'])
    decorations.buy(guest.userId, { itemId, optionId: 'week', clientRequestId: itemId })
  await guest.enter(roomId)
  const own = () => guest.events.find(({ actorUserId }) => actorUserId === guest.userId)?.effectBundle
  await expect.poll(own).toMatchObject({
    entryBannerResource: { format: 'svga' },
    entryBannerTextColor: '#FFF3F7',
    mountResource: { isValid: true },
  })
})

test('a seat outlasts a reload but no other room, and each command means who sits there now', async () => {
  const [host, guest, witness] = await people('房主', '客人', '旁人')
  const roomId = await openRoom(host)
  await host.api.upSeat(roomId, { seatIndex: 0 })
  await guest.enter(roomId)
  await guest.api.applyMic(roomId, {})
  await host.api.approveMicApply(roomId, { applicantUserId: guest.userId })
  // Entering the same room again, as after a reload, gives back seat 1.
  expect((await guest.enter(roomId)).selfSeatIndex).toBe(1)
  // The guest sits on seat 1, so a command that means somebody else there comes too late. It has
  // to fail instead of hitting the guest.
  const moved = { seatIndex: 1, userId: 'somebody-else' }
  for (const command of ['downSeat', 'muteSeat', 'unmuteSeat'] as const)
    await expect(host.api[command](roomId, moved)).rejects.toThrow('该用户已不在麦上')

  const other = (await guest.api.fetchPartyRoomPage(1)).list.find((room) => room.roomId !== roomId)
  // Who turns back at another room's door still has the seat here.
  await guest.api.joinRoom(other?.roomId ?? '', 'audio11Seat')
  // The phone has joined but not listened to the other room's chatroom, so leaving now costs
  // nothing here.
  await guest.api.leaveRoom(other?.roomId ?? '')
  expect((await guest.look(roomId)).selfSeatIndex).toBe(1)
  // The guest's phone takes long to enter the other room's chatroom.
  await witness.enter(other?.roomId ?? '')
  const entered = await guest.api.joinRoom(other?.roomId ?? '', 'audio11Seat')
  expect(entered.selfSeatIndex).toBeUndefined()
  // Four seconds after joining, the guest is greeted in the other room although their phone hasn't
  // reached its chatroom yet.
  now += 4_000
  await expect.poll(() => witness.events.map(({ message }) => message)).toContain('欢迎 客人 进入房间')
  await guest.listen(entered.chatroomId)
  await expect.poll(() => host.room?.seats[1]?.status).toBe('idle')
  // The room entered last comes first.
  expect((await guest.look(roomId)).room.switchPanelData.recentRooms.map((room) => room.roomId)).toEqual([
    other?.roomId,
    roomId,
  ])
})

test.each([
  ['无违规电台', 'rejected'],
  ['安静电台', 'approved'],
])('a room named %s is %s', async (name, outcome) => {
  const [owner] = await people('房主')
  // Somebody without a room gets undefined, not an error.
  expect(await owner.api.fetchMyRoom()).toBeUndefined()
  const { id, reviewStatus } = await owner.api.createMyRoom({ ...draft, name })
  expect(reviewStatus).toBe('pendingReview')
  // A room can't be opened while its review is pending. The review ends as time passes, and the
  // name alone makes the difference between the two cases.
  await expect(owner.api.openRoom(id)).rejects.toThrow('审核通过后才可开播')
  now += 6_000
  expect((await owner.api.fetchMyRoom())?.reviewStatus).toBe(outcome)
})

test('a gift counts once for everybody who gets one, however often the request names them or comes', async () => {
  const { sandbox } = backEnd
  const [host, singer, fan] = await people('房主', '歌手', '粉丝')
  const roomId = await openRoom(host)
  await host.api.upSeat(roomId, { seatIndex: 0 })
  await singer.enter(roomId)
  await singer.api.applyMic(roomId, {})
  await host.api.approveMicApply(roomId, { applicantUserId: singer.userId })
  await fan.enter(roomId)
  sandbox.service(Diamonds).add(fan.userId, 100)
  // The request id is fixed, so to the back end both calls below are the same request, with other
  // receivers.
  const give = (...receiverUserIds: string[]) =>
    fan.api.sendGift(roomId, { clientRequestId: 'g', giftId: 'rose', quantity: 1, receiverUserIds })
  // A thousand mentions of the singer count as one rose. Paid one by one they would cost 19,000
  // diamonds, and the fan has 100.
  await give(...Array(1000).fill(singer.userId))
  // The singer was served by the first call and gets nothing more, while the host is new and gets
  // a rose. That makes 19 for each, and a heat of 19 + 19 = 38.
  await give(singer.userId, host.userId)
  const { heat, charm } = sandbox.service(Rooms).find(roomId)!
  expect([heat, charm]).toEqual([38, { [singer.userId]: 19, [host.userId]: 19 }])
  await expect.poll(() => fan.events.map(({ message }) => message)).toContain('粉丝 送给 房主 玫瑰 ×1')
})
