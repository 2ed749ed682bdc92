import { afterEach, expect, test, vi } from 'vitest'
import { BrowserBackStack } from './back_stack'

afterEach(() => vi.unstubAllGlobals())

test('a reload that lost a step of the history doesn’t lead out of the app', () => {
  const traverseTo = vi.fn()
  vi.stubGlobal('navigation', { currentEntry: { index: 0 }, entries: () => [{ key: 'app' }], traverseTo })
  const history = { state: { step: 1 }, go: vi.fn(), pushState: vi.fn(), replaceState: vi.fn() }
  history.replaceState.mockImplementation((state) => {
    history.state = state
  })
  const window = { history, addEventListener: vi.fn() } as unknown as Window
  const back = new BrowserBackStack(window)
  back.setDepth(0)
  expect(history.go).not.toHaveBeenCalled()
  expect(traverseTo).not.toHaveBeenCalled()

  // The stack goes on from there.
  back.setDepth(1)
  expect(history.pushState).toHaveBeenCalledWith({ step: 1 }, '')
})
