// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { BaseLogic } from '../controller/base_logic'
import { settle } from '../testing/fake_clock'
import { BaseRouters } from './base_routers'
import { EmbeddedPage } from './embedded_page'
import { AppNavigator } from './navigator'
import { definePage } from './page_entry'
import { RouteContext } from './route_context'

class RoomLogic extends BaseLogic {}

test('a page in another one’s sheet goes by its own back button, and with what is around it', async () => {
  const logics: RoomLogic[] = []
  const page = definePage({
    create() {
      // The pushed host is never rendered, so `logics[0]` belongs to the first embedded page and
      // `logics[1]` to the second.
      logics.push(new RoomLogic())
      return logics.at(-1)!
    },
    view: ({ route }) => (
      <button type="button" onClick={() => route.back()}>
        {(route.args as { url: string }).url} in {route.page?.name}
      </button>
    ),
  })
  // `find` takes the first match, so this entry hides the real one of the same name until it is
  // shifted out again.
  BaseRouters.getPages.unshift({ name: '/webViewPage', load: async () => page })
  const navigator = new AppNavigator()
  // Not awaited, because the promise ends only when the host page is gone.
  void navigator.push({ name: '/host', load: async () => page })
  const root = document.createElement('div')
  const closed = vi.fn()
  const show = (isShown: boolean) =>
    act(async () => {
      const embedded = <EmbeddedPage name="/webViewPage" args={{ url: 'a' }} onClosed={closed} />
      render(<RouteContext.Provider value={navigator.top}>{isShown && embedded}</RouteContext.Provider>, root)
      await settle()
    })

  await show(true)
  expect(root.textContent).toBe('a in /host')
  await show(false)
  // Taken away from outside, the page ends its logic but doesn't call `onClosed`: the cleanup
  // clears `isMounted` before it closes the route.
  expect([logics[0]?.isAlive, closed.mock.calls]).toEqual([false, []])

  await show(true)
  root.querySelector('button')?.click()
  await settle()
  // `[[]]` is one call without arguments. The host stays on top, since only the embedded route has
  // closed.
  expect([logics[1]?.isAlive, closed.mock.calls, navigator.top?.name]).toEqual([false, [[]], '/host'])

  // Going back from a page that isn't there yet would leave its place empty.
  await show(false)
  BaseRouters.getPages[0] = { name: '/webViewPage', load: () => new Promise(() => {}) }
  await show(true)
  await vi.waitFor(() => expect(root.textContent).toBe('努力加载中...'))
  expect(root.querySelector('button')).toBeNull()
  BaseRouters.getPages.shift()
})
