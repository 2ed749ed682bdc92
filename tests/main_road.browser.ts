import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { Orders } from '../sandbox/orders/orders'
import { Rooms } from '../sandbox/rooms/rooms'
import { Diamonds } from '../sandbox/wallet/diamonds'
import type * as Chat from './inside/chat'
import { enterRoom, inRoom } from './support/enter_room'
import { at, onTop } from './support/find'
import { inside, openLink } from './support/inside'
import { useLines } from './support/line'
import { OtherPhone } from './support/other_phone'
import { useTown } from './support/town'

const town = useTown()
const openLine = useLines(town)
const on = inside<typeof Chat>('chat')
const photo = 'sandbox/pictures/files/banners/starlight-wide.webp'

test.each([
  ['Firefox', '13900000071'],
  ['WebKit', '13900000072'],
] as const)('in %s a newcomer signs up, chats, orders and joins a room', async (browser, mobile) => {
  const [ann, bo] = await Promise.all([
    OtherPhone.open(browser, `http://localhost:${town.port}/`),
    town.resident(),
  ])
  await ann.tap('button', '同意')
  await ann.tap(at('auth_mobile_login_button'))
  await ann.tap(at('auth_agreement_confirm'))
  await ann.fill(at('mobile_login_mobile_input'), mobile)
  await ann.tap(at('mobile_login_primary_button'))
  const [code = ''] = await town.printed(new RegExp(`${mobile}：验证码 (\\d{4})`))
  await ann.fill(at('mobile_login_code_input'), code)

  const goOn = `${at('profile_setup_primary_button')}:enabled`
  await ann.tap(at('profile_setup_gender_card_female'))
  await ann.tap(at('profile_setup_gender_tip_confirm_button'))
  await ann.tap(at('profile_setup_birth_date_field'))
  await ann.tap(`${at('profile_birth_picker_day')} [role=option]`, '2')
  await ann.tap(at('profile_birth_picker_confirm_button'))
  await ann.tap(goOn)
  await ann.choose(at('profile_setup_upload_avatar_button'), photo)
  await ann.tap(at('media_sheet_confirm_button'))
  await ann.tap(`${at('common_image_crop_confirm_button')}:enabled`)
  await ann.fill(at('profile_setup_nickname_field'), browser)
  await ann.tap(goOn)
  await ann.tap(at('profile_setup_interest_option_连麦聊天'))
  await ann.tap(goOn)
  await ann.see(onTop('/home'))
  const account = town.sandbox.service(Accounts).findBy('mobile', mobile)!
  expect(account).toMatchObject({ nickname: browser, gender: 'FEMALE', needCompleteProfile: false })
  expect(account.birthDate).toMatch(/-01-02$/)

  await openLink(bo, `/chat/detail?targetUserId=${account.userId}`)
  await on(bo, (chat, id) => chat.sendText(id, '来玩吗'), account.userId)
  await ann.tap(at('bottom_tab_聊天'))
  await ann.tap(at(`conversation_item_1:${bo.userId}`), '来玩吗')
  await ann.fill(at('chat_detail_input'), '好呀')
  await ann.tap('[title=发送]')
  await bo.getByRole('article').filter({ hasText: '好呀' }).waitFor()
  await ann.tap('[title=图片]')
  await ann.choose(at('media_sheet_limited_access_action'), photo)
  await ann.tap(at('media_sheet_confirm_button'))
  await bo.locator('[data-key^=chat_message_image_tap_]').waitFor()
  await ann.tap('[title=语音]')
  await ann.tap(at('chat_voice_record_button'))
  await ann.see(at('chat_voice_duration'), '00:02')
  await ann.tap(at('chat_voice_record_button'))
  await ann.tap(`${at('chat_voice_send_button')}:enabled`)
  await bo.tap('[data-key^=chat_message_voice_tap_]')
  await bo.locator('[data-key^=chat_message_voice_wave_active_]').waitFor()
  // Debian's WebKit makes sounds that break off.
  if (browser === 'WebKit') town.expectErrors(/聊天语音播放失败/)

  const diamonds = town.sandbox.service(Diamonds)
  diamonds.add(account.userId, 1000)
  await ann.tap('[title=礼物]')
  await ann.tap(at('chat_gift_item_rose'))
  await ann.tap(at('chat_gift_send_button'))
  await bo.locator('[data-key^=chat_message_gift_tap_]').waitFor()
  expect(diamonds.balance(account.userId)).toBeLessThan(1000)

  await ann.tap(at('chat_skill_card_order_button'))
  await ann.tap(`${at('order_confirm_primary_button')}:enabled`)
  await ann.see(onTop('/orders/detail'))
  expect(town.sandbox.service(Orders).of(account.userId, 'buyer')).toHaveLength(1)

  const room = town.sandbox.service(Rooms).all()[0]?.id ?? ''
  await on(bo, (chat, [id, room]) => chat.inviteToRoom([id, room]), [account.userId, room] as const)
  await enterRoom(bo, room)
  await ann.back()
  await ann.tap('button', '立即点击进入')
  await ann.tap('[data-key=live_room_message_input_button]')
  await ann.fill(at('live_room_message_input'), '大家晚上好')
  await ann.tap(at('live_room_message_send_button'))
  await bo.locator(inRoom).getByText('大家晚上好').waitFor()
})

test.each(['Firefox', 'WebKit'] as const)(
  'in %s code that a bad line has lost loads at the next try',
  async (browser) => {
    const line = await openLine()
    line.loses = /\/start-[^/]*\.js/
    const ann = await OtherPhone.open(browser, `http://localhost:${line.port}/`)
    await ann.see('button', '加载失败，请点击重试')
    line.loses = /\/login-[^/]*\.js/
    await ann.tap('button', '加载失败，请点击重试')
    await ann.tap('button', '同意')
    await ann.see('button', '重试')
    line.loses = undefined
    await ann.tap('button', '重试')
    await ann.see(at('auth_mobile_login_button'))
  },
)
