import { expect, test } from 'vitest'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { Lifetime } from '../controller/lifetime'
import { EventStream } from '../util/event_stream'
import { FakeClock } from './fake_clock'
import { leavesNothing } from './leaves_nothing'

class Page extends Lifetime {}

test('finds timers, subscriptions and children that a closed controller left', async () => {
  const stream = new EventStream<number>()
  await leavesNothing((clock) => {
    const page = new Page(clock)
    page.own(new Page(clock)).every(100, () => {})
    page.listen(stream, () => {})
    page.after(100, () => {})
    page.close()
  })
  const leaks: ((clock: Clock) => () => void)[] = [
    (clock) => clock.after(100, () => {}),
    () => stream.listen(() => {}),
    () => new Page().own(() => {}),
  ]
  for (const leak of leaks) {
    let end = () => {}
    const run = leavesNothing((clock) => {
      end = leak(clock)
    })
    await expect(run).rejects.toThrow('left behind')
    end()
  }
})

test('a test needn’t close what it made', () => {
  new Page(new FakeClock()).after(100, () => {})
  new Page().every(100, () => {})
})

test.fails.each([new FakeClock(), systemClock])('a timer that nobody ends fails its test', (clock) => {
  clock.after(100_000, () => {})
})

test.fails('what goes on listening for the app fails its test', () => {
  const careless = { own: <T>(thing: T) => thing }
  Lifetime.prototype.listen.call(careless as Lifetime, new EventStream<unknown>(), () => {})
})
