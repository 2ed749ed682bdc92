import { expect, test, vi } from 'vitest'
import { AppVersionCheckUpdateResult } from '../../model/system/app_version_check_update'
import { buildAppVersionUpdateDialogData } from '../../model/system/app_version_update_dialog_data'
import type { DownloadOptions } from '../../service/system/app_version_in_app_update_service'
import { AppVersionUpdateLogic } from './app_version_update_logic'

const downloadUrl = 'https://cdn.test/app.apk'

function setUp(json: object) {
  const finish = vi.fn()
  const updates = {
    downloadApk: vi.fn(async (_: unknown, _options?: DownloadOptions) => '/tmp/app.apk'),
    installApk: vi.fn(async () => 'installerOpened' as const),
  }
  const data = buildAppVersionUpdateDialogData('1.0', AppVersionCheckUpdateResult.fromJson(json))
  const logic = new AppVersionUpdateLogic(data, finish, updates)
  return { logic, finish, updates, shown: () => [logic.primaryText, logic.canDefer] }
}

test('what the dialog says of the versions', () => {
  const texts = (version: string, json: object) =>
    buildAppVersionUpdateDialogData(version, AppVersionCheckUpdateResult.fromJson(json))
  expect(texts('1.2', { latestVersionName: 'V2', updateContent: ' a \r\n\r\n  b' })).toMatchObject({
    title: '发现新版本',
    currentVersion: 'v1.2',
    latestVersion: 'V2',
    contentLines: ['a', 'b'],
  })
  expect(texts(' ', { updateTitle: ' 新年版 ' })).toMatchObject({
    title: '新年版',
    currentVersion: '未知版本',
    contentLines: ['请升级到最新版本，获得更稳定的使用体验。'],
  })
})

test('without an address there is only something to know, even when the update is a must', async () => {
  const { logic, finish, shown } = setUp({ forceUpdate: true })
  expect(shown()).toEqual(['知道了', false])
  await logic.goOn()
  expect(finish).toHaveBeenCalledWith('acknowledged')
})

test('an update that can wait: download, install, done', async () => {
  const { logic, finish, updates, shown } = setUp({ downloadUrl })
  expect(shown()).toEqual(['立即更新', true])
  updates.downloadApk.mockImplementation(async (_, options) => {
    options?.onProgress?.(0.424)
    expect(shown()).toEqual(['正在下载 42%', false])
    await logic.goOn()
    return '/tmp/app.apk'
  })
  await logic.goOn()
  expect(updates.downloadApk).toHaveBeenCalledOnce()
  expect(updates.installApk).toHaveBeenCalledWith('/tmp/app.apk')
  expect(finish.mock.calls).toEqual([['installStarted']])
})

test('an update that is a must stays, and its installer opens again without another download', async () => {
  const { logic, finish, updates, shown } = setUp({ downloadUrl, forceUpdate: true })
  updates.installApk.mockRejectedValueOnce(new Error('请先允许安装未知应用'))
  await logic.goOn()
  expect([...shown(), logic.errorText]).toEqual(['点击安装', false, '请先允许安装未知应用'])
  await logic.goOn()
  expect([...shown(), logic.errorText]).toEqual(['点击安装', false, ''])
  expect([updates.downloadApk.mock.calls.length, finish.mock.calls]).toEqual([1, []])
})

test('a failed download can be tried again', async () => {
  const { logic, updates, shown } = setUp({ downloadUrl })
  updates.downloadApk.mockRejectedValueOnce(new TypeError('x is undefined'))
  await logic.goOn()
  expect([...shown(), logic.errorText]).toEqual(['立即更新', true, '更新失败，请稍后重试'])
})

test('a dialog that is gone ends its download and installs nothing', async () => {
  const { logic, finish, updates } = setUp({ downloadUrl })
  updates.downloadApk.mockImplementation(async (_, options) => {
    logic.close()
    expect(options?.signal?.aborted).toBe(true)
    return '/tmp/app.apk'
  })
  await logic.goOn()
  expect([updates.installApk.mock.calls, finish.mock.calls]).toEqual([[], []])
})
