import { Accounts } from '../accounts/accounts'
import { Companions } from '../companions/companions'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { isOpenInvite } from '../invite_orders/invite_order'
import { InviteOrders } from '../invite_orders/invite_orders'
import { Orders } from '../orders/orders'
import { isOpen } from '../orders/stages'
import { Posts } from '../posts/posts'
import { RealPeople } from '../verification/real_people'
import { Diamonds } from '../wallet/diamonds'
import { Income, yuanText } from '../wallet/income'
import { Withdrawals } from '../wallet/withdrawals'

interface Logoff {
  readonly userId: string
  /** Epoch milliseconds. */
  readonly appliedAt: number
}

const coolingMs = 7 * 24 * 3_600_000
/** Time for the phone to hear that its application was accepted, and to sign out by itself. */
const farewellMs = 60_000

/** Who wants their account to end. It does after a week, unless they sign in again. */
export class Logoffs {
  readonly #sandbox: Sandbox
  readonly #accounts: Accounts
  readonly #waiting: Table<Logoff>

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#accounts = sandbox.service(Accounts)
    this.#waiting = sandbox.world.table('logoffs')
    this.#accounts.signedIn.listen((userId) => this.#waiting.delete(userId))
    sandbox.every(10_000, () => this.keepTime())
  }

  check(userId: string) {
    const obstacles = this.#obstacles(userId)
    const accessible = obstacles.length === 0
    return { accessible, tips: accessible ? this.#losses(userId) : obstacles }
  }

  apply(userId: string): void {
    const [obstacle] = this.#obstacles(userId)
    if (obstacle) throw new ApiError(409, obstacle)
    // Asked again after a lost answer, it stays the first application.
    if (!this.#waiting.has(userId)) this.#waiting.set(userId, { userId, appliedAt: this.#sandbox.now() })
  }

  keepTime(): void {
    for (const { userId, appliedAt } of this.#waiting.all()) {
      const age = this.#sandbox.now() - appliedAt
      if (age >= coolingMs) this.#end(userId)
      else if (age >= farewellMs) this.#accounts.signOut(userId)
    }
  }

  #end(userId: string): void {
    const companions = this.#sandbox.service(Companions)
    const companion = companions.find(userId)
    if (companion) {
      companions.set({
        ...companion,
        applicationStatus: 'REJECTED',
        acceptsOrders: false,
        showsOnline: false,
      })
    }
    const posts = this.#sandbox.service(Posts)
    for (const { id } of [...posts.by(userId)]) posts.delete(id)
    this.#sandbox.service(RealPeople).forget(userId)
    this.#accounts.close(userId)
    this.#waiting.delete(userId)
  }

  /** Others still wait for something from the user, or the user for money. */
  #obstacles(userId: string): readonly string[] {
    const orders = this.#sandbox.service(Orders)
    const isWished = this.#sandbox.service(InviteOrders).of(userId).some(isOpenInvite)
    const rows: readonly (readonly [boolean, string])[] = [
      [orders.of(userId, 'buyer').some(isOpen), '您有进行中的订单，请完成或取消后再申请注销'],
      [orders.of(userId, 'companion').some(isOpen), '您有待服务的陪玩订单，请处理后再申请注销'],
      [isWished, '您有发布中的邀约单，请撤回后再申请注销'],
      [this.#sandbox.service(Withdrawals).openFen(userId) > 0, '您有处理中的提现，请到账后再申请注销'],
    ]
    return rows.filter(([applies]) => applies).map(([, tip]) => tip)
  }

  #losses(userId: string): readonly string[] {
    const diamonds = this.#sandbox.service(Diamonds).balance(userId)
    const fen = this.#sandbox.service(Income).balance(userId)
    return [
      ...(diamonds > 0 ? [`账户内剩余 ${diamonds} 钻石，注销后无法找回`] : []),
      ...(fen > 0 ? [`账户内剩余收入 ${yuanText(fen)} 元，注销后无法找回`] : []),
    ]
  }
}
