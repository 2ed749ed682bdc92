import { Accounts } from '../accounts/accounts'
import { Companions, firstOrderText, OnlineState, priceText } from '../companions/companions'
import { Reviews } from '../companions/reviews'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { coverOf } from '../posts/post_item'
import { Posts } from '../posts/posts'
import { openRooms } from '../rooms/open_rooms'
import { findSkill, groupOf } from '../skills/catalogue'
import { promotions } from './promotions'

interface FeedPage {
  readonly items: readonly object[]
  readonly nextCursor: string
  readonly hasMore: boolean
}

/** "COMPANION:10001-canyon": what an entry is, and which one. */
type Entry = string

/** It begins with so many companions, for those who ask for a few entries only. */
const firstOffers = 3

/**
 * The recommendations of the home page. Their order is settled once, so that page after page nothing comes twice;
 * a cursor is a place in it.
 */
export class HotFeed {
  readonly #sandbox: Sandbox
  readonly #entries: readonly Entry[]

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#entries = sandbox.world.value('hot_feed', () => this.#settle()).value
  }

  page(userId: string, cursor: string, size: number): FeedPage {
    if (!/^\d{0,9}$/.test(cursor)) throw new ApiError(400, '游标不正确')
    const items: object[] = []
    let place = Number(cursor)
    for (; place < this.#entries.length && items.length < size; place++) {
      const item = this.#show(this.#entries[place] ?? '', userId)
      if (item) items.push(item)
    }
    const hasMore = place < this.#entries.length
    return { items, nextCursor: hasMore ? String(place) : '', hasMore }
  }

  /** Each kind is spread evenly; a companion's further skills come after everybody's first. */
  #settle(): readonly Entry[] {
    const companions = this.#sandbox.service(Companions)
    const skills = companions.publishedSkills().map((skill) => ({
      skill,
      rank: companions.publishedSkillsOf(skill.userId).indexOf(skill),
    }))
    const offers = skills.sort((a, b) => a.rank - b.rank).map(({ skill }) => `COMPANION:${skill.id}`)
    const kinds = [
      offers.slice(firstOffers),
      this.#sandbox
        .service(Posts)
        .all()
        .map(({ id }) => `DYNAMIC:${id}`),
      openRooms(this.#sandbox).map(({ id }) => `VOICE_ROOM:${id}`),
    ]
    const entries = kinds
      .flatMap((kind) => kind.map((entry, at) => ({ entry, place: (at + 0.5) / kind.length })))
      .sort((a, b) => a.place - b.place)
      .map(({ entry }) => entry)
    entries.unshift(...offers.slice(0, firstOffers))
    for (const { id, type, place } of promotions) entries.splice(place, 0, `${type}:${id}`)
    return entries
  }

  /** Undefined for what is gone, and for what the user offers: nobody books themselves. */
  #show(entry: Entry, userId: string): object | undefined {
    const [type = '', id = ''] = entry.split(':')
    const show = { COMPANION: this.#companion, DYNAMIC: this.#post, VOICE_ROOM: this.#room }[type]
    const payload = show
      ? show.call(this, id, userId)
      : promotions.find((promotion) => promotion.id === id)?.content
    return payload && { id: entry, type, data: payload }
  }

  #companion(id: string, userId: string): object | undefined {
    const companions = this.#sandbox.service(Companions)
    const offered = companions.findPublishedSkill(id)
    const skill = offered && findSkill(offered.skillId)
    const author = offered && this.#author(offered.userId)
    if (!skill || !author || offered.userId === userId) return undefined
    const offer = offered.published
    const firstOrderPriceText = firstOrderText(offer)
    const rating = this.#sandbox.service(Reviews).rating(id)?.toFixed(1) ?? '暂无'
    const level = skill.levels.find((each) => each.id === offer.levelId)?.name
    return {
      userId: offered.userId,
      companionSkillId: id,
      imageUrl: companions.coverOf(offered),
      gameLabel: skill.name,
      firstOrderPriceText,
      priceText: priceText(offer),
      // The card shows the first order's price as a bare number before this line.
      rateText: `${firstOrderPriceText ? '首单价 · ' : ''}好评 ${rating}`,
      content: offer.introduction,
      topicLabel: `${skill.name} · ${level}`,
      author,
      trailingLabel: OnlineState[companions.stateOf(offered.userId)],
      accentColor: groupOf(skill.id)?.color,
    }
  }

  #post(id: string): object | undefined {
    const post = this.#sandbox.service(Posts).find(id)
    const author = post && this.#author(post.authorUserId)
    if (!author) return undefined
    const timeLabel = timeAgo(this.#sandbox.now() - post.publishedAt)
    return {
      dynamicId: post.id,
      content: post.text,
      imageUrl: coverOf(post),
      topicLabel: findSkill(post.skillId)?.name ?? '动态',
      author,
      timeLabel,
      likeCountText: String(post.likeCount),
      trailingLabel: `${post.likeCount}赞`,
    }
  }

  #room(id: string): object | undefined {
    const room = openRooms(this.#sandbox).find((each) => each.id === id)
    return (
      room && {
        roomId: room.id,
        roomType: 'audio11Seat',
        coverUrl: room.coverUrl,
        title: room.name,
        speakerAvatars: room.people.map(({ avatar }) => avatar),
      }
    )
  }

  #author(userId: string) {
    const account = this.#sandbox.service(Accounts).find(userId)
    return account && { userId, nickname: account.nickname, avatarUrl: account.avatar }
  }
}

function timeAgo(ms: number): string {
  const minutes = Math.floor(ms / 60_000)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  return minutes < 24 * 60 ? `${Math.floor(minutes / 60)}小时前` : `${Math.floor(minutes / 1440)}天前`
}
