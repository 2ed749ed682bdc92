import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Rooms } from '../sandbox/rooms/rooms'
import { Diamonds } from '../sandbox/wallet/diamonds'
import type * as Chat from './inside/chat'
import { at, onTop } from './support/find'
import { inside, openLink } from './support/inside'
import { useTown } from './support/town'

const on = inside<typeof Chat>('chat')
const town = useTown()

async function say(phone: Page, text: string): Promise<void> {
  await phone.fill(at('chat_detail_input'), text)
  await phone.getByTitle('发送', { exact: true }).tap()
}

/** Opens a conversation from the message tab. */
async function read(phone: Page, conversation: string): Promise<void> {
  await phone.tap(at('bottom_tab_聊天'))
  await phone.tap(at(`conversation_item_${conversation}`))
  await phone.waitForSelector(onTop('/chat/detail'))
}

/** From the system's news to what they are about. */
async function followNews(phone: Page, button: string, page: Parameters<typeof onTop>[0]): Promise<void> {
  await read(phone, '4:VT_SYS_001')
  await phone.getByRole('button', { name: button }).tap()
  await phone.waitForSelector(onTop(page))
}

test('a player finds a companion, talks, orders from the chat and comes along to a room; the news lead to the order and to each other', async () => {
  const [player, companion] = await Promise.all([town.newcomer(), town.resident()])
  town.sandbox.service(Diamonds).add(player.userId, 1000)
  for (const phone of [player, companion])
    await expect.poll(() => on(phone, ({ session }) => session.isConnected)).toBe(true)
  await openLink(player, `/companion/space?userId=${companion.userId}`)
  await player.tap(at('companion_space_chat'))
  await say(player, '现在能打一局吗')
  await read(companion, `1:${player.userId}`)
  await say(companion, '来，直接下单')
  await player.getByRole('article').getByText('来，直接下单').waitFor()

  const price = await player.textContent(at('chat_skill_card_price'))
  await player.tap(at('chat_skill_card_order_button'))
  await player.locator(onTop('/orders/confirm')).getByText(price!).first().waitFor()
  await player.tap(`${at('order_confirm_primary_button')}:enabled`)
  await player.waitForSelector(onTop('/orders/detail'))

  const room = town.sandbox.service(Rooms).all()[0]?.id ?? ''
  await on(companion, (chat, [id, room]) => chat.inviteToRoom([id, room]), [player.userId, room] as const)
  await player.goBack()
  await player.getByRole('button', { name: '立即点击进入' }).dblclick()
  await player.waitForSelector(onTop('/live-room'))
  expect(await player.locator('[data-route="/live-room"]').count()).toBe(1)

  await companion.goBack()
  await followNews(companion, '去接单', '/orders/detail')
  await companion.getByRole('button', { name: '立即接单' }).tap()
  for (const page of ['/chat/detail', '/companion/space', '/home'] as const) {
    await player.goBack()
    await player.waitForSelector(onTop(page))
  }
  await followNews(player, '去聊天', '/chat/detail')
  await player.locator(onTop('/chat/detail')).getByText('来，直接下单').waitFor()
})
