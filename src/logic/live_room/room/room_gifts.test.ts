import { beforeEach, expect, test, vi } from 'vitest'
import { LostAnswer } from '../../../lib_base/net/api_result'
import { toasts } from '../../../lib_base/testing/toasts'
import type { JsonMap } from '../../../lib_base/util/record_reader'
import { UserManager } from '../../../manager/user/user_manager'
import { ChatGiftItem } from '../../../model/gift/chat_gift_models'
import { LiveRoomGiftSendResp } from '../../../model/live_room/session/live_room_replies'
import { UserResp } from '../../../model/user/user_resp'
import type { LiveRoomGiftSendReq } from '../../../service/live_room/live_room_requests'
import { FakeRoom, quickFrames } from './fake_room'
import { RecentKeys } from './recent_keys'
import { RoomEffects } from './room_effects'
import { RoomEvents } from './room_events'
import { RoomFeed } from './room_feed'
import { RoomGifts } from './room_gifts'

beforeEach(() => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockReturnValue()
})

const rose = ChatGiftItem.fromJson({ id: 'rose', name: '玫瑰', icon: 'rose.svg', animationUrl: 'rose.svga' })
const seat = (userId: string, status = 'OCCUPIED') => ({ userId, status })
const taken = [seat('bo'), seat('ann'), seat('cy', 'MUTED'), seat('di', 'LOCKED'), seat('ed', 'IDLE')]

/** The host ann, bo and cy sit; ann also on a seat of her own. */
function visit(json: JsonMap = { hostSeat: seat('ann'), seats: taken }) {
  const room = new FakeRoom(json)
  const users = new UserManager()
  users.user = UserResp.fromJson({ userId: 'me', token: 't', diamonds: 100 })
  const exit = { keepAliveForMinimize: false }
  const phone = { now: () => 5_000_000 }
  const feed = new RoomFeed(room)
  const effects = new RoomEffects(room, exit, phone)
  const catalogue = { getCachedGifts: () => [rose], refresh: async () => [rose] }
  const gifts = new RoomGifts(room, feed, effects, { users, catalogue })
  const [knownEverywhere, rights] = [new RecentKeys(99), { canViewMicApplicants: false }]
  const followers = [gifts, effects]
  const events = new RoomEvents({ room, feed, rights, followers, knownEverywhere, clock: quickFrames })
  const sendGift = vi.fn(async (_: LiveRoomGiftSendReq) => LiveRoomGiftSendResp.fromJson({ success: true }))
  room.answerGift = sendGift
  /** The effects that play, one after the other. */
  const played = () => {
    const urls: string[] = []
    for (let item = effects.active; item; item = effects.active) {
      urls.push(item.primaryResource.url || item.entryBannerResource.url)
      effects.complete(item.id)
    }
    return urls
  }
  const end = () => events.close()
  return { room, users, exit, effects, gifts, sendGift, played, [Symbol.dispose]: end }
}

test.each([
  ['one', { userIds: [' bo '], isEveryone: false }, 'bo'],
  ['several', { userIds: ['cy', 'ann'], isEveryone: false }, 'ann cy'],
  [
    'everybody, of whom one has left and another has come',
    { userIds: ['ann', 'cy', 'gone'], isEveryone: true },
    'ann cy',
  ],
  ['everybody, who have all left', { userIds: ['gone', 'away'], isEveryone: true }, '请选择收礼对象'],
  ['nobody', { userIds: [], isEveryone: false }, '请选择收礼对象'],
  [
    'one who has left, and one who hasn’t',
    { userIds: ['bo', 'gone'], isEveryone: false },
    '收礼用户已变化，请重新选择',
  ],
])('a gift for %s', async (_, chosen, receivers) => {
  using here = visit()
  const sent = here.gifts.sendGift(rose, 20_000, chosen)
  const order = await sent.then(() => here.sendGift.mock.lastCall?.[0], String)
  if (typeof order === 'string') expect(order).toContain(receivers)
  else expect([order?.receiverUserIds.join(' '), order?.quantity]).toEqual([receivers, 9999])
})

const toBo = { userIds: ['bo'], isEveryone: false }
const told = { id: 'e', type: 'SEND_GIFT', message: '小北 送给 月亮 玫瑰 ×3' }

test.each([
  ['by its records, from the event first', { recordIds: ['2', '1'] }, true],
  ['by its records, from the answer first', { recordIds: ['2', '1'] }, false],
  ['by its request, from the event first', {}, true],
  ['by its request, from the answer first', {}, false],
])('a gift is known %s, and plays once', async (_, answer, isEventFirst) => {
  using here = visit()
  const tell = (clientRequestId: string) =>
    here.room.tell({ ...told, payload: { ...answer, clientRequestId, animationUrl: 'rose.svga' } })
  here.sendGift.mockImplementationOnce(async ({ clientRequestId }) => {
    if (isEventFirst) await tell(clientRequestId)
    return LiveRoomGiftSendResp.fromJson({ remainingDiamonds: 62, ...answer })
  })
  await here.gifts.sendGift(rose, 3, toBo)
  if (!isEventFirst) await tell(here.sendGift.mock.lastCall?.[0].clientRequestId ?? '')
  expect([here.played(), here.room.lines]).toEqual([['rose.svga'], [told.message]])
  expect(here.users.user.diamonds).toBe(62)
  // An answer that doesn't tell what is left says nothing of it, and one that refuses plays nothing.
  await here.gifts.sendGift(rose, 1, toBo)
  here.sendGift.mockResolvedValueOnce(LiveRoomGiftSendResp.fromJson({ success: false, remainingDiamonds: 1 }))
  await here.gifts.sendGift(rose, 1, toBo)
  expect([here.played(), here.users.user.diamonds]).toEqual([['rose.svga'], 62])
})

