import { EventStream } from '../../src/lib_base/util/event_stream'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { unitTemplates } from '../skills/unit_templates'
import { Presence } from './presence'
import { settle } from './sample_companions'

/** Who has applied to be booked. */
export interface Companion {
  readonly userId: string
  readonly applicationStatus: 'PENDING_APPROVAL' | 'APPROVED' | 'REJECTED'
  /** Epoch milliseconds; 0 before. */
  readonly approvedAt: number
  readonly acceptsOrders: boolean
  /** Others can see whether they are online. */
  readonly showsOnline: boolean
  /** The companion's skills in the order of their choice, the main one first. */
  readonly companionSkillIds: readonly string[]
}

/** A skill that a companion offers or wants to. */
export interface CompanionSkill {
  readonly id: string
  readonly userId: string
  /** The id that the skill has in the catalogue. */
  readonly skillId: string
  /** False while the companion hides it. */
  readonly isOnShelf: boolean
  readonly acceptsOrders: boolean
  /** What buyers see and pay for; undefined before the first approval. */
  readonly published?: SkillOffer
  /** What is to take its place: still being written, under review, or refused. */
  readonly draft?: SkillOffer
  /** How far the draft's review is. */
  readonly reviewStatus: 'NONE' | 'DRAFT' | 'PENDING_APPROVAL' | 'REJECTED'
  readonly reviewRemark: string
  /** Epoch milliseconds; 0 before. */
  readonly submittedAt: number
  readonly approvedAt: number
  /** Finished orders. */
  readonly orderCount: number
}

export interface SkillOffer {
  /** One of the catalogue skill's levels. */
  readonly levelId: string
  readonly introduction: string
  /** They prove the level. */
  readonly screenshotUrls: readonly string[]
  readonly voiceUrl: string
  readonly voiceSeconds: number
  /** In the order in which they are shown. */
  readonly serviceItems: readonly ServiceItem[]
  /** What a buyer's first order with this companion costs less; 0 without such an offer. */
  readonly firstOrderDiscount: number
  readonly bonusRules: readonly BonusRule[]
}

export interface ServiceItem {
  readonly id: string
  /** The id that the companion's phone gave a new service, so that sending it again makes no second one. */
  readonly localId?: string
  readonly name: string
  readonly description: string
  readonly priceTierId: string
  /** Diamonds, as the tier says. */
  readonly unitPrice: number
  /** One of `unitTemplates`. */
  readonly unitId: string
}

/** Who orders `reachCount` units gets `giftCount` more. */
export interface BonusRule {
  readonly reachCount: number
  readonly giftCount: number
}

/** A skill that others can see. */
export type PublishedSkill = CompanionSkill & { readonly published: SkillOffer }

/** For so long somebody was here "just now". */
const JUST_NOW_MS = 10 * 60_000
const stateTexts = { online: '在线', busy: '接单中', offline: '刚刚在线', hidden: '' } as const
type OnlineState = keyof typeof stateTexts

