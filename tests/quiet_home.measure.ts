/*
 * Counts how often the browser lays out a home page that nobody touches, first at the top and then
 * with a voice room card in view. Both readings use the same counter over five seconds, after a
 * pause in which the page may settle. Only the reading at the top is held to a limit; the other is
 * just printed.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { useTown } from './support/town'

const town = useTown()

/** How often the browser lays the page out, each second. */
async function countLayouts(phone: Page): Promise<number> {
  const session = await phone.context().newCDPSession(phone)
  await session.send('Performance.enable')
  const read = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'LayoutCount')?.value ?? 0
  }
  // The metric is a running total, so only the difference of two readings says anything: 10
  // layouts between them make 2 a second.
  const before = await read()
  await phone.waitForTimeout(5_000)
  const after = await read()
  await session.detach()
  return (after - before) / 5
}

test('a home that nobody touches rests', async () => {
  const phone = await town.resident()
  await phone.waitForSelector('[data-key="home_recommend_grid_2"] > *')
  await phone.waitForTimeout(3_000)
  const atTop = await countLayouts(phone)
  const room = phone.locator('[data-key^=recommend_card_voice_room_title]').first()
  while (!(await room.isVisible())) await phone.mouse.wheel(0, 300)
  await room.scrollIntoViewIfNeeded()
  await phone.waitForTimeout(1_000)
  const atRoom = await countLayouts(phone)
  console.log(`a quiet home is laid out ${atTop} times a second, with a voice room in sight ${atRoom} times`)
  expect(atTop).toBe(0)
})
