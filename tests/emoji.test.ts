import { expect, test } from 'vitest'
import type * as Field from './support/emoji_field'
import { useWorkbench } from './support/workbench'

const workbench = useWorkbench()

test('an emoji is one character to the field and a token to everybody else', async () => {
  const window = await workbench.open()
  const use = <T>(work: (field: typeof Field) => T) =>
    window.use<typeof Field, T>('/tests/support/emoji_field.tsx', work)
  const text = () => use((field) => field.text())
  const { keyboard } = window.page
  await use((field) => field.show())
  await window.page.locator('textarea').focus()

  await keyboard.type('早')
  await use((field) => field.tap('[微笑]'))
  await keyboard.type('ab')
  expect(await text()).toBe('早[微笑]ab')

  // The cursor steps over the emoji as over a letter, and what is typed there doesn't break it.
  for (let step = 0; step < 3; step++) await keyboard.press('ArrowLeft')
  await keyboard.type('上')
  expect(await text()).toBe('早上[微笑]ab')
  await keyboard.press('Delete')
  expect(await text()).toBe('早上ab')

  // A token written out becomes its emoji; other brackets stay words.
  await keyboard.press('End')
  await keyboard.type('[怒][你别发怒]')
  expect(await text()).toBe('早上ab[怒][你别发怒]')
  expect(await window.page.locator('[data-key^=app_emoji_input_]').count()).toBe(1)

  await use((field) => field.tapDelete())
  await use((field) => field.tap('[OK]'))
  await keyboard.type('0123456789')
  expect(await text()).toBe('早上ab[怒][你别发怒[OK]0123')
})
