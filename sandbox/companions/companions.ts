import { Accounts } from '../accounts/accounts'
import { residents } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { findSkill, groupOf, voices } from '../skills/catalogue'

/** A skill that a companion offers. Prices are diamonds. */
export interface CompanionSkill {
  readonly id: string
  readonly userId: string
  readonly skillId: string
  readonly level: string
  readonly introduction: string
  readonly coverUrl: string
  readonly price: number
  readonly unit: string
  /** What the first order costs; 0 without such an offer. */
  readonly firstOrderPrice: number
  /** Of 5. */
  readonly rating: number
  readonly orderCount: number
}

export const OnlineState = { online: '在线', busy: '接单中', offline: '刚刚在线' } as const
export type OnlineState = keyof typeof OnlineState

/** Who can be booked, for what, and at which price. */
export class Companions {
  readonly #skills: Table<CompanionSkill>
  readonly #skillsOf
  readonly #states: Table<OnlineState>

  constructor(sandbox: Sandbox) {
    this.#skills = sandbox.world.table('companion_skills')
    this.#skillsOf = this.#skills.index(({ userId }) => userId)
    this.#states = sandbox.world.table('companion_states')
    if (this.#skills.isNew) settle(sandbox.service(Accounts), this.#skills, this.#states)
  }

  skills(): readonly CompanionSkill[] {
    return this.#skills.all()
  }

  findSkill(id: string): CompanionSkill | undefined {
    return this.#skills.get(id)
  }

  skillsOf(userId: string): readonly CompanionSkill[] {
    return this.#skillsOf(userId)
  }

  stateOf(userId: string): OnlineState {
    return this.#states.get(userId) ?? 'offline'
  }
}

export const priceText = ({ price, unit }: CompanionSkill): string => `${price}钻/${unit}`

/** What each unit costs, from and to. */
const prices: Readonly<Record<string, readonly [number, number]>> = {
  局: [12, 39],
  小时: [39, 99],
  半小时: [25, 69],
  场: [59, 128],
  首: [9, 29],
  次: [6, 20],
}

function settle(accounts: Accounts, skills: Table<CompanionSkill>, states: Table<OnlineState>): void {
  const dice = new Dice(7)
  for (const { mobile, skillIds } of residents) {
    const account = accounts.findBy('mobile', mobile)
    if (!account) continue
    const { userId, gender, introduction, photos } = account
    states.set(userId, dice.pick(['online', 'online', 'online', 'busy', 'offline']))
    for (const [at, skillId] of skillIds.entries()) {
      const skill = findSkill(skillId)
      if (!skill) continue
      const price = dice.roll(...(prices[skill.unit] ?? [20, 60]))
      const id = `${userId}-${skillId}`
      skills.set(id, {
        id,
        userId,
        skillId,
        level: dice.pick((groupOf(skillId)?.id === 'voice' && voices[gender]) || skill.levels),
        introduction: at === 0 ? introduction : dice.pick(openings(skill.name)),
        coverUrl: photos[at % photos.length] ?? account.avatar,
        price,
        unit: skill.unit,
        firstOrderPrice: dice.roll(0, 2) > 0 ? Math.max(1, Math.round(price * 0.3)) : 0,
        rating: dice.roll(46, 50) / 10,
        orderCount: dice.roll(8, 2600),
      })
    }
  }
}

const openings = (name: string) => [
  `${name}随叫随到，今晚有空`,
  `想玩${name}？我来陪你`,
  `${name}老手，新朋友首单优惠`,
  `${name}接单中，不满意重来`,
  `认真陪你${name}，全程开麦`,
  `${name}也很拿手，试一次就知道`,
]
