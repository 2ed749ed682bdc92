import { signal } from '@preact/signals'
import type { Clock } from '../../platform/clock/clock'
import { Lifetime } from './lifetime'
import { reactive } from './reactive'
import type { ViewState, ViewStateError } from './view_state'

export interface BaseLogicOptions {
  readonly viewState?: ViewState
  readonly clock?: Clock
}

/**
 * The base of every page controller. It is created with its page and closed with it:
 * `onInit` before the first view, `onReady` after it, `onClose` when the page is gone.
 */
export abstract class BaseLogic extends Lifetime {
  @reactive private accessor viewState: ViewState
  @reactive accessor viewStateError: ViewStateError | undefined
  readonly #everything = signal(0)
  readonly #parts = new Map<string, ReturnType<typeof signal<number>>>()
  #opened = false

  constructor(options: BaseLogicOptions = {}) {
    super(options.clock)
    this.viewState = options.viewState ?? 'busy'
  }

  /** Starts the life. Called once by whoever made the controller. */
  open(): void {
    if (this.#opened || !this.isAlive) return
    this.#opened = true
    this.onInit()
  }

  override close(): void {
    if (!this.isAlive) return
    super.close()
    this.onClose()
  }

  protected onInit(): void {}
  /** The page's first view is on the screen. */
  onReady(): void {}
  protected onClose(): void {}

  get state(): ViewState {
    return this.viewState
  }

  setViewState(state: ViewState, error?: ViewStateError): void {
    this.viewStateError = error
    this.viewState = state
    this.update()
  }

  setBusy = () => this.setViewState('busy')
  setIdle = () => this.setViewState('idle')
  setEmpty = () => this.setViewState('empty')
  setError = (code: number, message: string) => this.setViewState('error', { code, message })

  get isBusy(): boolean {
    return this.viewState === 'busy'
  }
  get isIdle(): boolean {
    return this.viewState === 'idle'
  }
  get isEmpty(): boolean {
    return this.viewState === 'empty'
  }
  get isError(): boolean {
    return this.viewState === 'error'
  }

  /**
   * Redraws the views that called `watch`: all, or those of the given ids. Needed only for what is no reactive
   * field's value, such as a map changed in place.
   */
  update(ids?: readonly string[], condition = true): void {
    if (!this.isAlive || !condition) return
    if (!ids) this.#everything.value++
    for (const id of ids ?? []) {
      const part = this.#parts.get(id)
      if (part) part.value = (part.value ?? 0) + 1
    }
  }

  /** Subscribes the view that calls it to `update()`, and to `update([id])` when it names an id. */
  watch(id?: string): void {
    void this.#everything.value
    if (id === undefined) return
    let part = this.#parts.get(id)
    if (!part) {
      part = signal(0)
      this.#parts.set(id, part)
    }
    void part.value
  }
}