/** Who can be booked, for what, and at which price. */
export class Companions {
  /** Somebody offers more or less than before. Gives the user's id. */
  readonly changed = new EventStream<string>()
  readonly #accounts: Accounts
  readonly #companions: Table<Companion>
  readonly #skills: Table<CompanionSkill>
  readonly #skillsOf
  readonly #offering
  readonly #inReview
  readonly #presence: Presence
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    const accounts = sandbox.service(Accounts)
    this.#accounts = accounts
    this.#presence = sandbox.service(Presence)
    this.#now = sandbox.now
    this.#companions = sandbox.world.table('companions')
    this.#skills = sandbox.world.table('offered_skills')
    this.#skillsOf = this.#skills.index(({ userId }) => userId)
    this.#offering = this.#skills.index(
      ({ skillId }) => skillId,
      (a, b) => b.orderCount - a.orderCount,
    )
    this.#inReview = this.#skills.index(({ reviewStatus }) => reviewStatus)
    if (this.#companions.isNew) settle(accounts, this.#companions, this.#skills, sandbox.now())
    accounts.describe((userId) => ({ companionSummary: this.#summary(userId) }))
  }

  /** Undefined for who never applied. */
  find(userId: string): Companion | undefined {
    return this.#companions.get(userId)
  }

  /** Throws for whoever isn't an approved companion. */
  approved(userId: string): Companion {
    const companion = this.find(userId)
    if (companion?.applicationStatus !== 'APPROVED') throw new ApiError(403, '你还不是陪玩师')
    return companion
  }

  set(companion: Companion): void {
    this.#companions.set(companion.userId, companion)
    this.changed.emit(companion.userId)
  }

  /** Everything that anybody offers. */
  publishedSkills(): readonly PublishedSkill[] {
    return this.#skills.all().filter((skill) => this.#isPublished(skill))
  }

  /** Who offers a skill of the catalogue, the one with most orders first. */
  offering(skillId: string): readonly PublishedSkill[] {
    return this.#offering(skillId).filter((skill) => this.#isPublished(skill))
  }

  /** Sorts what was offered first to the front. */
  byAge = (a: CompanionSkill, b: CompanionSkill): number =>
    this.#skills.placeOf(a.id) - this.#skills.placeOf(b.id)

  /** What others see of a companion's skills, in the companion's order. */
  publishedSkillsOf(userId: string): readonly PublishedSkill[] {
    return this.skillsOf(userId).filter((skill) => this.#isPublished(skill))
  }

  findPublishedSkill(id: string): PublishedSkill | undefined {
    const skill = this.#skills.get(id)
    return skill && this.#isPublished(skill) ? skill : undefined
  }

  /** Hidden, new and refused ones too, in the companion's order. */
  skillsOf(userId: string): readonly CompanionSkill[] {
    const order = this.find(userId)?.companionSkillIds ?? []
    return this.#skillsOf(userId).toSorted((a, b) => order.indexOf(a.id) - order.indexOf(b.id))
  }

  skillsInReview(): readonly CompanionSkill[] {
    return this.#inReview('PENDING_APPROVAL')
  }

  findSkill(id: string): CompanionSkill | undefined {
    return this.#skills.get(id)
  }

  setSkill(skill: CompanionSkill): void {
    this.#skills.set(skill.id, skill)
    this.changed.emit(skill.userId)
  }

  /** Both the companion and the skill must be open for orders. */
  canOrder({ userId, acceptsOrders }: PublishedSkill): boolean {
    return acceptsOrders && this.find(userId)?.acceptsOrders === true
  }

  /** Another portrait for each of the companion's skills. */
  coverOf({ userId, id }: CompanionSkill): string {
    const { photos = [], avatar = '' } = this.#accounts.find(userId) ?? {}
    const place = Math.max(0, this.find(userId)?.companionSkillIds.indexOf(id) ?? 0)
    return photos[place % photos.length] ?? avatar
  }

  stateOf(userId: string): OnlineState {
    return this.find(userId)?.showsOnline === false ? 'hidden' : this.#presence.of(userId).state
  }

  /** "在线"; nothing for who has left, once that isn't just now. */
  stateTextOf(userId: string): string {
    const state = this.stateOf(userId)
    const { lastActiveAt = 0 } = this.#presence.of(userId)
    return state === 'offline' && this.#now() - lastActiveAt > JUST_NOW_MS ? '' : stateTexts[state]
  }

  #isPublished(skill: CompanionSkill): skill is PublishedSkill {
    const isApproved = this.find(skill.userId)?.applicationStatus === 'APPROVED'
    return isApproved && skill.isOnShelf && skill.published !== undefined
  }

  #summary(userId: string): object {
    const companion = this.find(userId)
    return {
      applicationStatus: companion?.applicationStatus ?? 'NOT_APPLIED',
      canSwitchPanel: companion?.applicationStatus === 'APPROVED',
      onlineVisibilityStatus: companion && (companion.showsOnline ? 'ONLINE' : 'HIDDEN'),
      acceptOrderStatus: companion && (companion.acceptsOrders ? 'AVAILABLE' : 'UNAVAILABLE'),
      displayOnlineStatus: this.stateTextOf(userId),
      primaryCompanionSkillId: companion?.companionSkillIds[0],
    }
  }
}

/** What lists name the price of, and what is chosen unless the buyer takes another. */
export const cheapestItem = ({ serviceItems }: SkillOffer): ServiceItem | undefined =>
  serviceItems.toSorted((a, b) => a.unitPrice - b.unitPrice)[0]

export const unitName = ({ unitId }: ServiceItem): string =>
  unitTemplates.find(({ id }) => id === unitId)?.name ?? ''

/** "30钻/局" */
export const itemPriceText = (item: ServiceItem | undefined): string =>
  item ? `${item.unitPrice}钻/${unitName(item)}` : ''

export const priceText = (offer: SkillOffer): string => itemPriceText(cheapestItem(offer))

/** "首单9钻", or nothing for who has ordered from the companion before. */
export function firstOrderText(offer: SkillOffer, isFirst: boolean): string {
  const { unitPrice = 0 } = cheapestItem(offer) ?? {}
  const { firstOrderDiscount: discount } = offer
  return isFirst && discount > 0 ? `首单${Math.max(0, unitPrice - discount)}钻` : ''
}
