import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { HouseHosts } from '../sandbox/rooms/house_hosts'
import { Rooms } from '../sandbox/rooms/rooms'
import type * as InChat from './inside/chat'
import { atRest } from './support/at_rest'
import { enterRoom, hearRoom, inRoom } from './support/enter_room'
import { at, onTop } from './support/find'
import { inside } from './support/inside'
import { type Resident, useTown } from './support/town'

const town = useTown()
const on = inside<typeof InChat>('chat')
let ann: Resident
let bo: Resident
let roomId: string
let otherRoomId: string

beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
  const [room, other] = town.sandbox.service(Rooms).all()
  roomId = room!.id
  otherRoomId = other!.id
  town.sandbox.service(HouseHosts).answerAfterMs = 0
})

/** Who leaves at once may be out of the room before its chatroom has let them in. */
const leftAtOnce = /语音厅聊天室/

const enter = (phone: Page) => enterRoom(phone, roomId)
const tap = (phone: Page, key: string) => phone.click(at(key))
const members = (id = roomId) => town.sandbox.service(Rooms).find(id)?.members ?? []
const isThere = ({ userId }: Resident, id = roomId) => members(id).some((member) => member.userId === userId)

test('two people meet: one writes, takes a seat, is seen speaking, minimises, comes back and leaves', async () => {
  await Promise.all([enter(ann), enter(bo)])
  await hearRoom(town, roomId, [bo])
  await tap(ann, 'live_room_message_input_button')
  await ann.fill(at('live_room_message_input'), '大家晚上好')
  await ann.goBack()
  await ann.waitForSelector(at('live_room_message_sheet'), { state: 'detached' })
  // The draft is still there.
  await tap(ann, `live_room_emoji_button_${roomId}`)
  await tap(ann, 'app_emoji_item_emoji_001')
  await tap(ann, 'live_room_message_send_button')
  await ann.waitForSelector(at('live_room_message_sheet'), { state: 'detached' })
  for (const phone of [ann, bo]) {
    const said = phone.locator('[data-key^="live_room_public_message_bubble_surface_"]')
    await said.getByText('大家晚上好').waitFor()
    expect(await said.count()).toBe(1)
    expect(await said.locator('[role="img"]').count()).toBe(1)
  }

  await tap(ann, `live_room_seat_${roomId}_5`)
  await tap(ann, 'live_room_seat_action_apply_button')
  await bo.waitForSelector(at(`live_room_seat_avatar_${roomId}_${ann.userId}`))
  await bo.waitForSelector('[data-key^="live_room_seat_speaking_ripple_5_"]')

  await tap(ann, `live_room_self_mic_button_${roomId}`)
  await bo.waitForSelector('[data-key^="live_room_seat_speaking_ripple_5_"]', { state: 'detached' })

  await ann.goBack()
  await ann.waitForSelector(onTop('/home'))
  // A second tap may come before the window has gone.
  await ann.locator(at('live_room_mini_overlay_button')).evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await ann.waitForSelector(at(`live_room_self_mic_button_${roomId}`))
  await ann.waitForSelector(at('live_room_mini_overlay'), { state: 'detached' })
  expect(isThere(ann)).toBe(true)

  await tap(ann, `live_room_top_menu_button_${roomId}`)
  await tap(ann, 'live_room_switch_exit_button')
  await ann.waitForSelector(onTop('/home'))
  await expect.poll(() => isThere(ann)).toBe(false)
  await bo.waitForSelector(at(`live_room_seat_avatar_${roomId}_${ann.userId}`), { state: 'detached' })
})

test('the panel leads to another room, a swipe back to the first, and the floating window out', async () => {
  town.expectErrors(leftAtOnce)
  const ann = await town.resident()
  await enter(ann)
  // From then on the room tells her what happens.
  await ann.locator(inRoom).getByText('进入房间').first().waitFor()
  const rooms = town.sandbox.service(Rooms)
  for (let guest = 0; guest < 20; guest++)
    rooms.tell(rooms.find(roomId)!, { type: 'JOIN_ROOM', message: `欢迎 ${guest} 进入房间` })
  const feed = ann.locator(at(`live_room_message_feed_${roomId}`))
  const scrollUp = () =>
    feed.evaluate((list) => {
      list.scrollTop = -300
      return list.scrollTop
    })
  await expect.poll(scrollUp).toBe(-300)
  await tap(ann, `live_room_top_menu_button_${roomId}`)
  await ann.goBack()
  await tap(ann, `live_room_top_menu_button_${roomId}`)
  const other = ann.locator('[data-key^="live_room_switch_recommend_"]:not([data-key$="list"])').first()
  otherRoomId = (await other.getAttribute('data-key'))!.replace('live_room_switch_recommend_', '')
  await other.click()
  await ann.waitForSelector(at(`live_room_bottom_bar_${otherRoomId}`))
  await expect.poll(() => [isThere(ann), isThere(ann, otherRoomId)]).toEqual([false, true])

  // So long a drag counts however slowly it goes.
  await atRest(ann)
  await ann.mouse.move(200, 300)
  await ann.mouse.down()
  await ann.mouse.move(200, 550)
  await ann.mouse.move(200, 800)
  await ann.mouse.up()
  await expect.poll(() => [isThere(ann), isThere(ann, otherRoomId)]).toEqual([true, false])
  // The feed glides to the line that tells of Ann's arrival.
  await expect.poll(() => feed.evaluate((list) => list.scrollTop)).toBe(0)

  await ann.goBack()
  await tap(ann, 'live_room_mini_overlay_close')
  await ann.waitForSelector(at('live_room_mini_overlay'), { state: 'detached' })
  await expect.poll(() => isThere(ann)).toBe(false)
})

test('ten visits leave nothing behind', async () => {
  town.expectErrors(leftAtOnce)
  const guest = await town.resident()
  const tools = await guest.context().newCDPSession(guest)
  const left = async () => {
    await tools.send('HeapProfiler.collectGarbage')
    const { nodes, jsEventListeners } = await tools.send('Memory.getDOMCounters')
    return { nodes, jsEventListeners }
  }
  const visit = async () => {
    await enter(guest)
    await guest.goBack()
    await tap(guest, 'live_room_mini_overlay_close')
    await guest.locator(at('live_room_page')).waitFor({ state: 'detached' })
  }
  for (let time = 0; time < 2; time++) await visit()
  // By then the requests of leaving have ended, too.
  await guest.waitForTimeout(2_000)
  const before = await left()
  for (let time = 0; time < 10; time++) await visit()
  // Home itself has one more or less from time to time.
  const grown = async () => {
    const { nodes, jsEventListeners } = await left()
    return Math.max(nodes - before.nodes, jsEventListeners - before.jsEventListeners)
  }
  await expect.poll(grown).toBeLessThan(10)
})

test('who signs out leaves the room, and no empty seat behind', async () => {
  town.expectErrors(leftAtOnce)
  const guest = await town.resident()
  await enter(guest)
  await expect.poll(() => isThere(guest)).toBe(true)
  await on(guest, ({ users }) => users.clearLogin())
  await expect.poll(() => isThere(guest)).toBe(false)
})
