/*
 * Runs the logger and its files on a fake clock and a store in memory, so that both the console
 * text and the file contents can be compared exactly. Lines reach a file when the gathering time
 * has passed or on a flush.
 */
import { expect, test } from 'vitest'
import { memoryFileStore } from '../../platform/files/file_store'
import { FakeClock } from '../testing/fake_clock'
import { LogFiles } from './log_files'
import { XLog } from './x_log'

function setUp() {
  // Built from local parts, where month 0 is January, so the expected text is the same in every
  // time zone.
  const clock = new FakeClock(new Date(2026, 0, 31, 8, 5, 9, 7).getTime())
  const shown: string[] = []
  const show = (text: string) => void shown.push(text)
  const log = new XLog(clock, { debug: show, info: show, warn: show, error: show })
  const files = memoryFileStore(clock.now)
  const written = async () => {
    const list = await files.list('/x_log')
    return Promise.all(list.map(async ({ path }) => (await files.read(path))?.text()))
  }
  return { clock, shown, log, files, written }
}

test('lines go to the console at once and to a file after init', async () => {
  const { clock, shown, log, files, written } = setUp()
  log.warning('before')
  expect([log.logDir, ...shown]).toEqual(['', '[X-LOG-W] 2026-01-31T08:05:09.007 before'])
  log.init(files)
  log.info('x'.repeat(1500))
  log.info('console only', { writeFile: false })
  log.debug('last')
  // Tag, time and two spaces take 34 characters, so the line has 1534: the console gets 1024 and
  // 510, the file gets it whole.
  expect(shown[2]?.split('\n').map((line) => line.length)).toEqual([1024, 510])
  await clock.pass(1000)
  expect(await written()).toEqual([
    `[X-LOG-I] 2026-01-31T08:05:09.007 ${'x'.repeat(1500)}\n[X-LOG-D] 2026-01-31T08:05:09.007 last\n`,
  ])
})

test('an error is written with its stack, without waiting and without blank lines', async () => {
  const { log, files, written } = setUp()
  log.init(files)
  log.error('支付失败', { error: new Error('closed'), stackTrace: 'a  \n\n  b\n' })
  // No time passes here: the flush writes without the timer.
  await log.flush()
  expect(await written()).toEqual([
    '[X-LOG-E] 2026-01-31T08:05:09.007 支付失败  ERROR: Error: closed\na\n  b\n',
  ])
})

test('files follow one another and the oldest go; a failing store disturbs nobody', async () => {
  const { clock, files, written } = setUp()
  const small = new LogFiles(files, '/x_log', clock, 4)
  for (let line = 1; line <= 12; line++) {
    small.add([`line ${line}`])
    await clock.pass(1000)
  }
  expect(await written()).toEqual([3, 4, 5, 6, 7, 8, 9, 10, 11, 12].map((line) => `line ${line}\n`))
  const broken = new LogFiles({ ...files, append: () => Promise.reject(new Error()) }, '/x_log', clock)
  broken.add(['lost'])
  await expect(broken.flush()).resolves.toBeUndefined()
})
