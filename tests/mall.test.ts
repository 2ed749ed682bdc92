import { expect, test } from 'vitest'
import { ImService } from '../sandbox/im/im_service'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { at } from './support/find'
import { fingersOn } from './support/fingers'
import { openLink } from './support/inside'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
const primary = at('decoration_bottom_primary')

async function buy(phone: Resident, itemId: string): Promise<void> {
  await phone.tap(at(`decoration_product_${itemId}`))
  await phone.tap(primary)
  await phone.tap(at('decoration_purchase_confirm'))
  await phone.waitForSelector(at(`decoration_status_tag_${itemId}`))
}

test('what one buys and puts on, the other sees in their chat; what is taken off is gone there too', async () => {
  const [ann, bo] = await Promise.all([town.newcomer(), town.resident()])
  const diamonds = town.sandbox.service(Diamonds)
  diamonds.add(ann.userId, 300)
  await openLink(ann, '/decoration/mall')
  await buy(ann, 'frame-moon')
  await readToast(ann, '购买成功，已自动穿戴')

  const fingers = await fingersOn(ann)
  await fingers.move([
    [340, 500],
    [40, 500],
  ])
  await expect.poll(() => ann.textContent(primary)).toBe('请选择')
  await buy(ann, 'bubble-silk')
  expect(diamonds.balance(ann.userId)).toBe(300 - 128 - 128)
  await expect.poll(() => ann.textContent(primary)).toBe('取消穿戴')

  town.sandbox.service(ImService).send(ann.userId, bo.userId, { messageType: 'text', text: '好看吗' })
  const chat = `/chat/detail?targetUserId=${ann.userId}`
  const bubble = bo.locator('[data-key^=chat_message_bubble_frame_image_]')
  const frame = bo.locator(at('decorated_avatar_fixed_frame_slot'))
  await openLink(bo, chat)
  await Promise.all([bubble.waitFor(), frame.first().waitFor()])

  await ann.tap(primary)
  await expect.poll(() => ann.textContent(primary)).toBe('请选择')
  await bo.goBack()
  await bubble.waitFor({ state: 'detached' })
  await openLink(bo, chat)
  await frame.first().waitFor()
  await bubble.waitFor({ state: 'detached' })
})

test('a finger that catches the pages on their way leaves the stage and the button with what shows', async () => {
  const ann = await town.newcomer()
  await openLink(ann, '/decoration/mall')
  await ann.waitForSelector(at('decoration_product_frame-cat'))
  const fingers = await fingersOn(ann)
  await ann.tap(at('decoration_tab_坐骑'))
  await fingers.move([
    [80, 500],
    [360, 500],
  ])
  await ann.waitForSelector(`${at('decoration_tab_入场横幅')}[aria-selected=true]`)
  await ann.waitForSelector(at('decoration_stage_entry_banner'))
  await ann.tap(at('decoration_product_banner-rose'))
  await expect.poll(() => ann.textContent(at('decoration_bottom_title'))).toBe('玫瑰之约')
})

test('who taps twice buys nothing unseen, pays once and keeps on what they bought', async () => {
  const ann = await town.newcomer()
  const diamonds = town.sandbox.service(Diamonds)
  diamonds.add(ann.userId, 1000)
  await openLink(ann, '/decoration/mall')
  await ann.tap(at('decoration_product_frame-cat'))
  const tapTwice = async (key: string) => {
    const button = ann.locator(at(key))
    // Taps at a place don't wait until the button can be tapped, as a tap on the button does.
    await button.tap({ trial: true })
    const { x, y, width, height } = (await button.boundingBox())!
    for (const _ of [1, 2]) await ann.touchscreen.tap(x + width / 2, y + height / 2)
  }
  await tapTwice('decoration_bottom_primary')
  await ann.tap(at('decoration_purchase_confirm'), { trial: true })
  expect(diamonds.balance(ann.userId)).toBe(1000)

  await tapTwice('decoration_purchase_confirm')
  await ann.waitForSelector(at('decoration_status_tag_frame-cat'))
  await ann.locator(primary).click({ trial: true })
  await expect.poll(() => ann.textContent(primary)).toBe('取消穿戴')
  expect(diamonds.balance(ann.userId)).toBe(1000 - 88)
})
