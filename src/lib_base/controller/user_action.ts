import { logger } from '../log/x_log'
import { toastError } from '../widgets/basic/toast_error'
import { reactive } from './reactive'

export interface UserActionOptions {
  /** What the user reads when an error has no words of its own. */
  readonly fallback?: string
  /** Whether who has left the page by then still learns that it failed. */
  readonly afterClose: 'tell' | 'keepQuiet'
  /** The log's line about a failure; without it there is none. */
  readonly log?: string
  /** Tells of the failure, in place of the toast. */
  readonly tell?: (error: unknown, fallback: string) => void
}

export interface RunOptions extends Partial<UserActionOptions> {
  /** What it is done to, where it can be done to several at once, such as the rows of a list. */
  readonly key?: string
}

const defaults = { fallback: '操作失败，请稍后重试', tell: toastError }

/**
 * Something that the user sets off: never twice at once, `isRunning` while it lasts, and told if it fails.
 *
 *   readonly #saving = new UserAction(this, { fallback: '保存失败', afterClose: 'keepQuiet' })
 *
 *   get isSaving() {
 *     return this.#saving.isRunning
 *   }
 *
 *   save = () =>
 *     this.#saving.run(async () => {
 *       this.config = await service.save(this.text)
 *       AppToast.show('保存成功')
 *     })
 */
export class UserAction {
  @reactive private accessor running: ReadonlySet<string> = new Set()
  readonly #owner: { readonly isAlive: boolean }
  readonly #options: UserActionOptions

  constructor(owner: { readonly isAlive: boolean }, options: UserActionOptions) {
    this.#owner = owner
    this.#options = options
  }

  get isRunning(): boolean {
    return this.running.size > 0
  }

  /** The keys of what runs; '' for a run without one. */
  get runningKeys(): ReadonlySet<string> {
    return this.running
  }

  /** What the work answers. Undefined when it failed, or wasn't begun: it runs already, or its owner has closed. */
  run<T>(work: () => Promise<T>): Promise<T | undefined> {
    return this.runWith({}, work)
  }

  /** Runs the work with options that differ from run to run. */
  async runWith<T>({ key = '', ...options }: RunOptions, work: () => Promise<T>): Promise<T | undefined> {
    if (this.running.has(key) || !this.#owner.isAlive) return undefined
    const { fallback, afterClose, log, tell } = { ...defaults, ...this.#options, ...options }
    this.running = new Set([...this.running, key])
    try {
      return await work()
    } catch (error) {
      if (log) logger.error(log, { error })
      if (this.#owner.isAlive || afterClose === 'tell') tell(error, fallback)
      return undefined
    } finally {
      this.running = new Set([...this.running].filter((other) => other !== key))
    }
  }
}
