// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { GalleryMotion } from './gallery_motion'
import { containedSize } from './pose'

// The returned function runs after the test and puts the real timers back.
beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

function openGallery() {
  const [onClose, onIndex] = [vi.fn(), vi.fn()]
  const motion = new GalleryMotion({
    count: 3,
    initialIndex: 0,
    // The picture covers this page at scale 4: the larger of 400 / 400 and 800 / 200.
    pageSize: () => ({ width: 400, height: 800 }),
    pictureSize: () => ({ width: 400, height: 200 }),
    draw: () => {},
    onTurning: () => {},
    onIndex,
    onClose,
  })
  // Fed to the motion by hand and moved on by drags alone; the fake timers don't change it.
  let time = 0
  const drag = (x: number, y: number, ms = 100) => {
    motion.down(1, { x: 0, y: 0 }, time)
    for (let step = 1; step <= 4; step++) {
      time += ms / 4
      motion.move(1, { x: (x * step) / 4, y: (y * step) / 4 }, time)
    }
    motion.up(1, time)
  }
  return {
    motion,
    onClose,
    onIndex,
    drag,
    // No movement stays under the 8 point slack, so no gesture begins.
    tap: () => drag(0, 0, 20),
    // Outlasts the 250 ms in which a second tap may follow, so a lone tap has closed by then.
    rest: () => vi.advanceTimersByTime(1000),
  }
}

test('a tap closes; two taps enlarge until the page is covered; a drag after a tap is a drag', () => {
  const { motion, onClose, onIndex, drag, tap, rest } = openGallery()
  tap()
  tap()
  rest()
  expect([motion.stand.scale, onClose.mock.calls.length]).toEqual([4, 0])
  tap()
  tap()
  rest()
  tap()
  // Touching down drops the waiting tap's close. 150 of 416 points would round back to page 0, but
  // the speed throws it on to page 1.
  drag(-150, 10)
  rest()
  expect([motion.stand, onClose.mock.calls.length]).toEqual([{ x: 0, y: 0, scale: 1, row: 416 }, 0])
  expect(onIndex.mock.calls).toEqual([[1]])
  tap()
  rest()
  expect(onClose).toHaveBeenCalledOnce()
})

test('an enlarged picture is moved to its edge before the page turns', () => {
  const { motion, onIndex, drag, tap, rest } = openGallery()
  tap()
  tap()
  rest()
  // At four times its size it reaches 600 beyond the page on each side.
  drag(-500, 0)
  // The throw aims far beyond the edge and is held at -600, from where the next drag turns the
  // page.
  rest()
  expect(motion.stand).toMatchObject({ x: -600, scale: 4, row: 0 })
  drag(-300, 0)
  rest()
  expect(onIndex.mock.calls).toEqual([[1]])
})

test('a short pull comes back, a thrown one goes', () => {
  const { motion, onClose, drag, rest } = openGallery()
  // 0.06 points a millisecond is no throw, and 60 is less than an eighth of 800.
  drag(0, 60, 1000)
  rest()
  expect([motion.stand.y, onClose.mock.calls.length]).toEqual([0, 0])
  drag(0, 60)
  expect(onClose).toHaveBeenCalledOnce()
})

test('a picture lies as large as its page lets it', () => {
  const page = { width: 400, height: 800 }
  expect(containedSize({ width: 1000, height: 500 }, page)).toEqual({ width: 400, height: 200 })
  expect(containedSize({ width: 10, height: 40 }, page)).toEqual({ width: 200, height: 800 })
  expect(containedSize({ width: 0, height: 5 }, page)).toBe(page)
})
