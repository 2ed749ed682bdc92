import { expect, test } from 'vitest'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { SpSearchHistoryStore } from './sp_search_history_store'

test('each user has the last seven keywords, the newest form of each first', () => {
  const store = new SpSearchHistoryStore(memoryPreferences())
  for (const keyword of ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'C']) store.saveKeyword('7', keyword)
  expect(store.loadHistory('7')).toEqual(['C', 'h', 'g', 'f', 'e', 'd', 'b'])
  store.saveKeyword(' ', '游客')
  expect(store.loadHistory('')).toEqual(['游客'])
  store.clearHistory('7')
  expect([store.loadHistory('7'), store.loadHistory('')]).toEqual([[], ['游客']])
})

test.each([
  ['[" a ", null, 7, " "]', ['a', '7']],
  ['{"0":"a"}', []],
  ['[', []],
  [' ', []],
])('a stored history of %s reads as %j', (stored, read) => {
  const preferences = memoryPreferences({ search_history_v1_7: stored })
  expect(new SpSearchHistoryStore(preferences).loadHistory('7')).toEqual(read)
})
