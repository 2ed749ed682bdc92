/*
 * Feeds the readers literal values, mostly in tables whose results line up with the inputs by
 * position. The cases sit where lenient reading turns: null against empty, numbers against their
 * text, absent against unreadable. A reader's fallback counts only once its optional form has
 * given undefined.
 */
import { expect, test } from 'vitest'
import {
  byText,
  pick,
  pickKey,
  plainTruth,
  readEncodedMap,
  readInt,
  readMember,
  readOptionalInt,
  readOptionalTruth,
  readOptionalWhole,
  readRecords,
  readText,
  readTextList,
  readTruth,
  requireList,
  strictTruth,
  wideTruth,
  yesNoTruth,
} from './record_reader'

test('a key holding null gives way to the next, one holding an empty text does not', () => {
  const map = { a: null, b: '', c: 'x' }
  expect(pick(map, 'a', 'b', 'c')).toBe('')
  // `pickKey` asks only whether the map has the key, so `a` wins with its null, where `pick` would
  // go on to `c`.
  expect(pickKey(map, 'none', 'a', 'c')).toBeNull()
})

test('texts and lists of texts', () => {
  expect([readText(1234), readText('  '), readText(null, 'x'), readText(' a ', 'x')]).toEqual([
    '1234',
    '',
    'x',
    'a',
  ])
  expect(readTextList(['a', '  ', null, 'b '])).toEqual(['a', 'b'])
  expect(readTextList('a')).toEqual([])
})

test('integers come from numbers and from whole decimal texts only', () => {
  // The arrow passes the value alone; with a bare `map(readInt)` the index would become the
  // fallback. The twenty nines match the digit pattern but are no safe integer, hence 0.
  expect([24.9, -1.5, ' 24 ', '24.9', '', true, null, '99999999999999999999'].map((v) => readInt(v))).toEqual(
    [24, -1, 24, 0, 0, 0, 0, 0],
  )
  expect(readOptionalInt('x')).toBeUndefined()
  expect([readOptionalWhole(3), readOptionalWhole(3.5)]).toEqual([3, undefined])
})

test('each rule reads truth values its own way', () => {
  const values = [true, 2, 0, 'TRUE', ' y ', 'yes', 'no', 'other', '', null]
  const read = (rule: typeof wideTruth) => values.map((value) => readOptionalTruth(value, rule))
  const nothing = undefined
  expect(read(wideTruth)).toEqual([true, true, false, true, true, true, false, false, nothing, nothing])
  expect(read(plainTruth)).toEqual([true, true, false, true, false, false, false, false, nothing, nothing])
  expect(read(yesNoTruth)).toEqual([true, true, false, true, nothing, true, false, nothing, nothing, nothing])
  // Numbers now go by their text: '2' is in neither strict list and says nothing, while '0' is in
  // `no`.
  expect(read(byText(strictTruth)).slice(0, 4)).toEqual([true, nothing, false, true])
  expect([readTruth('', true), readTruth(null, true), readTruth('other', true, strictTruth)]).toEqual([
    true,
    true,
    true,
  ])
})

test('nested maps may come as text, lists of records skip what is none', () => {
  // Wrapped twice, so decoded twice: at first the digits lie inside a quoted string and are left
  // alone, then they stand bare, exceed 2^53 - 1 and become text.
  expect(readEncodedMap(JSON.stringify('{"id":9007199254740993}'))).toEqual({ id: '9007199254740993' })
  expect([readEncodedMap('{'), readEncodedMap(''), readEncodedMap('[1]'), readEncodedMap(3)]).toEqual(
    Array(4).fill(undefined),
  )
  expect(readRecords([{ id: 1 }, 'x', { id: 0 }, null], (map) => readInt(map.id) || undefined)).toEqual([1])
  expect(requireList(null)).toEqual([])
  expect(() => requireList({})).toThrow()
})

test('members are found by wire value, by name where the rule says so, and by alias last', () => {
  const members = { mobile: 'MOBILE', wechatMp: 'WECHAT_MP', anonymous: 'ANONYMOUS' } as const
  const aliases = { PHONE: 'mobile' } as const
  const read = (value: unknown) => readMember(value, members, 'anonymous', { byName: true, aliases })
  // 'wechatmp' lacks the wire value's underscore and is found by the upper-cased name; 'phone'
  // matches only the alias.
  expect([' wechat_mp ', 'wechatmp', 'phone', 'xyz', null].map(read)).toEqual([
    'wechatMp',
    'wechatMp',
    'mobile',
    'anonymous',
    'anonymous',
  ])
  expect(readMember('wechatmp', members, undefined)).toBeUndefined()
})
