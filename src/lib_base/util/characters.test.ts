import { expect, test } from 'vitest'
import { charactersOf, countCharacters, easilyDrawn, firstCharacter, isLongerThan } from './characters'

const accents = '\u0301'.repeat(100_000)
const family = '👨🏻‍👩🏻‍👧🏻‍👦🏻'

test('characters are counted as people see them, but none holds a book', () => {
  const counts = { 晚安: 2, [family]: 1, '🇨🇳🇨🇳': 2, é: 1, [`e${'\u0301'.repeat(19)}`]: 1 }
  for (const [text, count] of Object.entries(counts)) expect(countCharacters(text), text).toBe(count)
  expect(countCharacters(`a${accents}`)).toBeGreaterThan(1000)
  expect(firstCharacter(`a${accents}`).length).toBeLessThan(20)
})

test('a long text is counted in a moment, and nothing of it is lost', () => {
  for (const [text, count] of [
    [family, 1],
    ['汉字', 2],
    ['🇨🇳', 1],
    ['😀', 1],
  ] as const) {
    const long = text.repeat(20_000)
    expect(countCharacters(long), text).toBe(20_000 * count)
    expect(charactersOf(long).join('')).toBe(long)
  }
  expect(isLongerThan(family.repeat(140), 140)).toBe(false)
  expect(isLongerThan(family.repeat(141), 140)).toBe(true)
  expect(isLongerThan('汉'.repeat(10_000_000), 140)).toBe(true)
})

test('a text is drawn in a moment: twenty places of each character, a blank in endless words, and an end', () => {
  const shown = `a${'\u0301'.repeat(19)}`
  expect(easilyDrawn(`${family}a${accents}b👍${'🏻'.repeat(1000)}`)).toBe(
    `${family}${shown}b👍${'🏻'.repeat(19)}`,
  )
  expect(easilyDrawn(`👍${`${'🏻'.repeat(18)}\u200d`.repeat(1000)}`)).toBe(`👍${'🏻'.repeat(18)}\u200d`)
  expect(easilyDrawn(`ก${'\u0e33'.repeat(1000)}`)).toBe(`ก${'\u0e33'.repeat(19)}`)
  expect(easilyDrawn(`好${'，'.repeat(150)}`)).toBe(`好${'，'.repeat(100)} ${'，'.repeat(50)}`)
  expect(easilyDrawn('汉'.repeat(100_000))).toHaveLength(10_000)
})

test('what people really write is drawn as it is', () => {
  const texts = [
    `${family}🏴󠁧󠁢󠁥󠁮󠁧󠁿🇨🇳`,
    'नमस्ते दोस्तों, आज रात खेलते हैं?',
    'ขอบคุณครับ คืนนี้ทำอะไรกันดี',
    'مرحبا بالجميع، هل نلعب الليلة؟',
    'Tiếng Việt có nhiều dấu',
  ]
  for (const text of texts) expect(easilyDrawn(text.repeat(10))).toBe(text.repeat(10))
  expect(easilyDrawn('（晚安）。'.repeat(100))).toBe('（晚安）。'.repeat(100))
})
