import { Turns } from '../../lib_base/util/turns'
import { type Clock, systemClock } from '../../platform/clock/clock'
import type { CreateImSdk, ImEngineOptions, ImSdk } from '../../platform/im/im_sdk'
import { outsideServices } from '../../platform/outside_services'
import { registerCustomMessages } from './im_custom_message_registration'

/** An operation on its way. Whatever reaches it after its end is ignored. */
export interface ImOpenCall<T> {
  readonly isOpen: boolean
  done(value: T): void
  fail(error: Error): void
  /** Fails with this error unless the operation ends before. */
  limit(ms: number, error: Error): void
}

const notReady = () => new Error('融云 IM 尚未初始化')

export interface ImEngineHostOptions {
  readonly createSdk?: CreateImSdk
  readonly clock?: Clock
}

/** Holds the one engine. What waits for an engine ends with it. */
export class ImEngineHost {
  #engine: ImSdk | undefined
  #appKey = ''
  /** Creating and destroying run one after the other. */
  readonly #changes = new Turns()
  /** How each open operation ends when the engine goes. */
  readonly #open = new Set<() => void>()
  readonly #createSdk: CreateImSdk
  readonly #clock: Clock

  /** The listeners are bound to every new engine before anyone can use it. */
  constructor(
    private readonly bindListeners: (engine: ImSdk) => void,
    { createSdk = outsideServices.createImSdk, clock = systemClock }: ImEngineHostOptions = {},
  ) {
    this.#createSdk = createSdk
    this.#clock = clock
  }

  get engine(): ImSdk | undefined {
    return this.#engine
  }

  require(): ImSdk {
    if (!this.#engine) throw notReady()
    return this.#engine
  }

  create(appKey: string, options?: ImEngineOptions): Promise<void> {
    return this.#changes.run(async () => {
      const key = appKey.trim()
      if (key === '') throw new Error('融云 App Key 不能为空')
      if (this.#engine && this.#appKey === key) return
      await this.#end(true)
      this.#appKey = key
      const engine = await this.#createSdk(key, options)
      await registerCustomMessages(engine)
      this.bindListeners(engine)
      this.#engine = engine
    })
  }

  destroy(receivePush: boolean): Promise<void> {
    return this.#changes.run(() => this.#end(receivePush))
  }

  async #end(receivePush: boolean): Promise<void> {
    const engine = this.#engine
    if (!engine) return
    this.#engine = undefined
    engine.onMessageReceived = undefined
    engine.onConnectionStatusChanged = undefined
    engine.onChatRoomEntriesChanged = undefined
    for (const end of [...this.#open]) end()
    try {
      await engine.disconnect(receivePush)
    } finally {
      await engine.destroy()
    }
  }

  /** Runs an operation that ends once: by its callbacks, by a refusal, or with the engine. */
  wait<T>(
    start: (engine: ImSdk, call: ImOpenCall<T>) => Promise<unknown>,
    onEngineGone: () => void = () => {},
  ): Promise<T> {
    return new Promise<T>((resolve, reject) => {
      const engine = this.require()
      const open = this.#open
      let cancelLimit = () => {}
      const end = () => {
        onEngineGone()
        call.fail(notReady())
      }
      const close = () => {
        cancelLimit()
        return open.delete(end)
      }
      const call: ImOpenCall<T> = {
        get isOpen() {
          return open.has(end)
        },
        done: (value) => close() && resolve(value),
        fail: (error) => close() && reject(error),
        limit: (ms, error) => {
          cancelLimit = this.#clock.after(ms, () => call.fail(error))
        },
      }
      open.add(end)
      start(engine, call).catch(call.fail)
    })
  }
}
