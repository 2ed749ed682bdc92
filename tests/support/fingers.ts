import type { Page } from 'playwright-core'
import { atRest } from './at_rest'

type Place = readonly [x: number, y: number]

/** Fingers on a phone's screen, for what takes more than a tap. They come when what has just opened or closed is at rest. */
export async function fingersOn(phone: Page) {
  await atRest(phone)
  const session = await phone.context().newCDPSession(phone)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', places: readonly Place[]) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map(([x, y], id) => ({ x, y, id })),
    })
  /** By the page's own timers: however busy it is, what it does after less time comes first. */
  const rest = (ms: number) => phone.evaluate((ms) => new Promise((done) => setTimeout(done, ms)), ms)
  return {
    /** Each finger goes from one place to another and rests there; then all leave. A browser ignores taps after a throw. */
    async move(...paths: readonly (readonly [from: Place, to: Place])[]): Promise<void> {
      const at = (share: number) =>
        paths.map(([[x, y], [toX, toY]]) => [x + (toX - x) * share, y + (toY - y) * share] as const)
      await touch('touchStart', at(0))
      for (let step = 1; step <= 10; step++) await touch('touchMove', at(step / 10))
      await rest(120)
      await touch('touchEnd', [])
    },
    /** A finger that leaves while it moves: the page goes on by itself. */
    async throw([x, y]: Place, [toX, toY]: Place): Promise<void> {
      const sent = [touch('touchStart', [[x, y]])]
      for (let step = 1; step <= 5; step++) {
        await phone.waitForTimeout(10)
        sent.push(touch('touchMove', [[x + ((toX - x) * step) / 5, y + ((toY - y) * step) / 5]]))
      }
      await Promise.all([...sent, touch('touchEnd', [])])
    },
    /** A long press, then on to another place, and some time there before the finger leaves. */
    async drag(from: Place, to: Place, { holdMs = 600, restMs = 100 } = {}): Promise<void> {
      await touch('touchStart', [from])
      await rest(holdMs)
      await touch('touchMove', [[(from[0] + to[0]) / 2, (from[1] + to[1]) / 2]])
      await touch('touchMove', [to])
      await rest(restMs)
      await touch('touchEnd', [])
    },
    /** Something happens while the finger is down. */
    async tap(place: Place, meanwhile: () => Promise<unknown>): Promise<void> {
      await touch('touchStart', [place])
      await meanwhile()
      await touch('touchEnd', [])
    },
    /** One right after the other, however long the page takes for each. */
    async doubleTap(place: Place): Promise<void> {
      await Promise.all([1, 2].flatMap(() => [touch('touchStart', [place]), touch('touchEnd', [])]))
    },
  }
}
