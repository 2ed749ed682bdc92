import { expect, test } from 'vitest'
import { atRest } from './support/at_rest'
import type * as LongList from './support/long_list'
import { useWorkbench } from './support/workbench'

const workbench = useWorkbench()

test('a list loads what comes near, asks an end without new rows once, and a mouse pulls it too', async () => {
  const window = await workbench.open()
  const use = <T>(work: (list: typeof LongList) => T) =>
    window.use<typeof LongList, T>('/tests/support/long_list.tsx', work)
  const asked = async () => {
    await expect.poll(() => use((list) => list.asked.length)).toBeGreaterThan(0)
    // Long enough to see that nothing more is asked for.
    await window.page.waitForTimeout(500)
    return use((list) => list.asked.splice(0))
  }
  const scrollTo = async (place: number) => {
    await window.page.evaluate((top) => {
      document.querySelector('[data-key=list] > *')!.scrollTop = top
    }, place)
    // The list hears of it with the next frame.
    await atRest(window.page)
  }

  await use((list) => list.show())
  expect(await asked()).toEqual(['first'])
  await scrollTo(99_999)
  expect(await asked()).toEqual(['1'])
  await scrollTo(99_999)
  expect(await asked()).toEqual(['2'])
  await scrollTo(0)
  await scrollTo(99_999)
  expect(await asked()).toEqual(['3'])

  const { mouse } = window.page
  await mouse.move(20, 260)
  await mouse.down()
  await mouse.move(20, 100, { steps: 4 })
  await mouse.up()
  expect(await asked()).toEqual(['4'])

  await scrollTo(0)
  await mouse.move(20, 100)
  await mouse.down()
  await mouse.move(20, 180, { steps: 4 })
  await mouse.move(20, 260, { steps: 4 })
  await mouse.up()
  expect(await asked()).toEqual(['first'])
  await mouse.click(20, 100)
  expect(await use((list) => list.taps)).toEqual(['0-0'])
})

test('photos that come in front fill the columns from the first', async () => {
  const window = await workbench.open()
  const columns = (ids: readonly string[]) =>
    window.use<typeof LongList, readonly number[], readonly string[]>(
      '/tests/support/long_list.tsx',
      (list, all) => list.layOut(all),
      ids,
    )
  await window.page.setContent('<div style="height: 600px; overflow: auto">')
  expect(await columns(['c', 'd', 'e', 'f', 'g'])).toEqual([0, 1, 2, 3, 0])
  expect(await columns(['a', 'b', 'c', 'd', 'e', 'f', 'g'])).toEqual([0, 1, 2, 3, 0, 1, 2])
  expect(await columns(['a', 'x', 'b', 'c', 'd'])).toEqual([0, 1, 2, 3, 0])
  // When a photo goes, the others stay in their columns.
  expect(await columns(['a', 'b', 'c', 'd'])).toEqual([0, 2, 3, 0])
})
