import { expect, test } from 'vitest'
import { useTown } from './support/town'

const town = useTown()

test('the app opens on its start-up page', async () => {
  const phone = await town.phone()
  await phone.waitForSelector('[data-key=startup_page]')
  expect(await phone.title()).toBe('陪玩')
})
