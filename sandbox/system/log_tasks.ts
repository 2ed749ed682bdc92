import { existsSync } from 'node:fs'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { ImService } from '../im/im_service'
import { Uploads } from '../uploads/uploads'

const VALID_MS = 24 * 60 * 60 * 1000

/** What each status means: its words for support, and whether the phone still has something to do. */
export const logTaskStatuses = {
  PENDING: { text: '等待应用打开', isOpen: true },
  DELIVERED: { text: '应用已收到', isOpen: true },
  UPLOADING: { text: '上传中', isOpen: true },
  SUCCESS: { text: '已上传', isOpen: false },
  FAILED: { text: '失败', isOpen: false },
  EXPIRED: { text: '已过期', isOpen: false },
}

export interface LogTask {
  readonly taskId: string
  readonly userId: string
  readonly status: keyof typeof logTaskStatuses
  readonly triggerMode: 'DUAL'
  readonly createdAt: string
  readonly deliveredAt?: string
  readonly startedAt?: string
  readonly finishedAt?: string
  readonly accessUrl?: string
  /** What the app told of its archive, or of its failure. */
  readonly report?: Readonly<Record<string, unknown>>
}

/** The wishes of support to see a user's logs. */
export class LogTasks {
  readonly #sandbox: Sandbox
  readonly #tasks: Table<LogTask>

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#tasks = sandbox.world.table('log_tasks')
  }

  /** The newest first. */
  all(): readonly LogTask[] {
    const oldest = this.#sandbox.now() - VALID_MS
    for (const task of this.#tasks.all()) {
      if (isOpenTask(task) && Date.parse(task.createdAt) < oldest) this.#move(task, { status: 'EXPIRED' })
    }
    return this.#tasks.all().toReversed()
  }

  /** An app that is open hears of it at once, any other when it comes back. */
  request(userId: string): LogTask {
    const taskId = `log-${this.#tasks.nextNumber()}`
    const task: LogTask = { taskId, userId, status: 'PENDING', triggerMode: 'DUAL', createdAt: this.#time() }
    this.#tasks.set(taskId, task)
    this.#sandbox.service(ImService).sendLogUploadCommand(userId, taskId)
    return task
  }

  pending(userId: string): LogTask | null {
    const task = this.all().findLast((each) => each.userId === userId && isOpenTask(each))
    if (task?.status !== 'PENDING') return task ?? null
    return this.#move(task, { status: 'DELIVERED', deliveredAt: this.#time() })
  }

  find(userId: string, taskId = ''): LogTask {
    const task = this.all().find((each) => each.taskId === taskId && each.userId === userId)
    if (!task) throw new ApiError(404, '日志上报任务不存在')
    return task
  }

  start(userId: string, taskId: string | undefined, origin: string): object {
    const task = this.find(userId, taskId)
    if (!isOpenTask(task)) throw new ApiError(409, '日志上报任务已结束')
    const upload = this.#sandbox.service(Uploads).presign('USER_LOG_ARCHIVE', 'zip', origin)
    const started = this.#move(task, {
      status: 'UPLOADING',
      startedAt: this.#time(),
      accessUrl: new URL(upload.accessUrl).pathname,
    })
    return { task: started, ...upload }
  }

  finish(
    userId: string,
    taskId: string | undefined,
    status: 'SUCCESS' | 'FAILED',
    report: LogTask['report'],
  ): LogTask {
    const task = this.find(userId, taskId)
    if (task.status !== 'UPLOADING') throw new ApiError(409, '日志上报任务未在进行中')
    const file = task.accessUrl?.split('/').at(-1) ?? ''
    if (status === 'SUCCESS' && !existsSync(this.#sandbox.service(Uploads).path(file))) {
      throw new ApiError(400, '日志文件尚未上传')
    }
    return this.#move(task, { status, finishedAt: this.#time(), report })
  }

  #move(task: LogTask, changes: Partial<LogTask>): LogTask {
    return this.#tasks.update(task.taskId, changes)
  }

  #time(): string {
    return new Date(this.#sandbox.now()).toISOString()
  }
}

export const isOpenTask = ({ status }: LogTask): boolean => logTaskStatuses[status].isOpen
