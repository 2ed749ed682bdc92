import { expect, test } from 'vitest'
import { parseJson } from './json'

test('keeps integers that a double would round as text, and changes nothing else', () => {
  const text =
    '{"id":9007199254740993,"n":12,"price":0.1234567890123456,"s":"a 9007199254740993 \\"1\\"","big":1e300}'
  expect(parseJson(text)).toEqual({
    id: '9007199254740993',
    n: 12,
    price: 0.1234567890123456,
    s: 'a 9007199254740993 "1"',
    big: 1e300,
  })
})
