import { expect, test } from 'vitest'
import { fingersOn } from './support/fingers'
import type * as Sorted from './support/sorted'
import { useWorkbench } from './support/workbench'

const workbench = useWorkbench()

async function open(layout: 'list' | 'grid') {
  const window = await workbench.open()
  const use = <Result, Argument = undefined>(
    work: (sorted: typeof Sorted, argument: Argument) => Result,
    argument?: Argument,
  ) => window.use<typeof Sorted, Result, Argument>('/tests/support/sorted.tsx', work, argument)
  await use((sorted, shown) => sorted.show(shown as 'list'), layout)
  return {
    page: window.page,
    fingers: await fingersOn(window.page),
    state: () => use((sorted) => sorted.state()),
    reverse: () => use((sorted) => sorted.reverse()),
  }
}

test('a long press sorts a list, which runs on at its edge; a swipe scrolls it', async () => {
  const { page, fingers, state } = await open('list')
  await fingers.drag([50, 50], [50, 260])
  await expect.poll(state).toEqual({ order: 'bcadefghijkl', scrolled: 0, refreshes: 0, taps: 0 })

  await fingers.drag([50, 50], [50, 620], { restMs: 1500 })
  await expect.poll(state).toEqual({ order: 'cadefghijklb', scrolled: 600, refreshes: 0, taps: 0 })

  await fingers.move([
    [50, 100],
    [50, 400],
  ])
  await expect.poll(async () => (await state()).scrolled).toBeLessThan(600)
  expect(await state()).toMatchObject({ order: 'cadefghijklb' })

  // Pulling the list down with a mouse refreshes it; pulling one of its items down doesn't.
  await page.evaluate(() => document.querySelector('[data-key=scroller] > *')!.scrollTo(0, 0))
  await page.mouse.move(50, 50)
  await page.mouse.down()
  await page.locator('[data-sort-copy]').waitFor()
  await page.mouse.move(50, 260, { steps: 4 })
  await page.mouse.up()
  await expect.poll(state).toEqual({ order: 'adcefghijklb', scrolled: 0, refreshes: 0, taps: 0 })
})

test('in a grid the tile below the finger gives its place; a tile put back was not tapped', async () => {
  const { page, fingers, state } = await open('grid')
  await fingers.drag([50, 50], [250, 150], { holdMs: 250 })
  await expect.poll(state).toMatchObject({ order: 'bcdefgahijkl', taps: 0 })
  await fingers.drag([50, 50], [60, 55], { holdMs: 250 })
  await expect.poll(state).toMatchObject({ order: 'bcdefgahijkl', taps: 0 })
  await page.mouse.click(50, 50)
  await expect.poll(state).toMatchObject({ taps: 1 })
})

test('an item in the hand goes back when the others are sorted anew meanwhile', async () => {
  const { page, fingers, state, reverse } = await open('grid')
  const held = page.locator('[data-sort-copy]')
  await fingers.tap([50, 50], async () => {
    await held.waitFor()
    await reverse()
    await held.waitFor({ state: 'detached' })
  })
  expect(await state()).toMatchObject({ order: 'lkjihgfedcba', taps: 0 })
  await fingers.drag([50, 50], [250, 150], { holdMs: 250 })
  await expect.poll(state).toMatchObject({ order: 'kjihgfledcba', taps: 0 })
})
