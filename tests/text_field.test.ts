import { expect, test } from 'vitest'
import type * as Field from './support/text_field'
import { useWorkbench } from './support/workbench'

const workbench = useWorkbench()

/** A field for 20 characters, with the cursor in it. */
async function openField() {
  const window = await workbench.open()
  const use = <T>(work: (field: typeof Field) => T) =>
    window.use<typeof Field, T>('/tests/support/text_field.tsx', work)
  await use((field) => field.show())
  await window.page.locator('textarea').focus()
  return { window, use, text: () => use((field) => field.text()), keyboard: window.page.keyboard }
}

test('an emoji is one character to the field and a token to everybody else', async () => {
  const { window, use, text, keyboard } = await openField()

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

  // A cursor that only moves is where the next emoji goes.
  await keyboard.press('Home')
  await expect.poll(() => use((field) => field.cursor())).toBe(0)
  await use((field) => field.tap('[困]'))
  expect(await text()).toBe('[困]早上ab[怒][你别发怒]')
  await use((field) => field.tapDelete())
  await keyboard.press('End')

  await use((field) => field.tapDelete())
  await use((field) => field.tap('[OK]'))
  await keyboard.type('0123456789')
  expect(await text()).toBe('早上ab[怒][你别发怒[OK]0123')
})

test('a word that is composed is the keyboard’s until it is done', async () => {
  const { window, use, text, keyboard } = await openField()
  const shown = () => use((field) => field.shown())
  const ime = await window.page.context().newCDPSession(window.page)
  const compose = (word: string) =>
    ime.send('Input.imeSetComposition', {
      text: word,
      selectionStart: word.length,
      selectionEnd: word.length,
    })

  await keyboard.type('0123456789abcdef')
  await keyboard.press('ArrowLeft')
  await compose('ni hao ma')
  expect([await text(), await shown()]).toEqual(['0123456789abcdeni hf', '0123456789abcdeni hao maf'])
  await keyboard.insertText('你好吗一起来')
  expect([await text(), await shown()]).toEqual(Array(2).fill('0123456789abcde你好吗一f'))

  // A tap on "send" may come while a keyboard still underlines the last word.
  await keyboard.press('Control+A')
  await compose('hello')
  expect(await text()).toBe('hello')
  await use((field) => field.send())
  await expect.poll(shown).toBe('')
  await keyboard.type('x')
  expect([await text(), await shown()]).toEqual(['x', 'x'])
})
