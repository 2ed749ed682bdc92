import { afterEach, expect, test, vi } from 'vitest'
import { NearLocks } from '../../../../tests/support/near_locks'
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
  turn.end()
  await turn.take(() => {})
})

test('a window has its turn once the one before is off the line, but doesn’t wait for one that hangs', async () => {
  vi.stubGlobal('navigator', { locks: new NearLocks() })
  const clock = new FakeClock()
  const [first, second] = [new ImTurn(clock), new ImTurn(clock)]
  let hangUp = () => {}
  await first.take(
    () =>
      new Promise<void>((done) => {
        hangUp = done
      }),
  )
  const take = async (patienceMs: number) => {
    let isDone = false
    void second
      .take(() => {})
      .then(() => {
        isDone = true
      })
    await clock.pass(patienceMs)
    return isDone
  }
  expect([await take(9_000), second.isAlone]).toEqual([false, false])
  expect([await take(10_000), second.isAlone]).toEqual([true, false])
  hangUp()
  await settle()
  expect([second.isAlone, await first.isTaken()]).toEqual([true, true])
})
