import { afterEach, expect } from 'vitest'
import { systemClock } from '../../platform/clock/clock'
import { Lifetime } from '../controller/lifetime'
import { settle, waitingTimers } from './fake_clock'

/**
 * Runs with every unit test: what it made is closed after it, and a timer that still waits then fails it. A test that
 * closes things itself and wants to know more takes `leavesNothing`.
 */
const owners = new Set<Lifetime>()
const { own } = Lifetime.prototype
Lifetime.prototype.own = function (this: Lifetime, thing) {
  owners.add(this)
  return own.call(this, thing) as typeof thing
}

const { after, every } = systemClock
Object.assign(systemClock, {
  after(ms: number, run: () => void) {
    const timer = { run }
    waitingTimers.add(timer)
    const end = () => waitingTimers.delete(timer)
    const cancel = after(ms, () => end() && run())
    return () => end() && cancel()
  },
  every(ms: number, run: () => void) {
    const timer = { run }
    waitingTimers.add(timer)
    const cancel = every(ms, run)
    return () => waitingTimers.delete(timer) && cancel()
  },
})

afterEach(async () => {
  for (const owner of [...owners].reverse()) owner.close()
  owners.clear()
  await settle()
  const left = [...waitingTimers].map(({ run }) => String(run))
  waitingTimers.clear()
  expect(left, 'timers that nobody ended').toEqual([])
})
