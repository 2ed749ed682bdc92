import { logger } from '../../lib_base/log/x_log'
import { Device } from '../../lib_base/service/device'
import { localDateTimeText } from '../../lib_base/util/date_time'
import { parseJson } from '../../lib_base/util/json'
import { readRawText, requireMap } from '../../lib_base/util/record_reader'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { fileStore } from '../../platform/files/browser_file_store'
import type { FileStore } from '../../platform/files/file_store'

/** Keeps the last error that nobody caught in a file, and tells the next run's log of it. */
export class AppGlobalErrorReporter {
  readonly #files: FileStore
  readonly #clock: Pick<Clock, 'now'>

  constructor(files: FileStore = fileStore, clock: Pick<Clock, 'now'> = systemClock) {
    this.#files = files
    this.#clock = clock
  }

  /** Never fails. */
  async recordUnhandledError(error: unknown, source: string): Promise<void> {
    const path = snapshotPath()
    if (!path) return
    const known = error instanceof Error ? error : undefined
    const snapshot = {
      timestamp: localDateTimeText(this.#clock.now()),
      source,
      errorType: known?.name ?? typeof error,
      message: String(error),
      stackTrace: known?.stack ?? '',
      appVersion: Device.getAppVersion,
      buildNumber: Device.getVersionCode,
      platform: 'android',
    }
    try {
      await this.#files.write(path, JSON.stringify(snapshot))
    } catch (failure) {
      logger.error(`全局异常摘要写入失败: snapshotPath=${path} source=${source}`, { error: failure })
    }
  }

  /** Logs what ended the last run, if anything did, and deletes it. Never fails. */
  async consumeLastFatalSnapshotIfAny(): Promise<void> {
    const path = snapshotPath()
    if (!path) return
    try {
      const file = await this.#files.read(path)
      if (!file) return
      const snapshot = requireMap(parseJson(await file.text()))
      const keys = ['timestamp', 'source', 'errorType', 'message', 'appVersion', 'buildNumber', 'platform']
      const fields = keys.map((key) => `${key}=${readRawText(snapshot[key])}`)
      logger.warning(`检测到上次异常退出: ${fields.join(', ')}`)
    } catch (error) {
      logger.error(`上次异常摘要读取失败: snapshotPath=${path}`, { error })
    }
    await this.#files.delete(path).catch((error) => {
      logger.error(`上次异常摘要清理失败: snapshotPath=${path}`, { error })
    })
  }
}

/** The file of the last error, beside the log files; '' while there are none. */
const snapshotPath = () => logger.logDir && `${logger.logDir}/last_fatal_error.json`
