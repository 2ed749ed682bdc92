/*
 * Leads one newcomer through six pages, takes a picture of each and joins them into a single image
 * file. Services of the sandbox prepare what the pages show, and the test waits for replies, bids
 * and room life before it takes the next picture. The pictures are read back from disk by name and
 * put together on a canvas in the page.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { Companions } from '../sandbox/companions/companions'
import { InviteOrders } from '../sandbox/invite_orders/invite_orders'
import { Checkout } from '../sandbox/orders/checkout'
import { TownLife } from '../sandbox/town/town_life'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { enterRoom } from './support/enter_room'
import { at } from './support/find'
import { openLink } from './support/inside'
import { wishFor } from './support/invite_wish'
import { look } from './support/look'
import { useTown } from './support/town'

const town = useTown()
/**
 * Also the order from left to right. Each name needs a look under the same name before the
 * pictures are read.
 */
const screens = ['home', 'space', 'chat', 'wish', 'room', 'plaza']

test('an evening in six screens, for the README', async () => {
  const { sandbox } = town
  const ann = await town.newcomer({ nickname: '小鹿', avatar: '/media/avatars/3.webp' })
  // From now on the residents do things by themselves.
  sandbox.service(TownLife)
  sandbox.service(Diamonds).add(ann.userId, 500)
  const [skill] = sandbox.service(Companions).publishedSkillsOf('10001')
  const [item] = skill?.published.serviceItems ?? []
  if (!skill || !item) throw new Error('nobody can be booked')

  // Published first although it is shown fourth, so bids can come in while the other pages are
  // visited.
  const { id: wishId } = sandbox.service(InviteOrders).publish(ann.userId, wishFor('starchess'), '')
  await look(ann, 'home')
  await openLink(ann, `/companion/space?userId=${skill.userId}&initialTab=skill`)
  await look(ann, 'space')
  const wish = { companionSkillId: skill.id, serviceItemId: item.id, quantity: 1, couponId: '' }
  sandbox.service(Checkout).place(ann.userId, wish, '')
  await openLink(ann, `/chat/detail?targetUserId=${skill.userId}`)
  const lines = ann.locator('[data-key^=chat_message_peer_avatar_tap]')
  // The peer's first line follows the order and the second follows Ann's message, so the picture
  // shows a conversation.
  await expect.poll(() => lines.count()).toBe(1)
  await ann.fill(at('chat_detail_input'), '追风小鹿，等你来加')
  await ann.keyboard.press('Enter')
  await expect.poll(() => lines.count()).toBe(2)
  await look(ann, 'chat')
  await openLink(ann, `/invite-order/detail?inviteOrderId=${wishId}`)
  await expect.poll(() => sandbox.service(InviteOrders).find(wishId)?.bids.length).toBeGreaterThan(2)
  await look(ann, 'wish')
  await enterRoom(ann, '800001')
  // Somebody says a word by then, and gives a small gift.
  await ann.waitForTimeout(30_000)
  await look(ann, 'room')
  await openLink(ann, '/dynamics/plaza')
  await look(ann, 'plaza')

  // As base64 text the pictures can be handed to the page as an argument.
  const pictures = screens.map((name) => readFileSync(`.test/${name}-390.png`, 'base64'))
  const picture = Buffer.from(await ann.evaluate(sideBySide, pictures), 'base64')
  writeFileSync('tests/screens.webp', picture)
  // Keeps the image under 300,000 bytes.
  expect(picture.length).toBeLessThan(300_000)
})

/** Runs in the page. */
async function sideBySide(pictures: readonly string[]): Promise<string> {
  const [width, height, gap, radius] = [360, 779, 24, 28]
  const canvas = document.createElement('canvas')
  // There is no gap after the last picture: six of them give 6 × 384 − 24 = 2280 pixels.
  canvas.width = pictures.length * (width + gap) - gap
  canvas.height = height
  const context = canvas.getContext('2d')!
  context.strokeStyle = '#c9d1d6'
  context.lineWidth = 2
  for (const data of pictures) {
    const image = new Image()
    image.src = `data:image/png;base64,${data}`
    await image.decode()
    // The clip must end before the outline is drawn, or half of the line would be cut off.
    // Restoring lifts the clip but keeps the path, which stroke then uses.
    context.save()
    context.beginPath()
    // One pixel inside the edge, because a line two pixels wide reaches one pixel to either side
    // of its path.
    context.roundRect(1, 1, width - 2, height - 2, radius)
    context.clip()
    context.drawImage(image, 0, 0, width, height)
    context.restore()
    context.stroke()
    // Comes after restore, which would otherwise undo it. The shifts add up from picture to
    // picture.
    context.translate(width + gap, 0)
  }
  return canvas.toDataURL('image/webp', 0.85).split(',')[1] ?? ''
}
