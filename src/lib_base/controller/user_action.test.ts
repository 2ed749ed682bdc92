/*
 * Drives `UserAction` with work that ends when the test says so, which lets it look at the state
 * during a run and after it. A plain object with `isAlive` takes the part of the page. What the
 * user is told is read from `toasts`.
 */
import { expect, test, vi } from 'vitest'
import { toasts } from '../testing/toasts'
import { UserAction } from './user_action'

test('a second tap does nothing while the first one works, and a failure is told in its own words', async () => {
  const action = new UserAction({ isAlive: true }, { fallback: '保存失败', afterClose: 'keepQuiet' })
  let reject = (_: Error) => {}
  const answer = new Promise<string>((_, fail) => {
    reject = fail
  })
  const second = vi.fn()
  const first = action.run(() => answer)
  // `runWith` marks its key before it first awaits, so `isRunning` is true as soon as `run` has
  // returned its promise.
  expect([action.isRunning, await action.run(second)]).toEqual([true, undefined])
  reject(new Error('名字已被占用'))
  expect([await first, action.isRunning]).toEqual([undefined, false])
  expect(toasts).toEqual(['名字已被占用'])
  expect(second).not.toHaveBeenCalled()
  expect(await action.run(async () => 'saved')).toBe('saved')
})

test.each([
  ['tell', 1],
  ['keepQuiet', 0],
] as const)('who has left the page: %s', async (afterClose, count) => {
  const page = { isAlive: true }
  const action = new UserAction(page, { fallback: '保存失败', afterClose })
  const run = action.run(async () => {
    // The page goes after the run has passed its check of `isAlive`, so `afterClose` alone decides
    // whether the failure is told.
    page.isAlive = false
    throw new Error('')
  })
  await run
  expect(toasts).toHaveLength(count)
  // Nothing new begins on a page that has gone.
  expect(await action.run(async () => 'again')).toBeUndefined()
})

test('each of several has a run of its own', async () => {
  const removal = new UserAction({ isAlive: true }, { afterClose: 'tell' })
  let finish = () => {}
  const answer = new Promise<void>((done) => {
    finish = done
  })
  const ann = removal.runWith({ key: 'ann' }, () => answer)
  expect(await removal.runWith({ key: 'bo' }, async () => 'gone')).toBe('gone')
  // 'ann' still waits for `finish`, so this work isn't called, while 'bo' could run beside it.
  expect(await removal.runWith({ key: 'ann' }, async () => 'gone')).toBeUndefined()
  expect([...removal.runningKeys]).toEqual(['ann'])
  finish()
  await ann
  expect(removal.isRunning).toBe(false)
})
