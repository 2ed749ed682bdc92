import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Companions } from './companions'

/** What a buyer says of a finished order. */
export interface Review {
  readonly orderId: string
  readonly companionId: string
  readonly companionSkillId: string
  readonly reviewerId: string
  /** Of 5. */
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
    this.#of = this.#reviews.index(({ companionId }) => companionId)
    this.#ofSkill = this.#reviews.index(({ companionSkillId }) => companionSkillId)
    if (this.#reviews.isNew) this.#settle(sandbox)
  }

  /** One for each order: a second takes the place of the first. */
  write(review: Review): void {
    this.#reviews.set(review.orderId, review)
  }

  /** The newest first. */
  of(companionId: string): readonly Review[] {
    return this.#of(companionId).toSorted((a, b) => b.createdAt - a.createdAt)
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
    for (const { id, userId } of sandbox.service(Companions).publishedSkills()) {
      const reviewers = dice.shuffle(buyers.filter((buyer) => buyer !== userId)).slice(0, dice.roll(2, 6))
      for (const [at, reviewerId] of reviewers.entries()) {
        const [content, ...tags] = dice.pick(sayings)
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

const sayings: readonly (readonly [content: string, ...tags: string[]])[] = [
  ['全程没有不耐烦，输了还安慰我，下次还来。', '有耐心', '态度好'],
  ['准时上线，一句废话没有，直接带飞。', '准时', '技术好'],
  ['声音比照片还好听，聊着聊着就不困了。', '声音好听'],
  ['新手友好，会先问清楚想怎么玩。', '有耐心', '讲得清楚'],
  ['笑点特别低，气氛一直很好。', '有趣', '气氛好'],
  ['本来只想下一单，结果续了三次。', '回头客'],
  ['很会照顾人的情绪，今天心情好多了。', '温柔', '会倾听'],
  ['配合默契，像认识很久的队友。', '有默契', '技术好'],
  ['说到做到，约好几点就是几点。', '准时'],
  ['讲解很细，结束后还发了小结给我。', '讲得清楚', '用心'],
  ['有点慢热，熟了以后特别好玩。', '有趣'],
  ['性价比很高，推荐给朋友了。', '推荐'],
]
