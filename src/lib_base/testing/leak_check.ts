import { afterEach, expect } from 'vitest'
import { systemClock } from '../../platform/clock/clock'
import { Lifetime } from '../controller/lifetime'
import { EventStream } from '../util/event_stream'
import { settle, waitingTimers } from './fake_clock'

/**
 * Runs with every unit test: what it made is closed after it, and a timer that still waits then fails it, as does the
 * app still listening to a stream. A test that closes things itself and wants to know more takes `leavesNothing`.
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

/** The places in the code from which streams are still listened to. */
const listening = new Set<Error>()
const { listen } = EventStream.prototype
EventStream.prototype.listen = function (this: EventStream<unknown>, listener) {
  const place = new Error()
  listening.add(place)
  const stop = listen.call(this, listener)
  return () => {
    listening.delete(place)
    stop()
  }
}

/** Undefined for tests, their fakes and the sandbox, which may go on listening. */
function appCaller({ stack = '' }: Error): string | undefined {
  // A fake may listen for the app, which then is the second caller.
  const callers = stack.split('\n').slice(2, 4)
  const ofApp = callers.find(
    (caller) => caller.includes(`${process.cwd()}/src/`) && !/\.test\.|\/fake_/.test(caller),
  )
  return ofApp?.trim()
}

afterEach(async () => {
  for (const owner of [...owners].reverse()) owner.close()
  owners.clear()
  await settle()
  const timers = [...waitingTimers].map(({ run }) => String(run))
  const listeners = [...listening].map(appCaller).filter((caller) => caller !== undefined)
  waitingTimers.clear()
  listening.clear()
  expect(timers, 'timers that nobody ended').toEqual([])
  expect(listeners, 'who still listens').toEqual([])
})
