import { buffer } from 'node:stream/consumers'
import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { LogTasks } from '../sandbox/system/log_tasks'
import { useTown } from './support/town'

const town = useTown()

test('support asks for a user’s logs, the open app brings them, and they can be read', async () => {
  const phone = await town.resident()
  const tasks = town.sandbox.service(LogTasks)
  const { taskId } = tasks.request(phone.userId)
  // The phone first stores the home page's pictures, so this takes a moment.
  await expect.poll(() => tasks.find(phone.userId, taskId).status).toBe('SUCCESS')

  const desk = await phone.context().newPage()
  await desk.goto(`http://localhost:${town.port}/desk/logs`)
  const saved = desk.waitForEvent('download')
  await desk.getByText('个日志文件').click()
  const archive = unzipSync(await buffer(await (await saved).createReadStream()))
  const manifest = JSON.parse(strFromU8(archive['manifest.json']!))
  expect(manifest).toMatchObject({ taskId, logDir: '/x_log', fileCount: manifest.files.length })
  const [{ name, sizeBytes }] = manifest.files
  expect(archive[name]).toHaveLength(sizeBytes)
  expect(strFromU8(archive[name]!)).toContain('startup target resolved')
})
