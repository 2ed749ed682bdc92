/*
 * Opens what can lie over a room, such as chats, room details, the leaderboard and advertisements,
 * and checks that the room is still there underneath. Ann enters in the setup and stays for both
 * tests, while Bo comes in only through the invitation in the first one. Messages and
 * advertisements are changed through sandbox services and everything else is clicked.
 */
import { beforeAll, expect, test } from 'vitest'
import { ImService } from '../sandbox/im/im_service'
import { Rooms } from '../sandbox/rooms/rooms'
import { Banners } from '../sandbox/system/banners'
import { enterRoom } from './support/enter_room'
import { at } from './support/find'
import { openLink } from './support/inside'
import { type Resident, useTown } from './support/town'

const town = useTown()
let ann: Resident
let bo: Resident
let roomId: string
const tap = (phone: Resident, key: string) => phone.click(at(key))

beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
  roomId = town.sandbox.service(Rooms).all()[0]!.id
  await enterRoom(ann, roomId)
})

test('who is in a room chats there, and asks the other in', async () => {
  const service = town.sandbox.service(ImService)
  // Bo's message is sent through the service, so his own page need not be in the chat yet.
  service.send(bo.userId, ann.userId, { messageType: 'text', text: '你在哪儿？' })
  await ann.waitForSelector(at(`live_room_message_panel_badge_${roomId}`))
  await tap(ann, `live_room_open_message_panel_button_${roomId}`)
  // Keys are matched by their beginning, up to the other's user id; what follows it is left open.
  await ann.click(`[data-key^="live_room_message_panel_action_1:${bo.userId}"]`)
  await ann.getByText('已邀请', { exact: true }).waitFor()

  await ann.click(`[data-key^="live_room_message_panel_item_1:${bo.userId}"]`)
  await ann.fill(at('chat_detail_input'), '来听歌')
  await ann.keyboard.press('Enter')
  // Bo opens the chat only now and finds both the text and the invitation sent before.
  await openLink(bo, `/chat/detail?targetUserId=${ann.userId}`)
  await bo.getByText('来听歌').waitFor()

  // The invitation leads the other into the room, and the user only back to it.
  await bo.getByText('立即点击进入').click()
  await bo.waitForSelector(at(`live_room_bottom_bar_${roomId}`))
  await ann.getByText('立即点击进入').click()
  await ann.waitForSelector(at('live_room_message_panel'), { state: 'detached' })
  // Ann is in the room already, so the link may only close the panel. A second room page on top of
  // the first would make this count two.
  expect(await ann.locator(at('live_room_page')).count()).toBe(1)
  await ann.waitForSelector(at(`live_room_message_panel_badge_${roomId}`), { state: 'detached' })
})

test('what a room tells of itself lies over it, and so does what is advertised there', async () => {
  await tap(ann, `live_room_header_room_home_button_${roomId}`)
  // The heat may be anything, but the seats are fixed: three of eleven are taken.
  await ann.getByText(/语音厅 · 热度 .+ · 麦位 3\/11/).waitFor()
  await ann.goBack()
  await tap(ann, `live_room_header_leaderboard_button_${roomId}`)
  await ann.waitForSelector(at('leaderboard_page_charm'))
  await tap(ann, 'leaderboard_back_button')
  // The sheet must be gone before the next tap, which goes to a card in the room beneath.
  await ann.waitForSelector(at('live_room_leaderboard_sheet'), { state: 'detached' })

  await tap(ann, `live_room_promo_card_${roomId}`)
  await ann.waitForSelector(at('live_room_banner_web_view_title'))
  await ann.goBack()
  await ann.waitForSelector(at('live_room_banner_web_view_sheet'), { state: 'detached' })

  // Another advertisement comes to everybody who is there.
  const { stored } = town.sandbox.service(Banners)
  // With this one taken out of the list, the page has to offer another without being reloaded.
  const items = stored.value.items.filter(({ id }) => id !== 'party-night-room')
  stored.value = { items }
  await ann.getByRole('button', { name: '本周人气榜' }).click()
  await ann.waitForSelector(at('leaderboard_page_order'))
  await ann.goBack()
  await ann.waitForSelector(at(`live_room_bottom_bar_${roomId}`))
})
