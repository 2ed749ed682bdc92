// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { LiveRoomTag } from './live_room_tag'

test('a tag whose card has gone is watched and moved no more', async () => {
  const watching = new Set()
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe = () => watching.add(this)
      disconnect = () => watching.delete(this)
    },
  )
  const root = document.createElement('div')
  await act(() => render(<LiveRoomTag />, root))
  expect(watching.size).toBe(1)
  await act(() => render(null, root))
  expect(watching.size).toBe(0)
})
