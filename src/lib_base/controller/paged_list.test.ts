import { expect, test } from 'vitest'
import { type LoadedPage, PagedList } from './paged_list'

/** A list whose pages come when the test says so. */
function setUp() {
  const owner = { isAlive: true }
  const asked: { next: string | undefined; answer(page: LoadedPage<number, string>): void; fail(): void }[] =
    []
  const load = (next: string | undefined) =>
    new Promise<LoadedPage<number, string>>((answer, reject) => {
      asked.push({ next, answer, fail: () => reject(new Error('no network')) })
    })
  const list = new PagedList(owner, load)
  return { owner, asked, list }
}

test('pages follow one another up to the end of the data', async () => {
  const { asked, list } = setUp()
  const first = list.refresh()
  expect(list.isRefreshing).toBe(true)
  expect(await list.loadMore()).toBe('refused')
  asked[0]?.answer({ items: [1, 2], next: 'b' })
  expect(await first).toBe('success')

  const failed = list.loadMore()
  asked[1]?.fail()
  await expect(failed).rejects.toThrow('no network')
  expect([list.items, list.hasMore, list.isLoading]).toEqual([[1, 2], true, false])

  const last = list.loadMore()
  expect(asked[2]?.next).toBe('b')
  asked[2]?.answer({ items: [3] })
  expect(await last).toBe('noMore')
  expect(list.items).toEqual([1, 2, 3])
  expect(await list.loadMore()).toBe('noMore')
  expect(asked).toHaveLength(3)
})

test('a page that answers after a refresh, or after its owner closed, is dropped', async () => {
  const { owner, asked, list } = setUp()
  const refreshed = list.refresh()
  asked[0]?.answer({ items: [1], next: 'b' })
  await refreshed
  const overtaken = list.loadMore()
  const newer = list.refresh()
  asked[2]?.answer({ items: [9], next: 'z' })
  await newer
  asked[1]?.answer({ items: [2], next: 'c' })
  expect([await overtaken, list.items, list.isLoading]).toEqual(['stale', [9], false])

  const late = list.loadMore()
  owner.isAlive = false
  asked[3]?.fail()
  expect([await late, list.items]).toEqual(['stale', [9]])
})
