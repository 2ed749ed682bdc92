import { Accounts } from '../accounts/accounts'
import { residents } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'
import { findSkill, groupOf, voices } from '../skills/catalogue'

/** A skill that a companion offers. Prices are diamonds. */
export interface CompanionSkill {
  readonly id: string
  readonly userId: string
  readonly skillId: string
  level: string
  introduction: string
  coverUrl: string
  price: number
  unit: string
  /** What the first order costs; 0 without such an offer. */
  firstOrderPrice: number
  /** Of 5. */
  rating: number
  orderCount: number
}

export const OnlineState = { online: '在线', busy: '接单中', offline: '刚刚在线' } as const
export type OnlineState = keyof typeof OnlineState

interface Stored {
  readonly skills: Record<string, CompanionSkill>
  readonly states: Record<string, OnlineState>
}

/** Who can be booked, for what, and at which price. */
export class Companions {
  readonly #slice: Slice<Stored>

  constructor(sandbox: Sandbox) {
    this.#slice = sandbox.world.slice('companions', () => settle(sandbox.service(Accounts)))
  }

  skills(): readonly CompanionSkill[] {
    return Object.values(this.#slice.data.skills)
  }

  findSkill(id: string): CompanionSkill | undefined {
    return this.#slice.data.skills[id]
  }

  skillsOf(userId: string): readonly CompanionSkill[] {
    return this.skills().filter((skill) => skill.userId === userId)
  }

  stateOf(userId: string): OnlineState {
    return this.#slice.data.states[userId] ?? 'offline'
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

function settle(accounts: Accounts): Stored {
  const dice = new Dice(7)
  const stored: Stored = { skills: {}, states: {} }
  for (const { mobile, skillIds } of residents) {
    const account = accounts.findBy('mobile', mobile)
    if (!account) continue
    const { userId, gender, introduction, photos } = account
    stored.states[userId] = dice.pick(['online', 'online', 'online', 'busy', 'offline'])
    for (const [at, skillId] of skillIds.entries()) {
      const skill = findSkill(skillId)
      if (!skill) continue
      const price = dice.roll(...(prices[skill.unit] ?? [20, 60]))
      const id = `${userId}-${skillId}`
      stored.skills[id] = {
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
      }
    }
  }
  return stored
}

const openings = (name: string) => [
  `${name}随叫随到，今晚有空`,
  `想玩${name}？我来陪你`,
  `${name}老手，新朋友首单优惠`,
  `${name}接单中，不满意重来`,
  `认真陪你${name}，全程开麦`,
  `${name}也很拿手，试一次就知道`,
]
