import { expect, test, vi } from 'vitest'
import { BaseLogic } from '../controller/base_logic'
import { AppNavigator } from './navigator'
import { OpenedPage } from './opened_page'
import { definePage } from './page_entry'

class PageLogic extends BaseLogic {}

function open(load: () => Promise<void>) {
  const made: PageLogic[] = []
  const page = definePage({
    create: () => {
      const logic = new PageLogic()
      made.push(logic)
      return logic
    },
    view: () => null,
  })
  const navigator = new AppNavigator()
  const entry = { name: '/room', load: () => load().then(() => page) }
  void navigator.push('/home')
  void navigator.push(entry)
  const route = navigator.top!
  const restart = vi.fn(async (_isWanted: () => boolean) => {})
  return { route, made, restart, opened: new OpenedPage(route, entry, restart) }
}

test('the controller closes with its route, and none is made for one that closed while it loaded', async () => {
  const { route, made, opened } = open(async () => {})
  await opened.load()
  expect(made.map((logic) => logic.isAlive)).toEqual([true])
  route.close()
  expect(made.map((logic) => logic.isAlive)).toEqual([false])

  const late = open(async () => late.route.close())
  await late.opened.load()
  expect(late.made).toEqual([])
})

test('a page whose code did not come can be loaded again; the second failure starts the app anew', async () => {
  let tries = 0
  const { made, opened, restart, route } = open(async () => {
    if (tries++ < 2) throw new Error('offline')
  })
  await opened.load()
  expect([opened.content, restart.mock.calls.length]).toEqual(['failed', 0])
  await opened.load()
  expect([opened.content, restart.mock.calls.length]).toEqual(['failed', 1])
  await opened.load()
  expect(opened.content).toMatchObject({ logic: made[0] })

  // The app may answer late, and isn't to start anew under who has left the page.
  const isWanted = () => restart.mock.calls[0]?.[0]()
  expect(isWanted()).toBe(true)
  route.close()
  expect(isWanted()).toBe(false)
})
