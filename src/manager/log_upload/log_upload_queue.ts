import { logger } from '../../lib_base/log/x_log'
import { type Clock, systemClock } from '../../platform/clock/clock'

export type TriggerSource =
  'app_resumed' | 'im_connected' | 'login_success' | 'login_user_switched' | 'im_command'

export interface LogUploadCheck {
  readonly source: TriggerSource
  /** Runs also right after another check. */
  readonly isForced: boolean
  /** Empty for whatever task waits. */
  readonly taskId: string
}

const cooldownMs = 30_000

/** Lets one check run at a time, and at most one wait. A source that asks again too soon is put off. */
export class LogUploadQueue {
  readonly #checkedAt = new Map<TriggerSource, number>()
  #running: Promise<void> | undefined
  #next: LogUploadCheck | undefined

  constructor(
    /** Never fails. */
    private readonly run: (check: LogUploadCheck) => Promise<void>,
    private readonly isAllowed: () => boolean,
    private readonly clock: Pick<Clock, 'now'> = systemClock,
  ) {}

  /** What was asked for another user counts no longer. */
  reset(): void {
    this.#checkedAt.clear()
    this.#next = undefined
  }

  /** Done when the check is, or the one that it waits for. */
  async add(check: LogUploadCheck): Promise<void> {
    const { source, isForced, taskId } = check
    const skip = (reason: string) => logger.info(`用户日志上报检查跳过: ${reason}`)
    if (!this.isAllowed()) return skip(`未登录 triggerSource=${source}`)
    const now = this.clock.now()
    const last = this.#checkedAt.get(source)
    if (taskId === '' && !isForced && last !== undefined && now - last < cooldownMs) {
      return skip(`命中冷却 triggerSource=${source} cooldownMs=${cooldownMs}`)
    }
    if (this.#running) {
      this.#next = merge(this.#next, check)
      logger.info(`用户日志上报检查复用进行中的任务: triggerSource=${source} taskId=${taskId || '-'}`)
      return this.#running
    }
    if (taskId === '') this.#checkedAt.set(source, now)
    this.#running = this.run(check).finally(() => {
      const next = this.#next
      this.#running = undefined
      this.#next = undefined
      if (next) void this.add(next)
    })
    return this.#running
  }
}

/** A check of a named task stays ahead of one for whatever waits; a newer task takes the place of another. */
function merge(waiting: LogUploadCheck | undefined, check: LogUploadCheck): LogUploadCheck {
  if (!waiting || (check.taskId !== '' && check.taskId !== waiting.taskId)) return check
  return { ...waiting, isForced: waiting.isForced || check.isForced }
}
