import { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import { Turns } from '../../lib_base/util/turns'
import type { Clock } from '../../platform/clock/clock'
import { type AppLifeCycle, browserLifeCycle } from '../../platform/host/app_life_cycle'
import {
  browserWakeLock,
  type ScreenAwakePlatformGateway,
} from '../../platform/wake_lock/screen_awake_platform_gateway'

const retryMs = 100

/** Holds the screen on until it is released. */
export interface ScreenAwakeLease {
  /** Only the first call counts. */
  release(): void
}

interface ScreenAwakeOptions {
  readonly gateway?: ScreenAwakePlatformGateway
  readonly lifeCycle?: AppLifeCycle
  readonly clock?: Clock
}

/** The screen stays on while somebody holds a lease and the app is in front. */
export class AppScreenAwakeService extends Lifetime {
  readonly #gateway: ScreenAwakePlatformGateway
  readonly #lifeCycle: AppLifeCycle
  readonly #leases = new Set<ScreenAwakeLease>()
  #isInBackground = false
  /** What the system was last told; undefined after a failure. */
  #applied: boolean | undefined
  /** One change at a time, each made from what holds when its turn comes. */
  readonly #changes = new Turns()

  constructor({ gateway = browserWakeLock, lifeCycle = browserLifeCycle, clock }: ScreenAwakeOptions = {}) {
    super(clock)
    this.#gateway = gateway
    this.#lifeCycle = lifeCycle
  }

  /** The registry calls it when it takes the service in. */
  open(): void {
    this.#isInBackground = this.#lifeCycle.state === 'hidden'
    this.own(
      this.#lifeCycle.onChange((state) => {
        this.#isInBackground = state === 'hidden'
        // The system may have dropped the lock meanwhile.
        this.#bringInLine({ anew: state === 'resumed' })
      }),
    )
  }

  override close(): void {
    if (!this.isAlive) return
    super.close()
    this.#leases.clear()
    this.#bringInLine()
  }

  /** The reason is for whoever debugs; equal ones are still two leases. */
  acquire(_reason: string): ScreenAwakeLease {
    if (!this.isAlive) throw new Error('AppScreenAwakeService 已关闭，不能再获取租约')
    const lease = {
      release: () => {
        if (this.#leases.delete(lease)) this.#bringInLine()
      },
    }
    this.#leases.add(lease)
    this.#bringInLine()
    return lease
  }

  get #isWanted(): boolean {
    return this.isAlive && !this.#isInBackground && this.#leases.size > 0
  }

  #bringInLine({ anew = false } = {}): void {
    void this.#changes.run(async () => {
      const enabled = this.#isWanted
      if (enabled === this.#applied && !(enabled && anew)) return
      if (await this.#apply(enabled, 1)) return
      await new Promise<void>((done) => this.clock.after(retryMs, done))
      // Whatever has changed meanwhile waits for its own turn.
      if (enabled === this.#isWanted) await this.#apply(enabled, 2)
    })
  }

  /** True when there is nothing left to try. */
  async #apply(enabled: boolean, attempt: 1 | 2): Promise<boolean> {
    const facts = (words = '') => `enabled=${enabled}${words} activeLeaseCount=${this.#leases.size}`
    try {
      await this.#gateway.setEnabled(enabled)
      this.#applied = enabled
      logger.info(`屏幕常亮状态已同步: ${facts()}`)
      return true
    } catch (error) {
      this.#applied = undefined
      if (attempt === 1 && enabled === this.#isWanted) {
        logger.warning(`屏幕常亮状态同步失败，准备重试: ${facts(' attempt=1')}`)
        return false
      }
      logger.error(`屏幕常亮状态同步失败: ${facts(` attempt=${attempt}`)}`, { error })
      return true
    }
  }
}
