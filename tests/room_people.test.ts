/*
 * Plays staff, owner and guest of one room on four phones and checks what each may do to the
 * others. The phones and the room are set up once and shared, so the tests depend on their order:
 * the second sends the guest home, and the third closes the room for the three who are left.
 * Actions are taps on one phone, and their effect is awaited on the phones concerned.
 */
import { beforeAll, expect, test } from 'vitest'
import { Rooms } from '../sandbox/rooms/rooms'
import { enterRoom } from './support/enter_room'
import { at, onTop } from './support/find'
import { takesTapsAtOnce } from './support/takes_taps_at_once'
import { type Resident, useTown } from './support/town'

const town = useTown()
let phones: readonly Resident[]
let host: Resident
let moderator: Resident
let reception: Resident
let guest: Resident
let roomId: string

const tap = (phone: Resident, key: string) => phone.tap(at(key))
const enter = (phone: Resident) => enterRoom(phone, roomId)

/** From somebody's seat or line to what a moderator can do about them. */
async function manage(phone: Resident, place: string, action: string): Promise<void> {
  // A place may match several elements, such as the avatars beside several messages of one person;
  // the first will do.
  await phone.locator(place).first().tap()
  await tap(phone, 'live_room_user_profile_action_manage_button')
  await tap(phone, `live_room_occupied_seat_action_${action}_button`)
}

beforeAll(async () => {
  const names = ['房主', '主持', '接待', '小北']
  // Promise.all keeps the order of the names, which the destructuring below relies on.
  phones = await Promise.all(names.map((nickname) => town.newcomer({ nickname })))
  ;[host, moderator, reception, guest] = phones as [Resident, Resident, Resident, Resident]
  const rooms = town.sandbox.service(Rooms)
  roomId = rooms.all()[0]!.id
  const staff = { [moderator.userId]: 'admin', [reception.userId]: 'reception' } as const
  // Owner and staff are settled before anybody enters, so each phone comes in with its role.
  rooms.change(roomId, { ownerUserId: host.userId, staff })
  await Promise.all(phones.map(enter))
})

test('a guest is let up from an empty seat, muted from their card and taken down again', async () => {
  await tap(guest, `live_room_seat_${roomId}_5`)
  await tap(guest, 'live_room_seat_action_apply_button')
  // The application has to reach the reception's phone before the list of applicants is opened.
  await reception.waitForSelector(at(`live_room_quick_button_badge_${roomId}`))
  // The guest applied at seat 5, but the reception starts from seat 6, and that is where the guest
  // is expected afterwards.
  await tap(reception, `live_room_seat_${roomId}_6`)
  await tap(reception, 'live_room_seat_action_invite_button')
  await tap(reception, `live_room_mic_applicants_approve_${guest.userId}`)
  await tap(reception, 'live_room_mic_seat_picker_confirm')
  await reception.getByText('暂无用户申请上麦').waitFor()
  await reception.goBack()
  const seat = at(`live_room_seat_${roomId}_6`)
  for (const phone of phones) await phone.locator(seat).getByText('小北').waitFor()

  await manage(moderator, seat, 'mute')
  // Every phone has to show the mute before the guest is taken down, since the label goes with the
  // seat.
  for (const phone of phones) await phone.locator(seat).getByLabel('已闭麦').waitFor()
  await manage(moderator, seat, 'down')
  for (const phone of phones) await phone.locator(seat).getByText('小北').waitFor({ state: 'detached' })
})

test('who is sent out while writing is at home, and nothing of the room stays open', async () => {
  await tap(guest, 'live_room_message_input_button')
  await guest.fill(at('live_room_message_input'), '大家好')
  await tap(guest, 'live_room_message_send_button')
  await guest.waitForSelector(at('live_room_message_sheet'), { state: 'detached' })
  // The input is opened again so that the guest is in the middle of writing when sent out.
  await tap(guest, 'live_room_message_input_button')
  await manage(
    reception,
    `[data-key^="live_room_public_message_avatar_"][data-key$="_${guest.userId}"]`,
    'kick',
  )
  await reception.getByText('对方将退出当前房间。').waitFor()
  await reception.getByRole('button', { name: '确认' }).tap()
  await guest.waitForSelector(onTop('/home'))
  await guest.waitForSelector(at('live_room_message_sheet'), { state: 'detached' })
})

test('the owner appoints somebody, and ends the evening for all', async () => {
  await tap(host, `live_room_room_management_button_${roomId}`)
  await tap(host, 'live_room_moderator_menu_reception_manage_button')
  await tap(host, 'live_room_role_management_add_reception_button')
  // The name is read before the tap, because it is needed to recognise the new member in the
  // sheet.
  const candidate = await host
    .locator('[data-key^="live_room_role_member_picker_row_"] strong')
    .first()
    .innerText()
  await host.locator('[data-key^="live_room_role_member_picker_action_"]').first().tap()
  await host.getByRole('button', { name: '确认添加' }).tap()
  const sheet = host.locator(at('live_room_role_management_sheet'))
  await sheet.getByText(candidate).waitFor()
  const removes = sheet.getByText('移除')
  // One is the reception from the setup, the other the candidate just added.
  expect(await removes.count()).toBe(2)
  // Started before the first removal is tapped and awaited only after it, so the check is already
  // running at that moment.
  const next = takesTapsAtOnce(host, at((await removes.last().getAttribute('data-key')) ?? ''))
  await removes.first().tap()
  expect(await next).toBe(false)
  await sheet.getByText(candidate).waitFor()
  await host.goBack()

  await tap(host, `live_room_room_management_button_${roomId}`)
  await tap(host, 'live_room_moderator_menu_close_button')
  await host.getByRole('button', { name: '确认' }).tap()
  // The guest is left out, having been sent home by the test before.
  for (const phone of [host, moderator, reception]) await phone.waitForSelector(onTop('/home'))
})
