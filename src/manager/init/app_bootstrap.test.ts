/*
 * Runs the bootstrap's consent stage with made-up steps on a fake clock, so that time limits pass
 * without real waiting. The logger's info and error calls are caught in a shared list, which lets
 * the first test check the order of the steps by their log lines; the second looks at the error
 * and the call counts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { logger } from '../../lib_base/log/x_log'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { AppBootstrap } from './app_bootstrap'

const lines: string[] = []
/**
 * Empties the list as it reads it, so a later look sees only newer lines. The trace id differs
 * from run to run and is cut out before comparing.
 */
const shown = () => lines.splice(0).map((line) => line.replace(/traceId=\w+, /, ''))

beforeEach(() => {
  lines.length = 0
  for (const level of ['info', 'error'] as const) {
    vi.spyOn(logger, level).mockImplementation((line: string) => void lines.push(line))
  }
})
afterEach(() => vi.restoreAllMocks())

const step = (name: string, action: () => unknown, blocksStartup = false) => ({
  name,
  action,
  blocksStartup,
  timeoutMs: 3000,
})

test('the steps run once, one after the other, and none can hold the start up', async () => {
  const clock = new FakeClock()
  const last = vi.fn()
  const bootstrap = new AppBootstrap(
    [
      step('endless', () => new Promise(() => {})),
      step('broken', () => {
        // Thrown before there is any promise, unlike the rejection in the other test; the run must
        // survive both.
        throw new Error('no host')
      }),
      step('last', last),
    ],
    clock,
  )
  const runs = Promise.all([
    bootstrap.initializeAfterPrivacyConsent(),
    bootstrap.initializeAfterPrivacyConsent(),
  ])
  // One millisecond short of the limit the endless step still holds back the last one; the next
  // millisecond, the 3000th, lets the run go on.
  await clock.pass(2999)
  expect(last).not.toHaveBeenCalled()
  await clock.pass(1)
  await runs
  expect(last).toHaveBeenCalledOnce()
  expect(shown()).toEqual([
    expect.stringContaining('隐私同意后初始化开始'),
    '隐私同意后初始化步骤开始: step=endless, blocksStartup=false, timeoutMs=3000',
    '隐私同意后初始化步骤非阻塞失败: step=endless, blocksStartup=false',
    '隐私同意后初始化步骤开始: step=broken, blocksStartup=false, timeoutMs=3000',
    '隐私同意后初始化步骤非阻塞失败: step=broken, blocksStartup=false',
    '隐私同意后初始化步骤开始: step=last, blocksStartup=false, timeoutMs=3000',
    '隐私同意后初始化步骤完成: step=last',
    expect.stringContaining('隐私同意后初始化完成'),
  ])
  // After a run that succeeded, another call runs no step and so logs nothing.
  await bootstrap.initializeAfterPrivacyConsent()
  expect(lines).toEqual([])
})

test('a failed step that blocks the start fails the run, and the next call tries again', async () => {
  const identity = vi.fn().mockRejectedValueOnce(new Error('full'))
  const last = vi.fn()
  const bootstrap = new AppBootstrap([step('identity', identity, true), step('last', last)], new FakeClock())
  const failure = await bootstrap.initializeAfterPrivacyConsent().catch(String)
  expect(failure).toBe('AppPrivacyInitStepFailure(identity: Error: full)')
  expect(last).toHaveBeenCalledOnce()
  await bootstrap.initializeAfterPrivacyConsent()
  expect(identity).toHaveBeenCalledTimes(2)
})
