/*
 * Flushes the log, reads the files of its directory and zips them with a manifest that lists them,
 * then writes the archive under the temporary directory. Each step that leaves nothing to pack or
 * send throws, with a message fit to be reported. The archive stays until the caller deletes it.
 */
import { logger } from '../../lib_base/log/x_log'
import { extensionOf } from '../../lib_base/util/file_name'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { fileStore } from '../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../platform/files/file_store'
import { type ZipFiles, zipFiles } from '../../platform/zip/zip_files'

export interface UserLogArchiveBuildResult {
  readonly path: string
  readonly fileName: string
  readonly sizeBytes: number
  /** The log files, without the manifest. */
  readonly fileCount: number
  readonly logDir: string
  readonly generatedAtMillis: number
}

interface UserLogArchiveParts {
  readonly files: FileStore
  readonly zip: ZipFiles
  readonly clock: Pick<Clock, 'now'>
  readonly log: Pick<typeof logger, 'logDir' | 'flush'>
}

/** Packs the app's log files, with a list of them, into one archive. */
export class UserLogArchiveBuilder {
  readonly #parts: UserLogArchiveParts

  constructor(parts: Partial<UserLogArchiveParts> = {}) {
    this.#parts = { files: fileStore, zip: zipFiles, clock: systemClock, log: logger, ...parts }
  }

  async build(taskId: string, traceId: string): Promise<UserLogArchiveBuildResult> {
    const { files, zip, clock, log } = this.#parts
    const id = taskId.trim()
    if (id === '') throw new Error('日志上报任务 ID 不能为空')
    const logDir = log.logDir.trim()
    if (logDir === '') throw new Error('当前日志目录为空，暂无法生成日志压缩包')
    const generatedAtMillis = clock.now()
    const facts = `traceId=${traceId.trim() || '-'}, taskId=${id}`
    logger.info(`用户日志压缩包构建开始: ${facts}, logDir=${logDir}`)

    // Has to come before the listing, so that what the flush writes is packed too.
    await log.flush()
    // Archives are left out whatever the case of their ending, so a directory that holds only zips
    // counts as empty.
    const sources = (await files.list(logDir)).filter(({ path }) => extensionOf(path) !== 'zip')
    if (sources.length === 0) throw new Error('当前日志目录暂无可上传文件')
    // Names are relative to the log directory: with '/x_log', '/x_log/old/b.log' becomes
    // 'old/b.log'. The 1 stands for the slash, so logDir must not end in one. A read that gives
    // nothing becomes an entry of 0 bytes.
    const entries = await Promise.all(
      sources.map(async ({ path, modifiedAt }) => ({
        name: path.slice(logDir.length + 1),
        content: (await files.read(path)) ?? new Blob(),
        modifiedAt,
      })),
    )
    const rows = entries.map(({ name, content, modifiedAt }) => ({
      name,
      sizeBytes: content.size,
      lastModifiedMillis: modifiedAt,
    }))
    // Counted before the manifest joins the entries, so two logs give 2 though the zip holds three
    // files.
    const fileCount = entries.length
    const manifest = JSON.stringify({ taskId: id, logDir, generatedAtMillis, fileCount, files: rows })
    const list = { name: 'manifest.json', content: new Blob([manifest]), modifiedAt: generatedAtMillis }
    const archive = await zip([...entries, list])
    // Thrown before the write, so no empty archive is left on disk.
    if (archive.size === 0) throw new Error('日志压缩失败，请稍后重试')

    // The id comes from outside; as a part of a path it may hold nothing that leads elsewhere.
    const fileName = `veltrano_user_logs_${id.replace(/[^\w-]/g, '_')}_${generatedAtMillis}.zip`
    const path = `${temporaryDirectory}/veltrano_user_log_archives/${fileName}`
    await files.write(path, archive)
    const sizeBytes = archive.size
    logger.info(
      `用户日志压缩包构建完成: ${facts}, archivePath=${path}, fileCount=${fileCount}, fileSizeBytes=${sizeBytes}`,
    )
    return { path, fileName, sizeBytes, fileCount, logDir, generatedAtMillis }
  }
}
