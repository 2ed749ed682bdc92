/*
 * Takes one check through its stages: find the task, start it, pack the logs, upload them, report
 * completion. The stage reached and whether the start succeeded decide what the back end hears of
 * a failure, and the archive is deleted however the run ends. Errors end here because
 * LogUploadQueue starts the waiting check without handling a rejection.
 */
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { Device } from '../../lib_base/service/device'
import {
  type UserLogUploadClientMetaReq,
  UserLogUploadFailReq,
  type UserLogUploadStartResp,
  UserLogUploadTaskStatus,
} from '../../model/system/user_log_upload'
import { nextMicros } from '../../platform/clock/clock'
import { fileStore } from '../../platform/files/browser_file_store'
import type { FileStore } from '../../platform/files/file_store'
import { UserLogUploadApiService } from '../../service/log_upload/user_log_upload_api_service'
import { AppUploadService } from '../../service/upload/app_upload_service'
import type { LogUploadCheck } from './log_upload_queue'
import { UserLogArchiveBuilder, type UserLogArchiveBuildResult } from './user_log_archive_builder'

/**
 * The files must be the store that the archives are written to, or the deletion misses them.
 */
interface UserLogTaskParts {
  readonly api: UserLogUploadApiService
  readonly archives: Pick<UserLogArchiveBuilder, 'build'>
  readonly files: Pick<FileStore, 'delete'>
  readonly upload: (path: string, to: UserLogUploadStartResp, traceId: string) => Promise<unknown>
}

/** Looks whether the back end wants the logs, and brings them there. What goes wrong is told to it, and to the log. */
export class UserLogTaskRunner {
  readonly #parts: UserLogTaskParts

  constructor(parts: Partial<UserLogTaskParts> = {}) {
    // The defaults are built even where the given parts then replace them.
    this.#parts = {
      api: new UserLogUploadApiService(),
      archives: new UserLogArchiveBuilder(),
      files: fileStore,
      upload: uploadArchive,
      ...parts,
    }
  }

  /** Never fails. */
  async run({ source, taskId: wantedId }: LogUploadCheck): Promise<void> {
    const traceId = `user_log_upload_${source}_${nextMicros()}`
    logger.info(`用户日志上报检查开始: traceId=${traceId} triggerSource=${source} taskId=${wantedId || '-'}`)
    const { api, archives, upload } = this.#parts
    // Set before each step, so that it names the one that failed. In upper case it is the error
    // code that the back end gets, as 'build_archive' becomes BUILD_ARCHIVE; renaming a stage
    // changes that code.
    let stage = 'resolve_task'
    let taskId = wantedId
    let hasStarted = false
    // Stays undefined when the run ends before an archive is built; there is nothing to delete
    // then.
    let archive: UserLogArchiveBuildResult | undefined
    try {
      const task = await (wantedId === '' ? api.fetchPendingTask() : api.fetchTask(wantedId))
      if (!task) {
        logger.info(`用户日志上报检查结束: 未找到待执行任务 traceId=${traceId}`)
        return
      }
      // A check for whatever waits began with an empty id; from here on the logs and reports name
      // the task that was found.
      taskId = task.taskId
      if (!task.isExecutable) {
        const status = UserLogUploadTaskStatus[task.status]
        logger.info(
          `用户日志上报检查结束: 当前任务不可执行 traceId=${traceId} taskId=${taskId} status=${status}`,
        )
        return
      }
      stage = 'start_task'
      const target = await this.#start(taskId, traceId)
      // Only after this may a failure be reported: a task whose start was refused twice is just
      // logged.
      hasStarted = true
      stage = 'build_archive'
      archive = await archives.build(taskId, traceId)
      stage = 'upload_archive'
      await upload(archive.path, target, traceId)
      stage = 'complete_task'
      const { fileName, sizeBytes: fileSizeBytes, fileCount } = archive
      const clientMeta = describeClient(archive)
      // If this fails, COMPLETE_TASK is reported as the error, though the upload is done by then.
      await api.completeTask(taskId, { fileName, fileSizeBytes, fileCount, clientMeta })
      logger.info(
        `用户日志上报执行完成: traceId=${traceId} taskId=${taskId} fileCount=${fileCount} fileSizeBytes=${fileSizeBytes}`,
      )
    } catch (error) {
      const facts = `traceId=${traceId} stage=${stage} taskId=${taskId || '-'}`
      logger.error(`用户日志上报执行失败: ${facts}`, { error })
      if (hasStarted) await this.#tellFailure(taskId, traceId, stage, error)
    } finally {
      if (archive) await this.#delete(archive.path)
    }
  }

  /**
   * Tries twice, without a pause. The first error is only logged; the second goes to the catch in
   * run, which still has hasStarted false.
   */
  async #start(taskId: string, traceId: string): Promise<UserLogUploadStartResp> {
    const { api } = this.#parts
    const facts = `traceId=${traceId} taskId=${taskId}`
    try {
      return await api.startTask(taskId)
    } catch (error) {
      logger.error(`用户日志上报启动任务失败，准备重试: ${facts} attempt=1`, { error })
    }
    logger.warning(`用户日志上报启动任务重试: ${facts} attempt=2`)
    return api.startTask(taskId)
  }

  async #tellFailure(taskId: string, traceId: string, stage: string, error: unknown): Promise<void> {
    const errorMessage = resolveErrorMessage(error, '日志上报失败，请稍后重试')
    try {
      const request = new UserLogUploadFailReq({ errorCode: stage.toUpperCase(), errorMessage })
      await this.#parts.api.failTask(taskId, request)
    } catch (error) {
      // Swallowed after logging, since an error thrown from here would leave run's catch and make
      // it fail.
      logger.error(`用户日志上报失败状态回写失败: traceId=${traceId} taskId=${taskId} stage=${stage}`, {
        error,
      })
    }
  }

  /**
   * Called from run's finally, where a throw would make the whole run fail, even after a completed
   * upload; so a failed deletion is only logged.
   */
  async #delete(path: string): Promise<void> {
    try {
      await this.#parts.files.delete(path)
    } catch (error) {
      logger.error(`用户日志压缩包清理失败: archivePath=${path}`, { error })
    }
  }
}

/**
 * The start of the task has already given the upload address, so the service receives that one
 * instead of requesting another.
 */
const uploadArchive = (path: string, to: UserLogUploadStartResp, traceId: string) =>
  new AppUploadService({ requestPresignedUrl: async () => to }).uploadLocalFile(path, 'userLogArchive', {
    mimeType: 'application/zip',
    traceId,
  })

/**
 * Blank device facts are sent as '-', so none of these four fields is ever empty.
 */
const describeClient = (archive: UserLogArchiveBuildResult): UserLogUploadClientMetaReq => ({
  platform: 'Android',
  appVersion: Device.getAppVersion.trim() || '-',
  buildNumber: Device.getVersionCode.trim() || '-',
  deviceModel: Device.model.trim() || '-',
  osVersion: Device.systemVersion.trim() || '-',
  logDir: archive.logDir,
  generatedAtMillis: archive.generatedAtMillis,
})
