/*
 * Checks the update service with a fake server, files in memory and an installer that records what
 * it gets. The tests follow a package from download to installer, and then the ways it can be
 * refused: by its address, size or digest, by the server's status, or for want of a file or
 * permission. The refusals also check that nothing was stored or installed.
 */
import { expect, test } from 'vitest'
import { FakeHttp, RawReply } from '../../lib_base/testing/fake_http'
import { AppVersionCheckUpdateResult } from '../../model/system/app_version_check_update'
import { buildAppVersionUpdateDialogData } from '../../model/system/app_version_update_dialog_data'
import type { InstallHandOff } from '../../platform/app_update/package_installer'
import { memoryFileStore } from '../../platform/files/file_store'
import { AppVersionInAppUpdateService } from './app_version_in_app_update_service'

const content = 'a package'
/**
 * The digest of content above: change one and the other has to follow.
 */
const md5 = '3f64cc0fe036e0219032844f6fd77ea5'

const data = (json: object) =>
  buildAppVersionUpdateDialogData('1.0.0', AppVersionCheckUpdateResult.fromJson(json))

function setUp(reply = new RawReply(content), isAllowed = true) {
  const files = memoryFileStore()
  const installed: string[] = []
  const updates = new AppVersionInAppUpdateService({
    http: new FakeHttp().on('GET /app.apk', () => reply),
    files,
    clock: { now: () => 5 },
    installer: {
      requestInstallPermission: async () => isAllowed,
      async install(file): Promise<InstallHandOff> {
        // Records the text of the file and not its name, so the test sees that the right bytes
        // arrive.
        installed.push(await file.text())
        return 'installerOpened'
      },
    },
  })
  return { updates, files, installed }
}

test('a package that is what the back end announced is kept and handed to the installer', async () => {
  const { updates, installed } = setUp()
  const progress: number[] = []
  // The blanks and capital letters are deliberate: address and digest have to be tidied before
  // they are used.
  const path = await updates.downloadApk(
    data({
      downloadUrl: ' http://cdn.test/app.apk ',
      fileSize: content.length,
      md5: ` ${md5.toUpperCase()} `,
    }),
    { onProgress: (fraction) => progress.push(fraction) },
  )
  expect([path, progress]).toEqual(['/tmp/veltrano_update_5.apk', [1]])
  await updates.installApk(path)
  expect(installed).toEqual([content])
})

const damaged = '安装包校验失败，请重新下载'
// Each row stops at another point. The wrong size and digest use https, so they get as far as the
// download, while the last two are turned away by their address. The data address fails even with
// the right digest.
test.each([
  ['no address', { downloadUrl: ' ' }, '新版本下载链接未配置'],
  [
    'another size',
    { downloadUrl: 'https://cdn.test/app.apk', fileSize: 3 },
    '安装包大小校验失败，请重新下载',
  ],
  ['another digest', { downloadUrl: 'https://cdn.test/app.apk', md5: 'abc' }, damaged],
  ['nothing vouches for it', { downloadUrl: 'http://cdn.test/app.apk' }, damaged],
  ['no web address', { downloadUrl: 'data:,x', md5 }, damaged],
])('refused: %s', async (_, json, message) => {
  const { updates, files } = setUp()
  await expect(updates.downloadApk(data(json))).rejects.toThrow(message)
  // The package is checked before it is written, so a refused one leaves no file behind.
  expect(await files.list('/tmp')).toEqual([])
})

test('https and the back end itself need no digest', async () => {
  const { updates } = setUp()
  await updates.downloadApk(data({ downloadUrl: 'https://cdn.test/app.apk' }))
  // Plain http without a digest passes here only because localhost is where the app's own API
  // lives.
  await updates.downloadApk(data({ downloadUrl: 'http://localhost/app.apk' }))
})

test('a page that says the file is gone is no package', async () => {
  const { updates } = setUp(new RawReply('not found', 404))
  await expect(updates.downloadApk(data({ downloadUrl: 'https://cdn.test/app.apk' }))).rejects.toThrow(
    '安装包下载失败，请稍后重试',
  )
})

test('nothing is installed without its file or the user’s permission', async () => {
  // Passing undefined keeps the default reply, so that only the permission changes.
  const { updates, files, installed } = setUp(undefined, false)
  await expect(updates.installApk(' ')).rejects.toThrow('安装包路径为空')
  await expect(updates.installApk('/tmp/gone.apk')).rejects.toThrow('安装包不存在，请重新下载')
  // With the file in place, the permission is the only thing left to stop the install.
  await files.write('/tmp/app.apk', content)
  await expect(updates.installApk('/tmp/app.apk')).rejects.toThrow('请先允许安装未知应用')
  expect(installed).toEqual([])
})
