import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure, type ApiResult } from '../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import {
  type UserLogUploadCompleteReq,
  type UserLogUploadFailReq,
  UserLogUploadStartResp,
  UserLogUploadTask,
} from '../../model/system/user_log_upload'

/** The back end's tasks to upload this user's logs. */
export class UserLogUploadApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /** Undefined when the back end wants nothing. */
  async fetchPendingTask(): Promise<UserLogUploadTask | undefined> {
    const result = await this.api.getTyped(ApiPaths.userLogUpload.pending, UserLogUploadTask.fromJson)
    if (result.code !== 0) throw failure('查询待执行任务', '', result, '查询日志上报任务失败')
    return result.data
  }

  async fetchTask(taskId: string): Promise<UserLogUploadTask> {
    const id = required(taskId)
    const result = await this.api.getTyped(AppApiConfig.userLogUploadTaskPath(id), UserLogUploadTask.fromJson)
    return dataOf(result, '查询指定任务', id, '查询日志上报任务失败')
  }

  async startTask(taskId: string): Promise<UserLogUploadStartResp> {
    const id = required(taskId)
    const path = AppApiConfig.userLogUploadTaskStartPath(id)
    const result = await this.api.postTyped(path, UserLogUploadStartResp.fromJson)
    return dataOf(result, '启动任务', id, '启动日志上报任务失败')
  }

  async completeTask(taskId: string, request: UserLogUploadCompleteReq): Promise<void> {
    const id = required(taskId)
    const path = AppApiConfig.userLogUploadTaskCompletePath(id)
    const result = await this.api.postTyped(path, UserLogUploadTask.fromJson, { data: request })
    dataOf(result, '完成任务', id, '完成日志上报任务失败')
  }

  async failTask(taskId: string, request: UserLogUploadFailReq): Promise<void> {
    const id = required(taskId)
    const path = AppApiConfig.userLogUploadTaskFailPath(id)
    const result = await this.api.postTyped(path, UserLogUploadTask.fromJson, { data: request.toJson() })
    dataOf(result, '记录失败状态', id, '记录日志上报失败状态失败')
  }
}

function required(taskId: string): string {
  const id = taskId.trim()
  if (id === '') throw new Error('日志上报任务 ID 不能为空')
  return id
}

function dataOf<T>(result: ApiResult<T>, action: string, taskId: string, fallback: string): T {
  if (result.code === 0 && result.data !== undefined) return result.data
  throw failure(action, ` taskId=${taskId}`, result, fallback)
}

function failure(action: string, facts: string, { code, msg }: ApiResult<unknown>, fallback: string): Error {
  logger.error(`用户日志上报${action}失败:${facts} msg=${msg?.trim() ?? ''}`)
  return new ApiFailure(code, resolveErrorMessage(msg ?? '', fallback))
}
