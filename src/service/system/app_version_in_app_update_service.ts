/*
 * Fetches an app package, checks it and later opens the system's installer with it. downloadApk
 * judges the address first, then the status, the size and the digest, and writes the file only
 * after that. The path it returns is what installApk expects, which reads the file again but
 * doesn't repeat the checks. The outside parts come in through the constructor, so tests can
 * replace them.
 */
import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { loggableAddress } from '../../lib_base/util/address'
import { md5HexOfFile } from '../../lib_base/util/digest'
import { parseUrl } from '../../lib_base/util/url'
import type { AppVersionUpdateDialogData } from '../../model/system/app_version_update_dialog_data'
import type { InstallHandOff, PackageInstaller } from '../../platform/app_update/package_installer'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { fileStore } from '../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../platform/files/file_store'
import { fetchEngine, type HttpEngine } from '../../platform/http/http_engine'
import { outsideServices } from '../../platform/outside_services'

export interface InAppUpdateParts {
  readonly http: Pick<HttpEngine, 'download'>
  readonly files: FileStore
  readonly installer: PackageInstaller
  readonly clock: Pick<Clock, 'now'>
}

export interface DownloadOptions {
  readonly signal?: AbortSignal
  /** From 0 to 1. Never called when the size is unknown. */
  readonly onProgress?: (fraction: number) => void
}

/** Downloads a newer version, checks it and hands it to the system. Failures carry a text for the user. */
export class AppVersionInAppUpdateService {
  readonly #parts: InAppUpdateParts

  constructor(parts: Partial<InAppUpdateParts> = {}) {
    // Parts that are given win over the defaults. Leave a part out rather than passing undefined,
    // which would replace the default as well.
    this.#parts = {
      http: fetchEngine,
      files: fileStore,
      installer: outsideServices.packageInstaller,
      clock: systemClock,
      ...parts,
    }
  }

  /** Gives the path of the verified package. */
  async downloadApk(data: AppVersionUpdateDialogData, options: DownloadOptions = {}): Promise<string> {
    const url = data.downloadUrl.trim()
    if (url === '') throw new Error('新版本下载链接未配置')
    // Judged before the download, so nothing is fetched from an address that can't be accepted
    // anyway.
    if (!isTrustworthy(url, data.md5)) throw new Error(damaged)
    const { http, files, clock } = this.#parts
    // The time in the name keeps a new download from overwriting an earlier one.
    const path = `${temporaryDirectory}/veltrano_update_${clock.now()}.apk`
    logger.info(`应用内更新开始下载: url=${loggableAddress(url)} savePath=${path}`)
    const { status, body: file } = await http.download({
      method: 'GET',
      url,
      headers: {},
      timeoutMs: 0,
      signal: options.signal,
      onProgress: (received, total) => {
        // 30 of 120 bytes gives 0.25. The cap keeps the fraction at 1 if more arrives than was
        // announced.
        if (total > 0) options.onProgress?.(Math.min(1, received / total))
      },
    })
    // Comes before the checks, so that an error page is reported as a failed download and not as a
    // damaged package.
    if (status !== 200) throw new Error('安装包下载失败，请稍后重试')
    await verify(file, data)
    await files.write(path, file)
    logger.info(`应用内更新下载完成: path=${path} size=${file.size}`)
    return path
  }

  async installApk(packagePath: string): Promise<InstallHandOff> {
    const { files, installer } = this.#parts
    const path = packagePath.trim()
    if (path === '') throw new Error('安装包路径为空')
    const file = await files.read(path)
    if (!file) throw new Error('安装包不存在，请重新下载')
    // Asked only once the file is known to be there, so the user isn't bothered for a package that
    // is gone.
    if (!(await installer.requestInstallPermission())) throw new Error('请先允许安装未知应用')
    logger.info(`应用内更新拉起安装器: path=${path}`)
    // Hands over the bare file name: /tmp/veltrano_update_5.apk gives veltrano_update_5.apk. A
    // path without a slash stays whole, as -1 + 1 is 0.
    return installer.install(file, path.slice(path.lastIndexOf('/') + 1))
  }
}

const damaged = '安装包校验失败，请重新下载'

/** Without a digest the connection has to vouch for the package. */
function isTrustworthy(address: string, md5: string): boolean {
  const url = parseUrl(address)
  // Passes without a digest. If there is one, verify still compares it after the download.
  if (url?.protocol === 'https:') return true
  // Plain http needs a digest or the origin of the app's own API. An origin includes the port, so
  // the same host on another port doesn't count. An address that can't be parsed, or has another
  // protocol, is refused.
  return (
    url?.protocol === 'http:' &&
    (md5.trim() !== '' || url.origin === parseUrl(AppApiConfig.apiOrigin)?.origin)
  )
}

async function verify(file: Blob, { fileSize, md5 }: AppVersionUpdateDialogData): Promise<void> {
  // A size of 0 means that none was announced. The size goes first because it is known at once,
  // while the digest has to read the whole file.
  if (fileSize > 0 && file.size !== fileSize) throw new Error('安装包大小校验失败，请重新下载')
  const expected = md5.trim().toLowerCase()
  if (expected !== '' && (await md5HexOfFile(file)) !== expected) throw new Error(damaged)
}
