import { afterEach, expect, test, vi } from 'vitest'
import { BrowserBackStack } from './back_stack'

afterEach(() => vi.unstubAllGlobals())

/** A window that was reloaded on the app's second step, and a browser that has lost the first. */
function reloaded(navigation: object) {
  vi.stubGlobal('navigation', navigation)
  const keep = (state: { step: number }) => {
    history.state = state
  }
  const history = { state: { step: 1 }, go: vi.fn(), pushState: keep, replaceState: keep }
  const window = { history, addEventListener: vi.fn() } as unknown as Window
  return { history, back: new BrowserBackStack(window) }
}

const goneError = new DOMException('gone', 'InvalidStateError')
const fails = () => ({ committed: Promise.reject(goneError), finished: Promise.reject(goneError) })

test.each([
  ['known to be gone', { currentEntry: { index: 0 }, entries: () => [{ key: 'app' }] }],
  [
    'still listed',
    { currentEntry: { index: 1 }, entries: () => [{ key: 'lost' }, { key: 'app' }], traverseTo: fails },
  ],
])('a step that a reload lost, %s, doesn’t lead out of the app', async (_, navigation) => {
  const { history, back } = reloaded(navigation)
  back.setDepth(0)
  // A page opens while the browser still looks for the step.
  back.setDepth(2)
  await new Promise((done) => setTimeout(done))
  expect([history.state, history.go.mock.calls]).toEqual([{ step: 2 }, []])
})
