/*
 * Checks how an edit is cut to a maximum length and where the cursor lands when the text is
 * replaced. Texts are written with a bar for the cursor, which `edit` parses and `show` puts back,
 * so that one comparison covers both text and cursor.
 */
import { expect, test } from 'vitest'
import { countCharacters } from '../../util/characters'
import { keepWhatFits, rewrite } from './text_edit'

/** "ab|c" is a text with its cursor. */
const edit = (marked: string) => ({ text: marked.replace('|', ''), cursor: marked.indexOf('|') })
const show = ({ text, cursor }: { text: string; cursor: number }) =>
  `${text.slice(0, cursor)}|${text.slice(cursor)}`

const units = (text: string) => text.length

// Each row has a name, the text before, the typed one, the limit and what is kept. In the paste
// over a selection, "a" and "e" stay, which leaves room for three of the five digits.
test.each([
  ['a letter too many', 'abcde', 'abcdef|', 5, 'abcde|'],
  ['a letter too many in the middle', 'abcde', 'abx|cde', 5, 'ab|cde'],
  ['the same letter again', 'abcde', 'abb|cde', 5, 'ab|cde'],
  ['a paste in the middle', 'abc', 'a12345|bc', 5, 'a12|bc'],
  ['a paste over a selection', 'abcde', 'a12345|e', 5, 'a123|e'],
  ['a phrase', '早上', '早上你好吗|', 4, '早上你好|'],
  ['a family is one character', '👨‍👩‍👧', '👨‍👩‍👧👨‍👩‍👦👩🏽|', 2, '👨‍👩‍👧👨‍👩‍👦|'],
  ['a family in the place of another', '👨‍👩‍👧', '👨‍👩‍👦b|', 1, '👨‍👩‍👦|'],
  ['deleting in a text that was too long before', 'abcdefgh', 'abc|efgh', 5, 'abc|efgh'],
  ['typing in a text that was too long before', 'abcdefgh', 'abcx|defgh', 5, 'abc|defgh'],
])('%s', (_, before, typed, maxLength, kept) => {
  expect(show(keepWhatFits(before, edit(typed), maxLength, countCharacters))).toBe(kept)
})

test('counted in code units, no character is cut in two', () => {
  // After "a" three units are left; the first emoji takes two, and the second doesn't fit into the
  // last one.
  expect(show(keepWhatFits('a', edit('a😀😀|'), 4, units))).toBe('a😀|')
  // Both emoji begin with the same code unit, so the comparison stops inside a character and has
  // to step back to its start.
  expect(show(keepWhatFits('😀', edit('😁x|'), 2, units))).toBe('😁|')
})

test.each([
  ['12a|34', '1234', '12|34'],
  ['[微笑|]早', '☺早', '☺|早'],
  ['12x3|', '12', '12|'],
])('the cursor of %s stays in %s', (typed, other, rewritten) => {
  expect(show(rewrite(edit(typed), other))).toBe(rewritten)
})
