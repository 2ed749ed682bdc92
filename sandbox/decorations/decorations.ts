import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { ApiError } from '../core/api'
import { Dice } from '../core/dice'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { leadsABoard } from '../home/leaderboards'
import { Diamonds } from '../wallet/diamonds'
import { type Decoration, type DecorationType, decorations } from './catalogue'

const DAY = 24 * 3_600_000

/** What somebody has, or had until its time was over. */
export interface Possession {
  readonly userId: string
  readonly itemId: string
  readonly type: DecorationType
  readonly ownedAt: number
  /** Null means for ever. */
  readonly endsAt: number | null
  /** At most one of each type is worn. */
  readonly isWorn: boolean
}

export interface DecorationOrder {
  readonly itemId: string
  readonly optionId: string
  /** An order with the same one is the first, asked for again. */
  readonly clientRequestId: string
}

/** Who has which decorations, and what they wear. All that others see of it comes from here. */
export class Decorations {
  readonly #sandbox: Sandbox
  readonly #possessions: Table<Possession>
  readonly #of

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#possessions = sandbox.world.table('decorations')
    this.#of = this.#possessions.index(({ userId }) => userId)
    const accounts = sandbox.service(Accounts)
    if (this.#possessions.isNew) {
      for (const gift of wardrobes(residentIds(accounts), sandbox.now())) this.#keep(gift)
    }
    accounts.describe((userId) => ({
      avatarFrameSnapshot: this.wornLook(userId, 'AVATAR_FRAME'),
      chatBubbleSnapshot: this.wornLook(userId, 'CHAT_BUBBLE'),
    }))
  }

  /** Finds also what somebody had until its time was over. */
  find(userId: string, itemId: string): Possession | undefined {
    return this.#possessions.get(keyOf(userId, itemId))
  }

  worn(userId: string, type: DecorationType): Possession | undefined {
    return this.#of(userId).find((each) => each.type === type && each.isWorn && this.isOwned(each))
  }

  isOwned({ endsAt }: Possession): boolean {
    return endsAt === null || endsAt > this.#sandbox.now()
  }

  /** Why somebody can't buy it; '' when they can. */
  refusalFor(userId: string, { isForLeader }: Decoration): string {
    return isForLeader && !leadsABoard(this.#sandbox, userId) ? '榜单第一可购' : ''
  }

  /** Paid once, however often it is asked for. Who wears nothing of its kind wears it from then on. */
  buy(userId: string, { itemId, optionId, clientRequestId }: DecorationOrder): DecorationType {
    const item = decorations.find(({ id }) => id === itemId)
    const option = item?.options.find((each) => each.optionId === optionId)
    if (!item || !option) throw new ApiError(404, '该装扮已下架')
    if (clientRequestId === '') throw new ApiError(400, '缺少请求编号')
    const diamonds = this.#sandbox.service(Diamonds)
    const bizId = `decoration-${userId}-${clientRequestId}`
    const { type } = item
    if (diamonds.entriesFor(bizId).length > 0) return type

    const refusal = this.refusalFor(userId, item)
    if (refusal !== '') throw new ApiError(403, refusal)
    const known = this.find(userId, itemId)
    const owned = known && this.isOwned(known) ? known : undefined
    if (owned?.endsAt === null) throw new ApiError(400, '你已永久拥有该装扮')
    const purpose = { scene: 'DECORATION', title: `购买${item.name}`, bizId }
    diamonds.spend(userId, option.priceDiamonds, purpose)

    const now = this.#sandbox.now()
    this.#keep({
      userId,
      itemId,
      type,
      ownedAt: owned?.ownedAt ?? now,
      endsAt: option.durationDays === 0 ? null : (owned?.endsAt ?? now) + option.durationDays * DAY,
      isWorn: owned?.isWorn || !this.worn(userId, type),
    })
    return type
  }

  putOn(userId: string, itemId: string): DecorationType {
    const possession = this.find(userId, itemId)
    if (!possession) throw new ApiError(403, '你还没有这件装扮')
    if (!this.isOwned(possession)) throw new ApiError(403, '该装扮已过期，请重新购买')
    this.takeOff(userId, possession.type)
    this.#keep({ ...possession, isWorn: true })
    return possession.type
  }

  takeOff(userId: string, type: DecorationType): void {
    for (const each of this.#of(userId)) {
      if (each.type === type && each.isWorn) this.#keep({ ...each, isWorn: false })
    }
  }

  /** As others see it; null for who wears nothing of the kind. */
  wornLook(userId: string, type: DecorationType): object | null {
    const worn = this.worn(userId, type)
    const item = decorations.find(({ id }) => id === worn?.itemId)
    if (!worn || !item) return null
    const expireAt = worn.endsAt === null ? '' : localTime(worn.endsAt)
    return { itemId: item.id, name: item.name, ...item.look, expireAt }
  }

  #keep(possession: Possession): void {
    this.#possessions.set(keyOf(possession.userId, possession.itemId), possession)
  }
}

const keyOf = (userId: string, itemId: string) => `${userId} ${itemId}`

/** What those who live here from the start have put on. */
function wardrobes(userIds: readonly string[], ownedAt: number): readonly Possession[] {
  const dice = new Dice(47)
  const onSale = decorations.filter(({ isForLeader }) => !isForLeader)
  const types = [...new Set(onSale.map(({ type }) => type))]
  return userIds.flatMap((userId) =>
    types
      .filter(() => dice.roll(1, 5) <= 2)
      .map((type) => {
        const { id } = dice.pick(onSale.filter((item) => item.type === type))
        return { userId, itemId: id, type, ownedAt, endsAt: null, isWorn: true }
      }),
  )
}
