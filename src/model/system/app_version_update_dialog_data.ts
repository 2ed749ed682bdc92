import type { AppVersionCheckUpdateResult } from './app_version_check_update'

/** What the dialog tells of a newer version, and what the download needs. */
export interface AppVersionUpdateDialogData {
  readonly title: string
  readonly currentVersion: string
  readonly latestVersion: string
  readonly hint: string
  readonly contentLines: readonly string[]
  readonly forceUpdate: boolean
  readonly downloadUrl: string
  readonly hasDownloadUrl: boolean
  /** In bytes; not verified when it is 0 or less. */
  readonly fileSize: number
  /** In hexadecimal; not verified when it is blank. */
  readonly md5: string
}

export function buildAppVersionUpdateDialogData(
  currentVersionName: string,
  result: AppVersionCheckUpdateResult,
): AppVersionUpdateDialogData {
  const { forceUpdate, downloadUrl, fileSize, md5 } = result
  const content = result.updateContent.trim() || '请升级到最新版本，获得更稳定的使用体验。'
  return {
    title: result.updateTitle.trim() || '发现新版本',
    currentVersion: formatVersionName(currentVersionName),
    latestVersion: formatVersionName(result.latestVersionName),
    hint: forceUpdate ? '本次更新为强制更新，请尽快完成升级。' : '检测到新版本，可按需升级体验最新内容。',
    contentLines: content
      .split('\n')
      .map((line) => line.trim())
      .filter((line) => line !== ''),
    forceUpdate,
    downloadUrl,
    hasDownloadUrl: downloadUrl.trim() !== '',
    fileSize,
    md5,
  }
}

function formatVersionName(versionName: string): string {
  const name = versionName.trim()
  if (name === '') return '未知版本'
  return /^v/i.test(name) ? name : `v${name}`
}
