import { expect, test } from 'vitest'
import { OwnRooms } from '../sandbox/rooms/own_rooms'
import { Rooms } from '../sandbox/rooms/rooms'
import { RealPeople } from '../sandbox/verification/real_people'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { useTown } from './support/town'

const town = useTown()
const photo = 'sandbox/pictures/files/banners/starlight-wide.webp'

test('somebody gets a room of their own, goes on the air, changes its name and closes it for all', async () => {
  const ownRooms = town.sandbox.service(OwnRooms)
  ownRooms.reviewAfterMs = Number.POSITIVE_INFINITY
  const [owner, guest] = await Promise.all([town.newcomer({ nickname: '小北' }), town.newcomer()])
  const tap = (key: string) => owner.tap(at(key))
  const name = at('my_live_room_房间名称_input')
  await openPage(owner, '/live-room/mine')
  await tap('my_live_room_背景主题_row')
  await tap('my_live_room_theme_card_neon')
  const chooser = owner.waitForEvent('filechooser')
  await tap('my_live_room_cover_picker')
  await (await chooser).setFiles(photo)
  await tap('media_sheet_confirm_button')
  await owner.tap(`${at('common_image_crop_confirm_button')}:enabled`)
  await owner.fill(name, '违规房间')
  // Only who has proved their name gets a room. What was filled in is still there afterwards.
  await owner.tap(`${at('my_live_room_submit_button')}:enabled`)
  await owner.waitForSelector(onTop('/settings/real-name-auth'))
  town.sandbox.service(RealPeople).prove(owner.userId)
  await owner.goBack()
  // The request arrives, but its answer is lost.
  town.expectErrors(/live-rooms\/mine|createMyRoom|提交语音房审核失败|ERR_FAILED/)
  const losing = { times: 1 }
  await owner.route('**/live-rooms/mine', (request) => request.fetch().then(() => request.abort()), losing)
  await owner.tap(`${at('my_live_room_submit_button')}:enabled`)

  // The page shows by itself what the review says.
  await owner.getByText('语音房资料审核中').waitFor()
  ownRooms.reviewAfterMs = 0
  await owner.getByText('房间名称包含违规信息，请修改后重新提交').waitFor()
  await owner.fill(name, '小北的深夜电台')
  await tap('my_live_room_submit_button')
  await tap('my_live_room_manage_开播')
  const room = town.sandbox
    .service(Rooms)
    .all()
    .find(({ ownerUserId }) => ownerUserId === owner.userId)!
  await owner.waitForSelector(at(`live_room_room_management_button_${room.id}`))
  expect(room.published).toMatchObject({ name: '小北的深夜电台', themeId: 'neon' })

  await guest.tap(at('bottom_tab_语音房'))
  await guest.getByText('小北的深夜电台').first().tap()
  const title = guest.locator(at(`live_room_title_${room.id}`))
  await title.getByText('小北的深夜电台').waitFor()

  const manage = async (item: string) => {
    await tap(`live_room_room_management_button_${room.id}`)
    await tap(`live_room_moderator_menu_${item}_button`)
  }
  await manage('room_setting')
  await tap('live_room_setting_room_name_row')
  await owner.fill(at('live_room_setting_room_name_input'), '小北和海风')
  await tap('live_room_setting_room_name_editor_confirm')
  await tap('live_room_setting_announcement_row')
  await owner.fill(at('live_room_announcement_input'), '今晚八点半点歌')
  await tap('live_room_announcement_save_button')
  // The app won't start anew without a question.
  await owner.locator('[data-unsaved]', { hasText: '今晚八点半点歌' }).waitFor()
  await tap('live_room_setting_save_button')
  await title.getByText('小北和海风').waitFor()
  await guest.getByText('今晚八点半点歌').first().waitFor()

  await manage('close')
  await owner.getByText('确认', { exact: true }).tap()
  await Promise.all([guest.waitForSelector(onTop('/home')), owner.waitForSelector(onTop('/live-room/mine'))])
  await owner.waitForSelector(at('my_live_room_manage_开播'))
})
