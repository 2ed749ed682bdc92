import { existsSync } from 'node:fs'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { Uploads } from '../uploads/uploads'

const VALID_MS = 24 * 60 * 60 * 1000

export interface LogTask {
  readonly taskId: string
  readonly userId: string
  status: 'PENDING' | 'DELIVERED' | 'UPLOADING' | 'SUCCESS' | 'FAILED' | 'EXPIRED'
  readonly triggerMode: 'DUAL'
  readonly createdAt: string
  deliveredAt?: string
  startedAt?: string
  finishedAt?: string
  accessUrl?: string
  /** What the app told of its archive, or of its failure. */
  report?: Readonly<Record<string, unknown>>
}

/** The wishes of support to see a user's logs. */
export class LogTasks {
  readonly #sandbox: Sandbox
  readonly #slice

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#slice = sandbox.world.slice('log_tasks', () => ({ lastId: 0, items: [] as LogTask[] }))
  }

  /** The newest first. */
  all(): readonly LogTask[] {
    const oldest = this.#sandbox.now() - VALID_MS
    for (const task of this.#slice.data.items) {
      if (isOpen(task) && Date.parse(task.createdAt) < oldest) this.#move(task, { status: 'EXPIRED' })
    }
    return this.#slice.data.items.toReversed()
  }

  /** An app that is open hears of it at once, any other when it comes back. */
  request(userId: string): LogTask {
    const taskId = `log-${++this.#slice.data.lastId}`
    const task: LogTask = { taskId, userId, status: 'PENDING', triggerMode: 'DUAL', createdAt: this.#time() }
    this.#slice.data.items.push(task)
    this.#slice.save()
    this.#sandbox.service(ImService).sendLogUploadCommand(userId, taskId)
    return task
  }

  pending(userId: string): LogTask | null {
    const task = this.all().findLast((each) => each.userId === userId && isOpen(each))
    if (task?.status === 'PENDING') this.#move(task, { status: 'DELIVERED', deliveredAt: this.#time() })
    return task ?? null
  }

  find(userId: string, taskId = ''): LogTask {
    const task = this.all().find((each) => each.taskId === taskId && each.userId === userId)
    if (!task) throw new ApiError(404, '日志上报任务不存在')
    return task
  }

  start(userId: string, taskId: string | undefined, origin: string): object {
    const task = this.find(userId, taskId)
    if (!isOpen(task)) throw new ApiError(409, '日志上报任务已结束')
    const upload = this.#sandbox.service(Uploads).presign('USER_LOG_ARCHIVE', 'zip', origin)
    this.#move(task, {
      status: 'UPLOADING',
      startedAt: this.#time(),
      accessUrl: new URL(upload.accessUrl).pathname,
    })
    return { task, ...upload }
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
    this.#move(task, { status, finishedAt: this.#time(), report })
    return task
  }

  #move(task: LogTask, changes: Partial<LogTask>): void {
    Object.assign(task, changes)
    this.#slice.save()
  }

  #time(): string {
    return new Date(this.#sandbox.now()).toISOString()
  }
}

const isOpen = ({ status }: LogTask) => ['PENDING', 'DELIVERED', 'UPLOADING'].includes(status)
