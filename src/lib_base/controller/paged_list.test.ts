import { expect, test, vi } from 'vitest'
import { toasts } from '../testing/toasts'
import { type LoadedPage, PagedList, type PagedListOptions, pageAfter } from './paged_list'

/** A list whose pages come when the test says so. */
function setUp(options: PagedListOptions<number> = {}) {
  const owner = { isAlive: true }
  const asked: {
    next: string | undefined
    held: number
    answer(page: LoadedPage<number, string>): void
    fail(): void
  }[] = []
  const load = (next: string | undefined, held: number) =>
    new Promise<LoadedPage<number, string>>((answer, reject) => {
      asked.push({ next, held, answer, fail: () => reject(new Error('服务正在休息')) })
    })
  const list = new PagedList(owner, load, options)
  return { owner, asked, list }
}

test('pages follow one another up to the end of the data', async () => {
  const { asked, list } = setUp({ idOf: (item) => item })
  const first = list.load()
  expect([list.state, await list.loadMore(), await list.refresh()]).toEqual(['busy', 'refused', 'refused'])
  asked[0]?.answer({ items: [1, 2, 2], next: 'b' })
  expect([await first, list.state]).toEqual(['success', 'idle'])

  const failed = list.loadMore()
  asked[1]?.fail()
  expect([await failed, list.items, list.hasMore, list.isLoading]).toEqual(['fail', [1, 2], true, false])
  expect([toasts.at(-1), list.state]).toEqual(['服务正在休息', 'idle'])

  const last = list.loadMore()
  expect(asked[2]).toMatchObject({ next: 'b', held: 2 })
  asked[2]?.answer({ items: [2, 3] })
  expect(await last).toBe('noMore')
  expect([list.items, list.errorMessage]).toEqual([[1, 2, 3], ''])
  expect(await list.loadMore()).toBe('noMore')
  expect(asked).toHaveLength(3)
})

test('only the newest first page counts, and the pages after it', async () => {
  const { owner, asked, list } = setUp()
  const loaded = list.load()
  asked[0]?.answer({ items: [1], next: 'b' })
  await loaded
  const overtaken = list.loadMore()
  const older = list.reload()
  const newer = list.reload()
  asked[3]?.answer({ items: [9], next: 'z' })
  await newer
  asked[1]?.answer({ items: [2], next: 'c' })
  asked[2]?.fail()
  expect([await overtaken, await older, list.items, list.isLoading]).toEqual(['stale', 'stale', [9], false])
  expect(toasts).toEqual([])

  const late = list.loadMore()
  owner.isAlive = false
  asked[4]?.fail()
  expect([await late, list.items]).toEqual(['stale', [9]])
})

test('a first page that fails shows why; behind rows it is only told, and the rows stay as they are by then', async () => {
  const { asked, list } = setUp({ fallback: '加载失败' })
  const failed = list.load()
  asked[0]?.fail()
  expect([await failed, list.state, list.viewStateError]).toEqual([
    'fail',
    'error',
    { code: 9999, message: '服务正在休息' },
  ])
  expect(toasts).toEqual([])
  const retried = list.load()
  asked[1]?.answer({ items: [1, 2] })
  expect([await retried, list.refreshController.footer]).toEqual(['noMore', 'noMore'])

  const refreshed = list.refresh()
  list.items = [1]
  asked[2]?.fail()
  expect([await refreshed, list.state, list.items]).toEqual(['fail', 'idle', [1]])
  expect(toasts).toHaveLength(1)

  const longer = list.refresh()
  asked[3]?.answer({ items: [], next: 'b' })
  expect([await longer, list.state, list.refreshController.footer]).toEqual(['success', 'empty', 'idle'])
})

test('a list that shows something else while it loads is loaded again', async () => {
  const { asked, list } = setUp()
  const old = list.loadIfNeeded()
  await list.loadIfNeeded()
  expect(asked).toHaveLength(1)
  list.clear()
  await list.loadIfNeeded()
  expect(asked).toHaveLength(1)
  asked[0]?.answer({ items: [1] })
  await vi.waitFor(() => expect(asked).toHaveLength(2))
  expect([list.items, list.state]).toEqual([[], 'busy'])
  asked[1]?.answer({ items: [2] })
  await old
  expect([list.items, list.state]).toEqual([[2], 'idle'])
  await list.loadIfNeeded()
  expect(asked).toHaveLength(2)
})

test('a list goes on to its end although the answers don’t tell which page they are', async () => {
  const asked: number[] = []
  const load = async (page = 1, held = 0) => {
    asked.push(page)
    return { items: [page], next: pageAfter({ page: 1, total: 4 }, held + 1) }
  }
  const list = new PagedList({ isAlive: true }, load)
  await list.load()
  while (list.hasMore) await list.loadMore()
  expect(asked).toEqual([1, 2, 3, 4])
})

test.each([
  [{ page: 1, total: 45 }, 20, 2],
  [{ page: 3, total: 45 }, 45, undefined],
  [{ page: 1, total: 0 }, 20, undefined],
  [{ page: 1, total: 45, noMore: true }, 20, undefined],
])('after %j with %i records held comes page %s', (answer, held, next) => {
  expect(pageAfter(answer, held)).toBe(next)
})
