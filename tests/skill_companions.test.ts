import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { Companions } from '../sandbox/companions/companions'
import { at, onTop } from './support/find'
import { useTown } from './support/town'

const town = useTown()
const cards = '[data-key^=skill_companion_card_]'

test('a skill of the home leads to who offers it, in the wanted order, to their page and to rooms', async () => {
  const ann = await town.newcomer()
  await ann.tap(at('home_category_item_连麦聊天'))
  await ann.waitForSelector(cards)
  await ann.tap(at('skill_companion_filter_button'))
  await ann.tap(at('skill_companion_sort_lowPriceFirst'))
  await ann.tap(at('skill_companion_gender_female'))
  await ann.tap(at('skill_companion_filter_confirm'))

  const companions = town.sandbox.service(Companions)
  const accounts = town.sandbox.service(Accounts)
  const [cheapest] = companions
    .publishedSkills()
    .filter(({ skillId, userId }) => skillId === 'talk' && accounts.find(userId)?.gender === 'FEMALE')
    .map(({ id, userId, published }) => ({ id, userId, price: published.serviceItems[0]?.unitPrice ?? 0 }))
    .sort((a, b) => a.price - b.price)
  const first = ann.locator(cards).first()
  await expect.poll(() => first.textContent()).toContain(`${cheapest?.price}钻/半小时`)

  await ann.tap(at(`skill_companion_card_${cheapest?.userId}_${cheapest?.id}`))
  await ann.locator(onTop('/companion/space')).getByText(`${cheapest?.price}钻/半小时`).first().waitFor()
  await ann.goBack()

  await ann
    .locator(`${at('skill_companion_voice_rooms')} > *`)
    .first()
    .tap()
  await ann.waitForSelector(onTop('/live-room'))
})