test('a gift that the room tells of has arrived, whatever became of its answer', async () => {
  using here = visit()
  here.sendGift.mockImplementationOnce(async ({ clientRequestId }) => {
    const payload = { recordIds: ['1'], clientRequestId, animationUrl: 'rose.svga' }
    await here.room.tell({ ...told, actorUserId: 'me', payload })
    throw new LostAnswer(1006, '请求超时')
  })
  expect(await here.gifts.sendGift(rose, 1, toBo)).toMatchObject({ success: true, recordId: '1' })
  expect(here.played()).toEqual(['rose.svga'])
  await here.gifts.sendGift(rose, 1, toBo)
  const [first, second] = here.sendGift.mock.calls.map(([{ clientRequestId }]) => clientRequestId)
  expect(second).not.toBe(first)
})

test('a gift whose answer is lost isn’t paid again; when the room tells of it, its giver learns that', async () => {
  using here = visit()
  const lose = async () => {
    here.sendGift.mockRejectedValueOnce(new LostAnswer(1006, '请求超时'))
    vi.useFakeTimers()
    const outcome = here.gifts.sendGift(rose, 1, toBo).catch(String)
    // For so long the room may still tell of the gift.
    await vi.advanceTimersByTimeAsync(2_000)
    vi.useRealTimers()
    expect(await outcome).toContain('请求超时')
    return here.sendGift.mock.lastCall?.[0].clientRequestId
  }
  const lost = await lose()
  await here.gifts.sendGift(rose, 1, toBo)
  const late = await lose()
  await here.room.tell({ ...told, actorUserId: 'me', payload: { clientRequestId: late } })
  expect(toasts).toEqual(['刚才的礼物已送出'])
  await here.gifts.sendGift(rose, 1, toBo)
  const [, repeated, third, fourth] = here.sendGift.mock.calls.map(([{ clientRequestId }]) => clientRequestId)
  expect([repeated === lost, third === lost, fourth === third]).toEqual([true, false, false])
})

test.each([
  ['in its own words', { message: ' 小北 送给 月亮 玫瑰 x3 ' }, '小北 送给 月亮 玫瑰 x3', 'rose.svg'],
  [
    'in its own words, close together',
    { message: '小北送给 月亮 玫瑰 x3', payload: { nickname: '小北' } },
    '小北送给 月亮 玫瑰 x3',
    'rose.svg',
  ],
  [
    'in parts',
    {
      payload: {
        nickname: '小北',
        receiverNames: ['月亮', ' ', '橘子'],
        giftInfo: { icon: 'a.svg' },
        count: '2',
      },
    },
    '小北 送给 月亮、橘子 礼物 ×2',
    'a.svg',
  ],
  ['by its name alone', { payload: { giftTitle: '玫瑰' } }, '有人 送给 对方 玫瑰 ×1', 'rose.svg'],
  ['by somebody’s words', { message: '小北送出了 玫瑰 x3' }, '小北送出了 玫瑰 x3', 'rose.svg'],
  ['without anything', { message: '' }, undefined, undefined],
])('a gift that is told %s', async (_, event, text, icon) => {
  using here = visit()
  await here.room.tell({ id: 'e', type: 'SEND_GIFT', ...event })
  const [line] = here.room.currentRoom.messageFeed
  expect([line?.text, line?.giftIconAsset]).toEqual([text, icon])
})

const joined = { type: 'JOIN_ROOM', payload: { mount: { animationUrl: 'car.svga' } } }

test('nothing plays late, nor over another room, nor without a page', async () => {
  using here = visit()
  const { room, effects, exit, played } = here
  const enter = (id: string, createdAt = room.now) => room.tell({ ...joined, id, createdAt })
  await enter('late', room.now - 10_000)
  expect(played()).toEqual([])
  exit.keepAliveForMinimize = true
  await enter('minimised')
  exit.keepAliveForMinimize = false
  await enter('1', room.now - 9_000)
  await enter('2')
  // The phone's clock is another than the room's.
  expect(effects.active?.expiresAtMillis).toBe(5_001_000)
  effects.onRoomLeft()
  expect(played()).toEqual([])

  // Who comes while the sound is being prepared waits for that.
  room.state = room.state.copyWith({ rtcPhase: 'preparing' })
  for (let id = 10; id < 23; id++) await enter(`${id}`)
  expect(effects.active).toBeUndefined()
  room.state = room.state.copyWith({ rtcPhase: 'joined' })
  effects.afterRoom()
  expect([effects.active?.id, played().length]).toEqual(['entry:11', 12])
})

test.each([
  ['', '欢迎  小北 进入房间', '欢迎 小北 闪亮登场'],
  ['', '欢迎小北加入房间，大家鼓掌', '欢迎 小北 闪亮登场'],
  [' 月  亮', '欢迎 小北 进入房间', '欢迎 月 亮 闪亮登场'],
  ['', '小北 进入房间', '欢迎贵宾闪亮登场'],
])('the banner of "%s", "%s"', async (highlightText, message, welcome) => {
  using here = visit()
  await here.room.tell({ ...joined, id: 'e', message, payload: { ...joined.payload, highlightText } })
  expect(here.effects.active?.welcomeText).toBe(welcome)
})
