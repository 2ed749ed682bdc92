/*
 * Asks the back end for log upload tasks and reports their start, completion or failure. A task
 * found by `fetchPendingTask` supplies the id that the other calls need. Those check and trim the
 * id with `required`, build a path from it, and share `#ask` for the log name and the error text.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient, type TypedRequest } from '../../lib_base/net/api_client'
import {
  type UserLogUploadCompleteReq,
  type UserLogUploadFailReq,
  UserLogUploadStartResp,
  UserLogUploadTask,
} from '../../model/system/user_log_upload'

const readTask = (data: unknown) => UserLogUploadTask.fromJson(data)
const readStart = (data: unknown) => UserLogUploadStartResp.fromJson(data)

/** The back end's tasks to upload this user's logs. */
export class UserLogUploadApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /** Undefined when the back end wants nothing. */
  async fetchPendingTask(): Promise<UserLogUploadTask | undefined> {
    const answer = await answerOf<{ readonly task?: UserLogUploadTask }>(this.api, {
      name: '用户日志上报查询待执行任务',
      path: ApiPaths.userLogUpload.pending,
      // The task is wrapped in an object so that an empty answer can be given as `{}`, whose
      // `task` is undefined.
      parser: (data) => ({ task: readTask(data) }),
      whenEmpty: {},
      level: 'error',
      fallback: '查询日志上报任务失败',
    })
    return answer.task
  }

  fetchTask(taskId: string): Promise<UserLogUploadTask> {
    // As this method isn't async, a blank id throws at the call itself, before there is a promise.
    // The same holds for `startTask`, while `completeTask` and `failTask` reject.
    const path = AppApiConfig.userLogUploadTaskPath(required(taskId))
    const request = { method: 'get', path, parser: readTask } as const
    return this.#ask('查询指定任务', '查询日志上报任务失败', taskId, request)
  }

  startTask(taskId: string): Promise<UserLogUploadStartResp> {
    const path = AppApiConfig.userLogUploadTaskStartPath(required(taskId))
    const request = { method: 'post', path, parser: readStart } as const
    return this.#ask('启动任务', '启动日志上报任务失败', taskId, request)
  }

  async completeTask(taskId: string, data: UserLogUploadCompleteReq): Promise<void> {
    const path = AppApiConfig.userLogUploadTaskCompletePath(required(taskId))
    // The answer is read as a task but not handed on: callers learn just that the call succeeded.
    const request = { method: 'post', path, data, parser: readTask } as const
    await this.#ask('完成任务', '完成日志上报任务失败', taskId, request)
  }

  async failTask(taskId: string, reason: UserLogUploadFailReq): Promise<void> {
    const path = AppApiConfig.userLogUploadTaskFailPath(required(taskId))
    const data = reason.toJson()
    const request = { method: 'post', path, data, parser: readTask } as const
    await this.#ask('记录失败状态', '记录日志上报失败状态失败', taskId, request)
  }

  /**
   * Takes the id as the caller gave it, hence the second trim for `about`. The request is spread
   * first, so the name, level and fallback set here can't be overridden by it.
   */
  #ask<T>(name: string, fallback: string, taskId: string, request: TypedRequest<T>): Promise<T> {
    const about = `taskId=${taskId.trim()}`
    return answerOf(this.api, { ...request, name: `用户日志上报${name}`, about, level: 'error', fallback })
  }
}

/**
 * Gives back the trimmed id, so ' 7 ' goes into the path as '7'. Blank ids stop here, before a
 * request is made.
 */
function required(taskId: string): string {
  const id = taskId.trim()
  if (id === '') throw new Error('日志上报任务 ID 不能为空')
  return id
}
