import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Companions } from './companions'
import { type Saying, sayingsOf } from './sample_reviews'

/** What a buyer says of a finished order. */
export interface Review {
  readonly orderId: string
  readonly companionId: string
  readonly companionSkillId: string
  readonly reviewerId: string
  /** From 1 to 5. */
  readonly score: number
  readonly content: string
  readonly tags: readonly string[]
  /** Epoch milliseconds. */
  readonly createdAt: number
}

export class Reviews {
  readonly #reviews: Table<Review>
  readonly #of
  readonly #ofSkill

  constructor(sandbox: Sandbox) {
    this.#reviews = sandbox.world.table('reviews')
    const newestFirst = (a: Review, b: Review) => b.createdAt - a.createdAt
    this.#of = this.#reviews.index(({ companionId }) => companionId, newestFirst)
    this.#ofSkill = this.#reviews.index(({ companionSkillId }) => companionSkillId, newestFirst)
    if (this.#reviews.isNew) this.#settle(sandbox)
  }

  /** One for each order: a second takes the place of the first. */
  write(review: Review): void {
    this.#reviews.set(review.orderId, review)
  }

  /** The newest first. */
  of(companionId: string): readonly Review[] {
    return this.#of(companionId)
  }

  /** The newest first. */
  ofSkill(companionSkillId: string): readonly Review[] {
    return this.#ofSkill(companionSkillId)
  }

  /** The average of a skill's scores; undefined before the first. */
  rating(companionSkillId: string): number | undefined {
    const reviews = this.#ofSkill(companionSkillId)
    if (reviews.length === 0) return undefined
    return reviews.reduce((sum, { score }) => sum + score, 0) / reviews.length
  }

  /** What residents have said of each other's skills. */
  #settle(sandbox: Sandbox): void {
    const dice = new Dice(23)
    const buyers = residentIds(sandbox.service(Accounts))
    for (const { id, userId, skillId } of sandbox.service(Companions).publishedSkills()) {
      const reviewers = dice.shuffle(buyers.filter((buyer) => buyer !== userId)).slice(0, dice.roll(2, 6))
      for (const [at, reviewerId] of reviewers.entries()) {
        // Nobody reads the same twice about one skill, and rarely about one companion.
        const wear = ([content]: Saying) =>
          this.#of(userId)
            .filter((review) => review.content === content)
            .reduce((sum, { companionSkillId }) => sum + (companionSkillId === id ? 100 : 1), 0)
        const sayings = dice.shuffle(sayingsOf(skillId)).sort((a, b) => wear(a) - wear(b))
        const [[content, ...tags] = ['']] = sayings
        this.write({
          orderId: `earlier-${id}-${at}`,
          companionId: userId,
          companionSkillId: id,
          reviewerId,
          score: dice.pick([5, 5, 5, 5, 4]),
          content,
          tags,
          createdAt: sandbox.now() - dice.roll(1, 90) * 86_400_000 - dice.roll(1, 80_000) * 1000,
        })
      }
    }
  }
}
