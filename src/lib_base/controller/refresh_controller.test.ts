import { expect, test, vi } from 'vitest'
import { RefreshController, type RefreshResult } from './refresh_controller'

test('the outcome of a load decides the footer, and a refresh starts the list anew', async () => {
  const controller = new RefreshController()
  const footers = []
  for (const result of ['success', 'noMore', 'fail', 'refused', 'stale'] as const) {
    await controller.load(async () => result)
    footers.push(controller.footer)
  }
  expect(footers).toEqual(['idle', 'noMore', 'fail', 'refused', 'idle'])
  await controller.load(() => Promise.reject(new Error('broken')))
  await controller.refresh(async () => 'fail')
  expect(controller.footer).toBe('fail')
  await controller.refresh(async () => 'success')
  expect(controller.footer).toBe('idle')
})

test('work runs once at a time, and a load that a refresh overtook changes nothing', async () => {
  const controller = new RefreshController()
  let end: (result: RefreshResult) => void = () => {}
  const work = vi.fn(() => new Promise<RefreshResult>((done) => (end = done)))
  const loading = controller.load(work)
  await controller.load(work)
  expect(work).toHaveBeenCalledTimes(1)
  await controller.refresh(async () => 'noMore')
  end('stale')
  await loading
  expect([controller.header, controller.footer]).toEqual(['idle', 'noMore'])
})
