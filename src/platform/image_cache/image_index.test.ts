import initSqlite from '@sqlite.org/sqlite-wasm'
import { expect, test } from 'vitest'
import { ImageIndex } from './image_index'

test('pictures go when they are too old, too many or too large, the longest unseen first', async () => {
  const sqlite = await initSqlite()
  let now = 0
  const index = new ImageIndex(new sqlite.oo1.DB(), { count: 3, bytes: 100, ageMs: 1000 }, () => now)
  const show = (path: string, size = 10) => {
    now++
    index.shown({ path, size })
  }
  for (const path of ['a', 'b', 'c', 'a', 'd']) show(path)
  expect(index.surplus).toEqual(['b'])
  index.remove('b')

  show('large', 85)
  expect(index.surplus).toEqual(['a', 'c'])
  for (const path of ['a', 'c', 'large']) index.remove(path)

  // A picture that is looked at again and again is fetched anew in the end.
  now = 900
  show('d')
  expect(index.surplus).toEqual([])
  now = 1010
  expect(index.surplus).toEqual(['d'])
})
