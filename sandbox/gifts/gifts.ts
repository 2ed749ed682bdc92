import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { ApiError } from '../core/api'
import { Dice } from '../core/dice'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Blacklist } from '../im/blacklist'
import { PublicConfig } from '../system/public_config'
import { Diamonds } from '../wallet/diamonds'
import { commissionRate, Income, yuanText } from '../wallet/income'
import { type Gift, gifts } from './catalogue'

export interface GiftOrder {
  readonly giftId: string
  readonly receiverId: string
  readonly quantity: number
  readonly giftScene: string
  readonly sourceScene: string
  readonly sourceId: string
  /** A second order with the same one is the first, asked for again. */
  readonly clientRequestId: string
}

export interface GiftRecord extends Omit<GiftOrder, 'giftId'> {
  readonly id: string
  readonly senderId: string
  readonly gift: Gift
  readonly totalCostDiamond: number
  /** What the receiver gets for it, in yuan. */
  readonly receiverIncomeAmount: string
  readonly commissionRate: number
  readonly createTime: string
}

/** How often somebody was given each gift, by its id. */
export type GiftWall = Readonly<Record<string, number>>

/** Who gave what to whom. */
export class Gifts {
  readonly #sandbox: Sandbox
  readonly #records: Table<GiftRecord>
  readonly #sentBy
  readonly #givenAt
  readonly #walls: Table<GiftWall>

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#records = sandbox.world.table('gifts')
    this.#sentBy = this.#records.index(({ senderId }) => senderId)
    this.#givenAt = this.#records.index(({ sourceId }) => sourceId)
    this.#walls = sandbox.world.table('gift_walls')
    if (this.#walls.isNew) settleWalls(residentIds(sandbox.service(Accounts)), this.#walls)
  }

  /** What somebody was ever given, also before there were records. */
  wallOf(userId: string): GiftWall {
    return this.#walls.get(userId) ?? {}
  }

  availableIn(scene: string): readonly Gift[] {
    return gifts.filter(({ availableScenes }) => availableScenes.includes(scene))
  }

  /** The newest first. */
  get records(): readonly GiftRecord[] {
    return this.#records.all().toReversed()
  }

  /** What people gave each other in a voice room. */
  givenIn(roomId: string): readonly GiftRecord[] {
    return this.#givenAt(roomId).filter(({ giftScene }) => giftScene === 'VOICE_ROOM')
  }

  /** From one moment to another, in epoch milliseconds. */
  givenBetween(start: number, end: number): readonly GiftRecord[] {
    const [first, last] = [localTime(start), localTime(end)]
    return this.#records.all().filter(({ createTime }) => createTime >= first && createTime <= last)
  }

  get #limits() {
    return this.#sandbox.service(PublicConfig).stored.value.giftRewardLimitConfig
  }

  #givenToday(userId: string): number {
    const today = localTime(this.#sandbox.now()).slice(0, 10)
    const records = this.#sentBy(userId).filter(({ createTime }) => createTime.startsWith(today))
    return records.reduce((sum, { totalCostDiamond }) => sum + totalCostDiamond, 0)
  }

  /** For who has given much away today; '' for anybody else. */
  riskTipFor(userId: string): string {
    const { enabled, dailyWarnDiamond } = this.#limits
    const isMuch = enabled && this.#givenToday(userId) >= dailyWarnDiamond
    return isMuch ? '今日打赏金额已较高，请理性消费' : ''
  }

  /** Charges the sender, once however often it is asked for. `isNew` is false for what was given before. */
  give(senderId: string, order: GiftOrder): { readonly record: GiftRecord; readonly isNew: boolean } {
    const { giftId, ...wish } = order
    const earlier = this.#sentBy(senderId).find(
      ({ clientRequestId }) => clientRequestId === wish.clientRequestId,
    )
    if (earlier && wish.clientRequestId !== '') return { record: earlier, isNew: false }

    const gift = this.availableIn(wish.giftScene).find(({ id }) => id === giftId)
    if (!gift) throw new ApiError(404, '礼物不存在')
    if (!this.#sandbox.service(Accounts).findOpen(wish.receiverId)) throw new ApiError(404, '收礼用户不存在')
    if (wish.receiverId === senderId) throw new ApiError(400, '不能给自己送礼物')
    const blacklist = this.#sandbox.service(Blacklist)
    if (blacklist.has(wish.receiverId, senderId)) throw new ApiError(403, '对方暂时无法接收你的礼物')
    if (!Number.isInteger(wish.quantity) || wish.quantity < 1) throw new ApiError(400, '礼物数量不正确')

    const totalCostDiamond = gift.priceDiamond * wish.quantity
    const { enabled, dailyLimitDiamond } = this.#limits
    if (enabled && this.#givenToday(senderId) + totalCostDiamond > dailyLimitDiamond)
      throw new ApiError(403, '今日打赏已达上限，请明日再试')
    const id = `gift-${this.#records.nextNumber()}`
    const purpose = (verb: string) => ({
      scene: 'GIFT',
      title: `${verb}${gift.name} ×${wish.quantity}`,
      bizId: id,
    })
    this.#sandbox.service(Diamonds).spend(senderId, totalCostDiamond, purpose('赠送'))
    const income = this.#sandbox.service(Income).earn(wish.receiverId, totalCostDiamond, purpose('收到'))
    const record = {
      ...wish,
      id,
      senderId,
      gift,
      totalCostDiamond,
      receiverIncomeAmount: yuanText(income),
      commissionRate,
      createTime: localTime(this.#sandbox.now()),
    }
    this.#records.set(id, record)
    const wall = this.wallOf(wish.receiverId)
    this.#walls.set(wish.receiverId, { ...wall, [gift.id]: (wall[gift.id] ?? 0) + wish.quantity })
    return { record, isNew: true }
  }
}

function settleWalls(userIds: readonly string[], walls: Table<GiftWall>): void {
  const dice = new Dice(31)
  for (const userId of userIds) {
    // The dearer a gift, the fewer have it.
    const some = gifts.filter((_, place) => dice.roll(0, gifts.length) > place)
    const counts = some.map(({ id, priceDiamond }) => [id, dice.roll(1, 1 + Math.ceil(300 / priceDiamond))])
    walls.set(userId, Object.fromEntries(counts))
  }
}
