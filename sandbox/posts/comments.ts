import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Dice } from '../core/dice'
import { newestFirst } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { type Post, Posts } from './posts'
import { sampleComments } from './sample_comments'

export interface Comment {
  readonly id: string
  readonly postId: string
  readonly userId: string
  readonly text: string
  /** The comment that this one answers; '' for none. */
  readonly parentId: string
  /** Epoch milliseconds. */
  readonly publishedAt: number
}

/** What people write below posts. */
export class Comments {
  readonly #comments: Table<Comment>
  readonly #below
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#comments = sandbox.world.table('post_comments')
    this.#below = this.#comments.index(({ postId }) => postId, newestFirst)
    if (this.#comments.isNew) {
      this.#settle(sandbox.service(Posts).all(), residentIds(sandbox.service(Accounts)))
    }
  }

  find(id: string): Comment | undefined {
    return this.#comments.get(id)
  }

  /** The newest first. */
  below(postId: string): readonly Comment[] {
    return this.#below(postId)
  }

  add(comment: Omit<Comment, 'id' | 'publishedAt'>, publishedAt = this.#now()): Comment {
    const id = `comment-${this.#comments.nextNumber()}`
    const added = { ...comment, id, publishedAt }
    this.#comments.set(id, added)
    return added
  }

  #settle(posts: readonly Post[], people: readonly string[]): void {
    const dice = new Dice(23)
    for (const { id: postId, authorUserId, publishedAt } of posts) {
      const others = dice.shuffle(people.filter((id) => id !== authorUserId))
      const texts = dice.shuffle(sampleComments).slice(0, dice.roll(0, 5))
      const minutes = (this.#now() - publishedAt) / 60_000
      for (const [at, text] of texts.entries()) {
        const time = publishedAt + Math.round(((at + 1) / (texts.length + 1)) * minutes) * 60_000
        this.add({ postId, userId: others[at] ?? '', text, parentId: '' }, time)
      }
    }
  }
}
