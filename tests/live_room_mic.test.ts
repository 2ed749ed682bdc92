import { beforeAll, beforeEach, expect, test } from 'vitest'
import { emptySeats, type Room, withSeat } from '../sandbox/rooms/room'
import { Rooms } from '../sandbox/rooms/rooms'
import { asksBeforeLeaving } from './support/asks_before_leaving'
import { enterRoom } from './support/enter_room'
import { at, onTop } from './support/find'
import { readToast, untilToastIsGone } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
let ann: Resident
let bo: Resident
let roomId: string

/** Ann helps in a room whose owner is out. */
beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
  const rooms = town.sandbox.service(Rooms)
  const nobody = { seats: emptySeats, members: [], staff: { [ann.userId]: 'admin' } } as const
  roomId = rooms.add({ ...rooms.all()[0]!, ...nobody }).id
  await Promise.all([ann, bo].map(enter))
})

/** Nobody sits there yet. */
beforeEach(async () => {
  const rooms = town.sandbox.service(Rooms)
  rooms.change(roomId, { seats: emptySeats })
  const ownMicrophone = at(`live_room_self_mic_button_${roomId}`)
  const somebody = `[data-key^=live_room_seat_avatar_${roomId}_]`
  const signs = [ownMicrophone, somebody].flatMap((sign) => [ann, bo].map((phone) => phone.locator(sign)))
  await Promise.all(signs.map((sign) => expect.poll(() => sign.count()).toBe(0)))
})

const enter = (phone: Resident) => enterRoom(phone, roomId)
const tap = (phone: Resident, key: string) => phone.click(at(key))
const speaks = (seatIndex: number) => `[data-key^="live_room_seat_speaking_ripple_${seatIndex}_"]`
const manage = async (action: string) => {
  await tap(ann, `live_room_seat_${roomId}_5`)
  await tap(ann, 'live_room_user_profile_action_manage_button')
  await tap(ann, `live_room_occupied_seat_action_${action}_button`)
}
const lines = (phone: Resident, text: string) => phone.getByText(text).count()
/** Bo asks for a seat, and Ann looks who has. */
const ask = async () => {
  await tap(bo, `live_room_apply_mic_button_${roomId}`)
  await ann.waitForSelector(at(`live_room_quick_button_badge_${roomId}`))
  await tap(ann, `live_room_quick_button_${roomId}`)
  await tap(ann, `live_room_mic_applicants_approve_${bo.userId}`)
}
/** Something happens in the room while Ann's command is on its way. */
const overtake = async (command: string, changes: (room: Room) => Partial<Room>) => {
  await untilToastIsGone(ann)
  await ann.route(
    `**/${command}`,
    async (request) => {
      const rooms = town.sandbox.service(Rooms)
      rooms.change(roomId, changes(rooms.find(roomId)!))
      await request.continue()
    },
    { times: 1 },
  )
}

test('who asks gets the seat that the moderator chooses, and both speak; then one is muted and taken down', async () => {
  await tap(ann, `live_room_seat_${roomId}_1`)
  await tap(ann, 'live_room_seat_action_up_button')
  await bo.waitForSelector(speaks(1))
  expect([await asksBeforeLeaving(ann), await asksBeforeLeaving(bo)]).toEqual([true, false])

  await ask()
  await tap(ann, 'live_room_mic_seat_picker_5')
  await tap(ann, 'live_room_mic_seat_picker_confirm')
  await ann.waitForSelector(at('live_room_mic_applicants_empty'))
  await ann.goBack()
  await ann.waitForSelector(speaks(5))

  await manage('mute')
  await ann.waitForSelector(speaks(5), { state: 'detached' })
  await bo.getByText('已被管理员闭麦').waitFor()
  await manage('down')
  await bo.waitForSelector(at(`live_room_self_mic_button_${roomId}`), { state: 'detached' })
  await bo.getByText('已被抱下麦').waitFor()
  const told = () => Promise.all(['已被管理员闭麦', '已被抱下麦'].map((text) => lines(ann, text)))
  await expect.poll(told).toEqual([1, 1])
})

test('a refusal is told in words, and leads on: to another seat, or back to how it was', async () => {
  town.expectErrors(/批准上麦失败|抱下麦失败|409/)
  await ask()
  await overtake('mic/apply/approve', (room) => withSeat(room, 4, room.ownerUserId))
  await tap(ann, 'live_room_mic_seat_picker_4')
  await tap(ann, 'live_room_mic_seat_picker_confirm')
  await readToast(ann, '该麦位已被占用，请换一个空麦位')
  await tap(ann, 'live_room_mic_seat_picker_5')
  await ann.waitForSelector(at('live_room_mic_seat_picker_4'), { state: 'detached' })
  await tap(ann, 'live_room_mic_seat_picker_confirm')
  await ann.waitForSelector(at('live_room_mic_applicants_empty'))
  await ann.goBack()
  await bo.waitForSelector(at(`live_room_self_mic_button_${roomId}`))
  await overtake('seat/down', (room) => withSeat(room, 6, bo.userId))
  await manage('down')
  await readToast(ann, '该用户已不在麦上')
  await ann.waitForSelector(speaks(6))
  expect(await lines(ann, '已被抱下麦')).toBe(1)
})

test('who is sent away is out, and hears why', async () => {
  const rooms = town.sandbox.service(Rooms)
  rooms.change(roomId, withSeat(rooms.find(roomId)!, 5, bo.userId))
  await ann.waitForSelector(at(`live_room_seat_avatar_${roomId}_${bo.userId}`))
  await manage('kick')
  await ann.getByText('确认', { exact: true }).click()
  await bo.waitForSelector(onTop('/home'))
  await readToast(bo, '你已被移出房间')
  await ann.waitForSelector(at(`live_room_seat_avatar_${roomId}_${bo.userId}`), { state: 'detached' })
  await expect.poll(() => lines(ann, '已被踢出房间')).toBe(1)
})
