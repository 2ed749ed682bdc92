import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { logger } from '../../lib_base/log/x_log'
import { memoryFileStore } from '../../platform/files/file_store'
import { AppGlobalErrorReporter } from './app_global_error_reporter'

const path = '/x_log/last_fatal_error.json'
const lines: string[] = []

beforeEach(() => {
  lines.length = 0
  logger.logDir = '/x_log'
  for (const level of ['warning', 'error'] as const) {
    vi.spyOn(logger, level).mockImplementation((line: string) => void lines.push(line))
  }
})
afterEach(() => {
  logger.logDir = ''
  vi.restoreAllMocks()
})

test('the last error of a run is told once to the next', async () => {
  const files = memoryFileStore()
  const time = new Date(2026, 0, 31, 8, 5, 9, 7).getTime()
  const reporter = new AppGlobalErrorReporter(files, { now: () => time })
  await reporter.recordUnhandledError(new Error('first'), 'zone')
  await reporter.recordUnhandledError(new TypeError('no seat'), 'platform_dispatcher')
  const next = new AppGlobalErrorReporter(files)
  await next.consumeLastFatalSnapshotIfAny()
  await next.consumeLastFatalSnapshotIfAny()
  expect(lines).toEqual([
    '检测到上次异常退出: timestamp=2026-01-31T08:05:09.007, source=platform_dispatcher, errorType=TypeError, message=TypeError: no seat, appVersion=, buildNumber=, platform=android',
  ])
})

test("what can't be read is logged and goes too", async () => {
  const files = memoryFileStore()
  for (const text of ['not json', '[]', '{"message":5}']) {
    await files.write(path, text)
    await new AppGlobalErrorReporter(files).consumeLastFatalSnapshotIfAny()
    expect(await files.read(path)).toBeUndefined()
  }
  expect(lines.slice(0, 2)).toEqual([
    `上次异常摘要读取失败: snapshotPath=${path}`,
    `上次异常摘要读取失败: snapshotPath=${path}`,
  ])
  expect(lines[2]).toContain('message=5, appVersion=, buildNumber=, platform=')
})

test('a failing store, or none, disturbs nobody', async () => {
  const fail = () => Promise.reject(new Error('no storage'))
  const reporter = new AppGlobalErrorReporter({ ...memoryFileStore(), write: fail, read: fail, delete: fail })
  await reporter.recordUnhandledError('text', 'zone')
  await reporter.consumeLastFatalSnapshotIfAny()
  expect(lines).toEqual([
    `全局异常摘要写入失败: snapshotPath=${path} source=zone`,
    `上次异常摘要读取失败: snapshotPath=${path}`,
    `上次异常摘要清理失败: snapshotPath=${path}`,
  ])
  logger.logDir = ''
  await reporter.recordUnhandledError('text', 'zone')
  expect(lines).toHaveLength(3)
})
