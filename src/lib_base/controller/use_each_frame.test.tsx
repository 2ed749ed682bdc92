// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { Lifetime } from './lifetime'
import { reactive } from './reactive'
import { useEachFrame } from './use_each_frame'

class Feed extends Lifetime {
  @reactive accessor rows: readonly number[] = []
  add(row: number) {
    // A new array rather than a push, since only an assignment runs the accessor's setter.
    this.rows = [...this.rows, row]
  }
}

test('a view draws the newest rows once a frame, and waits for none when it is gone', async () => {
  const frames = new Map<number, () => void>()
  let lastFrame = 0
  // Ids start at 1, as in a browser: the hook takes 0 to mean that no frame is requested.
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => {
    frames.set(++lastFrame, run)
    return lastFrame
  })
  vi.stubGlobal('cancelAnimationFrame', (id: number) => frames.delete(id))
  const passFrame = () =>
    act(() => {
      const due = [...frames.values()]
      // Emptied before the callbacks run, so that a frame one of them requests stays for the next
      // pass.
      frames.clear()
      for (const run of due) run()
    })
  const feed = new Feed()
  let drawings = 0
  const View = () => {
    const rows = useEachFrame(() => feed.rows)
    drawings++
    return <p>{rows.join()}</p>
  }
  const root = document.createElement('div')
  await act(() => render(<View />, root))
  for (const first of [0, 3]) {
    for (const row of [first, first + 1, first + 2]) await act(() => feed.add(row))
    await passFrame()
  }
  // Six rows, but three drawings: the empty one at first, then one for each batch of three.
  expect([root.textContent, drawings]).toEqual(['0,1,2,3,4,5', 3])
  // Leaves a frame pending, which the unmounting has to cancel; the row added afterwards shows
  // that the effect has stopped too.
  feed.rows = []
  await act(() => render(null, root))
  feed.add(1)
  expect(frames.size).toBe(0)
})
