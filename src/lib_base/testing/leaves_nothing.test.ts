import { expect, test } from 'vitest'
import { Lifetime } from '../controller/lifetime'
import { EventStream } from '../util/event_stream'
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
  const leaks: ((page: Page, clock: ConstructorParameters<typeof Page>[0]) => void)[] = [
    (_, clock) => clock?.after(100, () => {}),
    () => stream.listen(() => {}),
    () => new Page().own(() => {}),
  ]
  for (const leak of leaks) {
    const run = leavesNothing((clock) => {
      const page = new Page(clock)
      leak(page, clock)
      page.close()
    })
    await expect(run).rejects.toThrow('left behind')
  }
})
