import { logger } from '../log/x_log'
import { toastError } from '../widgets/basic/toast_error'
import { reactive } from './reactive'

export interface UserActionOptions {
  /** What the user reads when an error has no words of its own. */
  readonly fallback: string
  /** Whether who has left the page by then still learns that it failed. */
  readonly afterClose: 'tell' | 'keepQuiet'
  /** How the log calls it. Without a name, a failure leaves no line. */
  readonly name?: string
  /** In place of the toast. */
  readonly tell?: (error: unknown, fallback: string) => void
}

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
  @reactive private accessor isUnderWay = false
  readonly #owner: { readonly isAlive: boolean }
  readonly #options: UserActionOptions

  constructor(owner: { readonly isAlive: boolean }, options: UserActionOptions) {
    this.#owner = owner
    this.#options = options
  }

  get isRunning(): boolean {
    return this.isUnderWay
  }

  /** What the work answers. Undefined when it failed, or wasn't begun: it runs already, or its owner has closed. */
  async run<T>(work: () => Promise<T>, fallback = this.#options.fallback): Promise<T | undefined> {
    if (this.isUnderWay || !this.#owner.isAlive) return undefined
    const { afterClose, name, tell = toastError } = this.#options
    this.isUnderWay = true
    try {
      return await work()
    } catch (error) {
      if (name) logger.error(`${name}失败`, { error })
      if (this.#owner.isAlive || afterClose === 'tell') tell(error, fallback)
      return undefined
    } finally {
      this.isUnderWay = false
    }
  }
}
