/*
 * Runs `LastingPreferences` on a pretended phone whose disk lags behind its storage. A window's
 * changes go to the texts and to the database; `flush` copies the texts to the disk, and
 * `killAndStart` drops whatever wasn't flushed, then lets a new window restore it from the
 * database. All windows of one `Phone` share its texts, changes and clock. Its flags make the
 * storage full or the database fail.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { LastingPreferences } from './lasting_preferences'
import type { Change, LatestChanges } from './latest_changes'

/** What a phone's windows share: `localStorage`, which gets to the disk only by `flush`, and the database. */
class Phone implements LatestChanges {
  readonly clock = new FakeClock()
  isFull = false
  refusesChanges = false
  isUnreadable = false
  #texts = new Map<string, string>()
  #disk = new Map<string, string>()
  readonly #changes = new Map<string, Change>()

  /**
   * Looks up `#texts` at each call, because `killAndStart` puts another map in its place.
   */
  readonly #storage = {
    getItem: (key: string) => this.#texts.get(key) ?? null,
    setItem: (key: string, text: string) => {
      // Only a text longer than the one it replaces is refused. So the number of the last change
      // can still go up while it gains no digit.
      if (this.isFull && text.length > (this.#texts.get(key)?.length ?? 0)) throw new Error('full')
      this.#texts.set(key, text)
    },
    removeItem: (key: string) => void this.#texts.delete(key),
  }

  async add(change: Change): Promise<void> {
    if (this.refusesChanges) throw new Error('full')
    // Keeps the latest change of each key: "bo" takes the place of "ann" under "user".
    this.#changes.set(change.key, change)
  }

  async after(number: number): Promise<readonly Change[]> {
    if (this.isUnreadable) throw new Error('silent')
    // Strictly greater, as the change with that very number is already among the texts. The order
    // matters too: `restore` skips a change whose number isn't above the last one it made.
    const missing = [...this.#changes.values()].filter((change) => change.number > number)
    return missing.sort((a, b) => a.number - b.number)
  }

  /** A window whose question to the database is answered like that. */
  windowWith = (after: LatestChanges['after']) =>
    new LastingPreferences(this.#storage, { add: (change) => this.add(change), after }, this.clock)

  async start(): Promise<LastingPreferences> {
    const window = this.windowWith((number) => this.after(number))
    await window.restore()
    return window
  }

  flush(): void {
    this.#disk = new Map(this.#texts)
  }

  async killAndStart(): Promise<LastingPreferences> {
    // A copy, so that new changes leave the disk alone until the next `flush`. The database's
    // changes outlive the kill.
    this.#texts = new Map(this.#disk)
    return this.start()
  }
}

const textsOf = (window: LastingPreferences) => ['user', 'draft', 'order'].map((key) => window.get(key))

test('a killed browser has what it was told last, and what was removed stays away', async () => {
  const phone = new Phone()
  const before = await phone.start()
  before.set('user', 'ann')
  before.set('draft', 'hello')
  phone.flush()
  // A clock that is set back makes nothing older.
  await phone.clock.pass(-60_000)
  // If "ann" has number n and "hello" n + 1, these three get n + 2 to n + 4 despite the earlier
  // clock. The disk still says n + 1, so the next start asks for all three.
  before.set('user', 'bo')
  before.remove('draft')
  before.set('order', '1')
  const after = await phone.killAndStart()
  expect(textsOf(after)).toEqual(['bo', undefined, '1'])
  after.remove('user')
  expect(textsOf(await phone.killAndStart())).toEqual([undefined, undefined, '1'])
})

test('a change that the database missed isn’t undone by the one before it', async () => {
  const phone = new Phone()
  const window = await phone.start()
  window.set('user', 'ann')
  window.set('draft', 'hello')
  // From here on only the texts hear of changes. The flushed number is above those of "ann" and
  // "hello", so the next start asks for neither.
  phone.refusesChanges = true
  window.remove('user')
  window.set('draft', 'good night')
  phone.flush()
  expect(textsOf(await phone.killAndStart())).toEqual([undefined, 'good night', undefined])
})

test('a window that opens beside others undoes nothing that they change meanwhile', async () => {
  const phone = new Phone()
  const old = await phone.start()
  old.set('user', 'ann')
  old.set('draft', 'hello')
  const first = await phone.killAndStart()
  const second = phone.windowWith(async () => {
    // Read before `first` goes on, so the answer still holds "ann" and "hello". By the time
    // `second` gets it, the shared last number is higher than both, and it skips them.
    const found = await phone.after(0)
    first.remove('user')
    first.set('draft', 'good night')
    return found
  })
  await second.restore()
  expect(textsOf(second)).toEqual([undefined, 'good night', undefined])
})

test('a start waits for a slow database', async () => {
  const phone = new Phone()
  ;(await phone.start()).set('user', 'ann')
  // `restore` asks the database before it first waits, so this is already the promise's own `done`
  // when it is called below.
  let answer = (_: readonly Change[]) => {}
  const window = phone.windowWith(() => new Promise((done) => (answer = done)))
  const start = window.restore()
  await phone.clock.pass(9_000)
  // The number has to be above that of "ann", or `restore` would skip the change.
  answer([{ key: 'user', number: phone.clock.now() + 1, text: 'bo' }])
  await start
  expect(window.get('user')).toBe('bo')
})

test('a start goes on without a database that fails, and the next one brings back what was missing', async () => {
  const phone = new Phone()
  const before = await phone.start()
  before.set('user', 'ann')
  phone.flush()
  before.set('user', 'bo')
  phone.isUnreadable = true
  const window = await phone.killAndStart()
  // After the failed question this window stores "hello" but leaves the last number at that of
  // "ann". Had it moved on, the next start would no longer ask for "bo".
  window.set('draft', 'hello')
  phone.flush()
  phone.isUnreadable = false
  expect(textsOf(await phone.killAndStart())).toEqual(['bo', 'hello', undefined])
})

test('a text that finds no room lasts as long as the window, and no outdated one comes back', async () => {
  const phone = new Phone()
  const window = await phone.start()
  window.set('user', 'ann')
  phone.isFull = true
  window.set('user', 'somebody else')
  expect(window.get('user')).toBe('somebody else')
  // Nothing was flushed, so "ann" could only come from the database. There a change without a text
  // has replaced it, and the start makes that a removal.
  expect((await phone.killAndStart()).get('user')).toBeUndefined()
})
