import { afterEach, expect, test, vi } from 'vitest'
import { settle } from '../../../lib_base/testing/fake_clock'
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
