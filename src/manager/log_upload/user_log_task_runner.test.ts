/*
 * Runs the real task runner, API service and archive builder against a fake back end, a file store
 * in memory and a recorded upload. The tests look at three ends: the requests that the back end
 * got, the bytes that were uploaded, and what is left under /tmp.
 */
import { strFromU8, unzipSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { memoryFileStore } from '../../platform/files/file_store'
import { zipEntries } from '../../platform/zip/zip_entries'
import { UserLogUploadApiService } from '../../service/log_upload/user_log_upload_api_service'
import { UserLogArchiveBuilder } from './user_log_archive_builder'
import { UserLogTaskRunner } from './user_log_task_runner'

const task = '/api/v1/user-log-upload/tasks'

/** A back end with one task, and a phone with these files. */
function setUp(status: string, contents: Readonly<Record<string, string>> = { '/x_log/a.log': 'hello' }) {
  const files = memoryFileStore(() => 5)
  // The writes are only begun here; the log's flush below waits for them. The files are thus there
  // for the builder only because it flushes before it lists.
  const write = Promise.all(Object.entries(contents).map(([path, text]) => files.write(path, text)))
  // Collects the bodies of both reports, complete and fail. The push returns a length above 0, so
  // the handlers answer with an empty object.
  const told: unknown[] = []
  const start = vi.fn((): unknown => ({
    uploadUrl: 'https://store.test/put',
    accessUrl: 'a',
    expiresAt: '9',
  }))
  const http = new FakeHttp()
    .on('GET /api/v1/user-log-upload/pending', () => (status === '' ? null : { id: 7, status }))
    .on(`GET ${task}/7`, () => ({ taskId: '7', status }))
    .on(`POST ${task}/7/start`, start)
    .on(`POST ${task}/7/complete`, ({ body }) => told.push(body) && {})
    .on(`POST ${task}/7/fail`, ({ body }) => told.push(body) && {})
  const archives: Uint8Array[] = []
  const upload = vi.fn(async (path: string) => {
    // The bytes are copied during the upload, since the runner deletes the file right after.
    archives.push(new Uint8Array((await (await files.read(path))?.arrayBuffer()) ?? []))
  })
  const runner = new UserLogTaskRunner({
    api: new UserLogUploadApiService(new ApiClient(http)),
    archives: new UserLogArchiveBuilder({
      files,
      zip: zipEntries,
      clock: { now: () => Date.UTC(2026, 0, 1) },
      log: { logDir: '/x_log', flush: async () => void (await write) },
    }),
    files,
    upload,
  })
  const run = (taskId = '') => runner.run({ source: 'app_resumed', isForced: false, taskId })
  return { run, told, start, upload, archives, files }
}

test('a waiting task brings the logs to the back end, and nothing stays behind', async () => {
  // The status counts in lower case too, and a task that is already uploading is carried out
  // again.
  const { run, told, archives, files } = setUp('uploading', {
    '/x_log/b.log': 'two',
    '/x_log/a.log': 'one',
    '/x_log/old/x.ZIP': 'packed',
  })
  await run()
  const { 'manifest.json': manifest, ...logs } = unzipSync(archives[0]!)
  expect(Object.entries(logs).map(([name, text]) => [name, strFromU8(text)])).toEqual([
    ['a.log', 'one'],
    ['b.log', 'two'],
  ])
  // 'one' and 'two' are 3 bytes each, and the store stamps every file with the time 5.
  const row = (name: string) => ({ name, sizeBytes: 3, lastModifiedMillis: 5 })
  const generatedAtMillis = Date.UTC(2026, 0, 1)
  expect(JSON.parse(strFromU8(manifest!))).toEqual({
    taskId: '7',
    logDir: '/x_log',
    generatedAtMillis,
    fileCount: 2,
    files: [row('a.log'), row('b.log')],
  })
  expect(told).toEqual([
    {
      fileName: `veltrano_user_logs_7_${generatedAtMillis}.zip`,
      fileSizeBytes: archives[0]?.length,
      fileCount: 2,
      clientMeta: expect.objectContaining({ platform: 'Android', appVersion: '-', logDir: '/x_log' }),
    },
  ])
  expect(await files.list('/tmp')).toEqual([])
})

// With the empty status the back end has no pending task at all; the others give a task that may
// not be run, among them a status that the app doesn't know.
test.each(['', 'SUCCESS', 'EXPIRED', 'NEW_STATE'])('a task that is "%s" starts nothing', async (status) => {
  const { run, start } = setUp(status)
  await run()
  expect(start).not.toHaveBeenCalled()
})

test('a start is tried twice, and a task that never started is not reported as failed', async () => {
  const refusal = new ApiResult(500, null, '稍后')
  const { run, start, told } = setUp('PENDING')
  start.mockReturnValueOnce(refusal)
  await run('7')
  // The first start is refused and the second works, so the one report is that of completion.
  expect([start.mock.calls.length, told.length]).toEqual([2, 1])
  start.mockReturnValue(refusal)
  await run('7')
  // Both starts are refused now: two more calls, but no further report.
  expect([start.mock.calls.length, told.length]).toEqual([4, 1])
})

test('the back end hears what went wrong', async () => {
  // The only file is a zip, which the builder skips, so the task starts and then fails while
  // packing.
  const empty = setUp('PENDING', { '/x_log/old.zip': 'packed' })
  await empty.run()
  expect(empty.told).toEqual([{ errorCode: 'BUILD_ARCHIVE', errorMessage: '当前日志目录暂无可上传文件' }])
  const refused = setUp('PENDING')
  refused.upload.mockRejectedValue(new Error('上传失败，请稍后重试'))
  await refused.run()
  expect(refused.told).toEqual([{ errorCode: 'UPLOAD_ARCHIVE', errorMessage: '上传失败，请稍后重试' }])
  // The archive was written before the upload failed, and must be gone all the same.
  expect(await refused.files.list('/tmp')).toEqual([])
})

test('an id that looks like a path leads nowhere', async () => {
  const files = memoryFileStore()
  await files.write('/x_log/a.log', 'a')
  const log = { logDir: '/x_log', flush: async () => {} }
  const builder = new UserLogArchiveBuilder({
    files,
    zip: zipEntries,
    log,
    clock: { now: () => Date.UTC(2026, 0, 1) },
  })
  const { path } = await builder.build('../../x_log/é', '')
  // Each character outside letters, digits, _ and - turns into one underscore: six for '../../'
  // and two for '/é', next to those of the name itself.
  expect(path).toMatch(/^\/tmp\/veltrano_user_log_archives\/veltrano_user_logs_______x_log___\d+\.zip$/)
})
