import type { Sandbox } from '../../sandbox/core/sandbox'
import { Diamonds } from '../../sandbox/wallet/diamonds'
import { Recharges } from '../../sandbox/wallet/recharges'
import type { Clock } from '../../src/platform/clock/clock'
import type {
  DiamondPaymentGateway,
  DiamondPaymentResult,
} from '../../src/service/payment/diamond_payment_gateway'

/** What its user does there. */
export type Payment = 'pays' | 'pays and stays there' | 'changes their mind'

/** The app in which somebody pays for diamonds, with real money. */
export class PaymentApp implements DiamondPaymentGateway {
  next: Payment = 'pays'
  /** They have paid, and know neither from the app nor from their purse what became of it. */
  isUnsure = false
  readonly #paidIds = new Set<string>()
  /** What they paid for while they were unsure. */
  readonly #twice: string[] = []
  #successes = 0

  constructor(
    private readonly userId: string,
    private readonly sandbox: Sandbox,
    private readonly clock: Clock,
  ) {}

  readonly pay: DiamondPaymentGateway['pay'] = async ({ orderId }): Promise<DiamondPaymentResult> => {
    const { next, sandbox, userId } = this
    await new Promise<void>((done) => this.clock.after(2_000, done))
    if (next === 'changes their mind') return { status: 'cancelled', message: '已取消微信支付' }
    const recharges = sandbox.service(Recharges)
    const order = recharges.of(userId, orderId)
    if (order.status === 'CLOSED') return { status: 'failed', message: '订单已关闭' }
    const comesBack = next === 'pays'
    sandbox.world.transaction(() => recharges.pay(order, !comesBack))
    if (this.isUnsure && !this.#paidIds.has(orderId))
      this.#twice.push(`pays for ${orderId} without knowing of the payment before`)
    this.#paidIds.add(orderId)
    this.isUnsure = true
    return { status: comesBack ? 'success' : 'unknown', message: '' }
  }

  /** How many payments have brought their diamonds. */
  get #arrived(): number {
    const recharges = this.sandbox.service(Recharges)
    return [...this.#paidIds].filter((id) => recharges.of(this.userId, id).status === 'PAID').length
  }

  /** Their purse is before them. */
  see(diamonds: number): void {
    const balance = this.sandbox.service(Diamonds).balance(this.userId)
    if (this.#arrived === this.#paidIds.size && diamonds >= balance) this.isUnsure = false
  }

  /** They read what the app tells them. */
  read(text: string): readonly string[] {
    if (/^(充值成功|支付结果确认中)/.test(text)) this.isUnsure = false
    if (text === '充值成功') this.#successes++
    const wrong = this.#twice.splice(0)
    return this.#successes > this.#arrived ? [...wrong, `reads "${text}" without new diamonds`] : wrong
  }

  dispose(): void {}
}
