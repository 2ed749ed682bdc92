import { signal } from '@preact/signals'
import type { Clock } from '../../platform/clock/clock'
import { ApiClient } from '../net/api_client'
import { ApiRealNameAuthRequiredHandledException, ApiUnauthorizedHandledException } from '../net/api_errors'
import type { Parser } from '../net/api_result'
import { ExceptionHandle, resolveErrorMessage } from '../net/exception_handle'
import type { HttpMethod } from '../net/http_method'
import { unknownErrorMessage } from '../net/net_error'
import type { Route } from '../routers/route'
import { toastError } from '../widgets/basic/toast_error'
import { XDialog } from '../widgets/dialog/x_dialog'
import { Lifetime } from './lifetime'
import { reactive } from './reactive'
import type { TextController } from './text_controller'
import type { ViewState, ViewStateError } from './view_state'

export interface BaseLogicOptions {
  readonly viewState?: ViewState
  readonly clock?: Clock
  readonly api?: ApiClient
}

export interface RestOptions {
  readonly body?: unknown
  readonly query?: Readonly<Record<string, unknown>>
  readonly onError?: (code: number, message: string) => void
}

/**
 * The base of every page controller. It is created with its page and closed with it:
 * `onInit` before the first view, `onReady` after it, `onClose` when the page is gone, just before what it owns ends.
 */
export abstract class BaseLogic extends Lifetime {
  @reactive private accessor viewState: ViewState
  @reactive accessor viewStateError: ViewStateError | undefined
  readonly #everything = signal(0)
  readonly #parts = new Map<string, ReturnType<typeof signal<number>>>()
  #opened = false
  #isShown = false
  #isClosing = false
  #busyDialog: Route | undefined
  protected readonly api: ApiClient

  constructor(options: BaseLogicOptions = {}) {
    super(options.clock)
    this.api = options.api ?? ApiClient.instance
    this.viewState = options.viewState ?? 'busy'
  }

  /** Starts the life. Called once by whoever made the controller. */
  open(): void {
    if (this.#opened || !this.isAlive) return
    this.#opened = true
    this.onInit()
  }

  override close(): void {
    if (!this.isAlive || this.#isClosing) return
    this.#isClosing = true
    try {
      this.onClose()
    } finally {
      super.close()
    }
  }

  /** The first view is on the screen. Pages that share a controller may each say so. */
  shown(): void {
    if (this.#isShown || !this.isAlive) return
    this.#isShown = true
    this.onReady()
  }

  /** For what two phones must agree on: the server's time, or the phone's while no reply has told it. */
  protected get serverNow(): number {
    return this.api.serverNowUtc ?? this.clock.now()
  }

  protected onInit(): void {}
  protected onReady(): void {}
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
  /** Shows in the place of the content why that couldn't be loaded. */
  protected setFailed = (error: unknown, fallback: string) =>
    this.setError(9999, resolveErrorMessage(error, fallback))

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

  /**
   * Runs one API call and hands on its outcome. It changes no view state, and the callbacks run even when this has
   * closed meanwhile. Without `onError` a failure is silent, and so is one that the session's hook has dealt with.
   */
  async requestRest<T>(
    parser: Parser<T>,
    method: HttpMethod,
    onSuccess: (data: T | undefined) => void,
    path: string,
    { body, query, onError }: RestOptions = {},
  ): Promise<void> {
    try {
      const request = { method, path, parser, data: body, queryParameters: query }
      const { code, data, msg } = await this.api.requestTyped(request)
      if (code === 0) onSuccess(data)
      else onError?.(code, msg ?? unknownErrorMessage)
    } catch (error) {
      if (error instanceof ApiUnauthorizedHandledException) return
      if (error instanceof ApiRealNameAuthRequiredHandledException) throw error
      const { code, msg } = ExceptionHandle.handleException(error)
      onError?.(code, msg)
    }
  }

  /** The message for the user; the fallback for errors that have no good text of their own. */
  static resolveErrorMessage = resolveErrorMessage

  protected readonly toastError = toastError

  /** False when nothing changed: the text is the same, or this has closed. */
  setTextControllerText(controller: TextController, text: string): boolean {
    if (!this.isAlive || controller.text === text) return false
    controller.text = text
    return true
  }

  clearTextController = (controller: TextController) => this.setTextControllerText(controller, '')

  /** Blocks the page until `closePbDialog`, or until this closes. One shows at a time. */
  showPbDialog(message: string): void {
    if (!this.isAlive || this.#busyDialog?.isOpen) return
    this.#busyDialog = XDialog.showLoading(message)
    if (this.#busyDialog) this.own(this.#busyDialog)
  }

  closePbDialog(): void {
    this.disown(this.#busyDialog)
    this.#busyDialog = undefined
  }
}
