import { EventStream } from '../../src/lib_base/util/event_stream'
import { Accounts } from '../accounts/accounts'
import { residents } from '../accounts/people'
import { ApiError } from '../core/api'
import { Dice } from '../core/dice'
import { newestFirst } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { samplePosts } from './sample_posts'

interface PostVideo {
  readonly url: string
  readonly coverUrl: string
}

export interface Post {
  readonly id: string
  readonly authorUserId: string
  readonly text: string
  readonly imageUrls: readonly string[]
  /** In place of pictures. */
  readonly video?: PostVideo
  /** Width over height of the video or the first picture. */
  readonly aspectRatio: number
  /** The catalogue skill that the post is about; '' without one. */
  readonly skillId: string
  /** Epoch milliseconds. */
  readonly publishedAt: number
  readonly likeCount: number
}

export type NewPost = Omit<Post, 'id' | 'publishedAt' | 'likeCount' | 'aspectRatio'> &
  Partial<Pick<Post, 'aspectRatio'>>

/** What people have posted. */
export class Posts {
  readonly published = new EventStream<Post>()
  readonly #posts: Table<Post>
  readonly #by
  readonly #newest
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#posts = sandbox.world.table('posts', { aspectRatio: 1 })
    this.#by = this.#posts.index(({ authorUserId }) => authorUserId, newestFirst)
    this.#newest = this.#posts.index(() => '', newestFirst)
    if (this.#posts.isNew) settle(this.#posts, sandbox.service(Accounts), sandbox.now())
  }

  all(): readonly Post[] {
    return this.#posts.all()
  }

  /** The newest first. */
  newest(): readonly Post[] {
    return this.#newest('')
  }

  find(id: string): Post | undefined {
    return this.#posts.get(id)
  }

  /** Throws when the post is gone. */
  get(id = ''): Post {
    const post = this.find(id)
    if (!post) throw new ApiError(404, '动态已删除')
    return post
  }

  /** The newest first. */
  by(userId: string): readonly Post[] {
    return this.#by(userId)
  }

  publish(post: NewPost): Post {
    const id = `post-${this.#posts.nextNumber()}`
    const published = { aspectRatio: 1, ...post, id, publishedAt: this.#now(), likeCount: 0 }
    this.#posts.set(id, published)
    this.published.emit(published)
    return published
  }

  countLikes(id: string, likeCount: number): void {
    this.#posts.update(id, { likeCount })
  }

  delete(id: string): void {
    this.#posts.delete(id)
  }
}

const HOUR = 3_600_000

/** A post about a skill is by somebody who offers it; the others come from everybody in turn. */
function settle(posts: Table<Post>, accounts: Accounts, now: number): void {
  const dice = new Dice(11)
  const everybody = dice.shuffle(residents)
  let hoursAgo = 0
  for (const [at, [scene, text, skillId = '']] of samplePosts.entries()) {
    const able = everybody.filter((resident) => skillId !== '' && resident.skillIds.includes(skillId))
    const resident = able.length > 0 ? dice.pick(able) : everybody[at % everybody.length]
    const author = resident && accounts.findBy('mobile', resident.mobile)
    if (!author) continue
    hoursAgo += dice.roll(1, 20) / 10
    const id = `post-${posts.nextNumber()}`
    posts.set(id, {
      id,
      authorUserId: author.userId,
      text,
      imageUrls: scene === '' ? [] : [`/media/posts/${at + 1}.webp`],
      aspectRatio: 1,
      skillId,
      publishedAt: now - Math.round(hoursAgo * HOUR),
      likeCount: Math.round((dice.roll(30, 400) / 10) ** 2),
    })
  }
}
