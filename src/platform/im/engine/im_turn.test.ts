import { afterEach, expect, test, vi } from 'vitest'
import { NearLocks } from '../../../../tests/support/near/near_locks'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { ImTurn } from './im_turn'

afterEach(() => vi.unstubAllGlobals())

test('where a browser has no locks, each window has its turn when it asks, and none fights for it', async () => {
  vi.stubGlobal('navigator', {})
  const turn = new ImTurn()
  await turn.take(() => {})
  const isBack = vi.fn()
  void turn.wait().then(isBack)
  await settle()
  expect(isBack).not.toHaveBeenCalled()
  turn.end(Promise.resolve())
  await turn.take(() => {})
})

test('a window has its turn once the one before is off the line, but doesn’t wait for one that hangs', async () => {
  vi.stubGlobal('navigator', { locks: new NearLocks() })
  const clock = new FakeClock()
  let hangUp = () => {}
  const hangingUp = () =>
    new Promise<void>((done) => {
      hangUp = done
    })
  const waysToGo = [
    (first: ImTurn) => first.take(hangingUp),
    async (first: ImTurn) => {
      await first.take(() => {})
      first.end(hangingUp())
    },
  ]
  for (const go of waysToGo) {
    const [first, second] = [new ImTurn(clock), new ImTurn(clock)]
    await go(first)
    const hasTurn = vi.fn()
    void second.take(() => {}).then(hasTurn)
    await clock.pass(9_000)
    expect(hasTurn).not.toHaveBeenCalled()
    await clock.pass(1_000)
    expect([hasTurn.mock.calls.length, second.isAlone]).toEqual([1, false])
    hangUp()
    await settle()
    expect(second.isAlone).toBe(true)
    second.end(Promise.resolve())
    await settle()
  }
})

test('what throws out a window that has waited long for one that hangs is another phone', async () => {
  const locks = new NearLocks()
  vi.stubGlobal('navigator', { locks })
  void locks.request('im line', () => new Promise(() => {}))
  const clock = new FakeClock()
  const turn = new ImTurn(clock)
  await clock.pass(100_000)
  void turn.take(() => {})
  await clock.pass(50_000)
  expect(turn.isAlone).toBe(false)
  await clock.pass(11_000)
  expect(turn.isAlone).toBe(true)
})
