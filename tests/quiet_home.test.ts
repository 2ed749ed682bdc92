import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { at } from './support/find'
import { useTown } from './support/town'

const town = useTown()

/** How often the browser looks anew at styles and places in two seconds, at rest. */
async function countChanges(phone: Page): Promise<number> {
  const session = await phone.context().newCDPSession(phone)
  await session.send('Performance.enable')
  const read = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics
      .filter(({ name }) => ['LayoutCount', 'RecalcStyleCount'].includes(name))
      .reduce((sum, { value }) => sum + value, 0)
  }
  const before = await read()
  await phone.waitForTimeout(2_000)
  const after = await read()
  await session.detach()
  return after - before
}

test('what moves on a home that nobody touches needs no work for each frame', async () => {
  const phone = await town.resident()
  // Pictures may still come in, and a poster's dots change when it turns: some 15 times each.
  const expectRest = () => expect.poll(() => countChanges(phone)).toBeLessThan(35)
  await phone.waitForSelector('[data-key="home_recommend_grid_2"] > *')
  await expectRest()
  const room = phone.locator('[data-key^=recommend_card_voice_room_title]').first()
  while (!(await room.isVisible())) await phone.mouse.wheel(0, 300)
  await room.scrollIntoViewIfNeeded()
  await expectRest()
  await phone.tap(at('bottom_tab_语音房'))
  await phone.waitForSelector('[data-key^=party_queue_room_tag_lottie]')
  await expectRest()
})
