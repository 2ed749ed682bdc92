/*
 * Checks the emoji table, inserting and deleting at a selection, and splitting a text, with
 * selections written as bars inside plain strings.
 */
import { expect, test } from 'vitest'
import {
  appEmojiEntries,
  containsAppEmojiToken,
  deleteAppEmojiBeforeSelection,
  findAppEmojiByToken,
  insertAppEmojiToken,
  parseAppEmojiText,
} from './app_emoji'

const smile = findAppEmojiByToken(' [微笑] ')!
/** "a|b" is a cursor, "a|bc|d" a selection. */
const value = (marked: string) => {
  // Without a bar both offsets stay -1, the form for no selection. "a|b|" gives start 1 and end 2,
  // since the first bar must not count towards the end.
  const start = marked.indexOf('|')
  const end = marked.lastIndexOf('|')
  return { text: marked.replaceAll('|', ''), start, end: end > start ? end - 1 : start }
}

test('the set has 142 emoji, each found by its token alone', () => {
  expect(appEmojiEntries).toHaveLength(142)
  expect(new Set(appEmojiEntries.map((entry) => entry.token)).size).toBe(142)
  expect(appEmojiEntries.at(-1)).toMatchObject({ token: '[药]', assetPath: 'assets/emoji/emoji_142.png' })
  expect(findAppEmojiByToken('微笑')).toBeUndefined()
})

test.each([
  ['a|b', 'a[微笑]|b'],
  ['a|b|', 'a[微笑]|'],
  ['ab', 'ab[微笑]|'],
])('an emoji goes into %s', (before, after) => {
  expect(insertAppEmojiToken(value(before), smile)).toEqual(value(after))
})

// An unknown token such as [abc] loses just its bracket, while the astronaut, five code units
// long, goes as one character.
test.each([
  ['a[微笑]|b', 'a|b'],
  ['[abc]|', '[abc|'],
  ['hi👩‍🚀|', 'hi|'],
  ['|a', '|a'],
  ['[微|笑]a|', '[微|'],
])('the delete key turns %s into %s', (before, after) => {
  expect(deleteAppEmojiBeforeSelection(value(before))).toEqual(value(after))
})

test('only known tokens without blanks are emoji', () => {
  // The blank keeps [微 笑] from matching, so it stays in one piece with the "!" before it.
  expect(parseAppEmojiText('早[abc][微笑]![微 笑]')).toEqual([
    { text: '早' },
    { text: '[abc]' },
    { text: '', entry: smile },
    { text: '![微 笑]' },
  ])
  expect(containsAppEmojiToken('[abc]')).toBe(false)
})
