/*
 * Follows one store through replacing, forgetting and overflowing, with `gone` recording what
 * `onGone` is handed.
 */
import { expect, test } from 'vitest'
import { Unsent } from './unsent'

test('what couldn’t be sent is kept for who made it, until it is sent, replaced, or the oldest of many', () => {
  const gone: string[] = []
  const unsent = new Unsent<string>((thing) => gone.push(thing))
  unsent.keep(['ann', 1], 'first')
  unsent.keep(['ann', 1], 'second')
  // Keeping the same thing again reports nothing, since it is still held.
  unsent.keep(['ann', 1], 'second')
  expect([unsent.find(['ann', 1]), unsent.find(['bo', 1]), gone]).toEqual(['second', undefined, ['first']])
  unsent.forget(unsent.find(['bo', 1]))
  unsent.forget('second')
  expect([unsent.find(['ann', 1]), gone]).toEqual([undefined, ['first', 'second']])
  // Eleven keys against a limit of ten: only '0' drops out.
  for (let at = 0; at < 11; at++) unsent.keep(['ann', at], `${at}`)
  expect([unsent.find(['ann', 0]), unsent.find(['ann', 1]), gone.at(-1)]).toEqual([undefined, '1', '0'])
})
