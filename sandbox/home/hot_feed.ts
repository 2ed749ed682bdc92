import { Accounts } from '../accounts/accounts'
import { Companions, firstOrderText, OnlineState, priceText } from '../companions/companions'
import { Reviews } from '../companions/reviews'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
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

/** The recommendations of the home page. Their order stays, so that page after page nothing comes twice. */
export class HotFeed {
  readonly #sandbox: Sandbox
  readonly #entries

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#entries = sandbox.world.value('hot_feed', () => this.#settle())
  }

  /** A cursor is the last entry that was looked at. */
  page(userId: string, cursor: string, size: number): FeedPage {
    this.#takeNews()
    const entries = this.#entries.value
    let place = cursor === '' ? 0 : entries.indexOf(cursor) + 1
    if (cursor !== '' && place === 0) throw new ApiError(400, '游标不正确')
    const items: object[] = []
    for (; place < entries.length && items.length < size; place++) {
      const item = this.#show(entries[place] ?? '', userId)
      if (item) items.push(item)
    }
    const hasMore = place < entries.length
    return { items, nextCursor: (hasMore && entries[place - 1]) || '', hasMore }
  }

  /** What people offer, post and open now, by kind; a companion's further skills come after everybody's first. */
  #kinds(): readonly (readonly Entry[])[] {
    const companions = this.#sandbox.service(Companions)
    const skills = companions.publishedSkills().map((skill) => ({
      skill,
      rank: companions.publishedSkillsOf(skill.userId).indexOf(skill),
    }))
    const posts = this.#sandbox.service(Posts).all()
    return [
      skills.sort((a, b) => a.rank - b.rank).map(({ skill }) => `COMPANION:${skill.id}`),
      posts.map(({ id }) => `DYNAMIC:${id}`),
      openRooms(this.#sandbox).map(({ id }) => `VOICE_ROOM:${id}`),
    ]
  }

  /** Each kind is spread evenly, but for what companions do besides their two main skills: that comes last. */
  #settle(): readonly Entry[] {
    const [offers = [], ...others] = this.#kinds()
    const skills = this.#sandbox.service(Companions).publishedSkills()
    const mainOffers = 2 * new Set(skills.map(({ userId }) => userId)).size
    const entries = [offers.slice(firstOffers, mainOffers), ...others]
      .flatMap((kind) => kind.map((entry, at) => ({ entry, place: (at + 0.5) / kind.length })))
      .sort((a, b) => a.place - b.place)
      .map(({ entry }) => entry)
    entries.unshift(...offers.slice(0, firstOffers))
    entries.push(...offers.slice(mainOffers))
    for (const { id, type, place } of promotions) entries.splice(place, 0, `${type}:${id}`)
    return entries
  }

  /** What has come since stands below the first row of cards. */
  #takeNews(): void {
    const entries = this.#entries.value
    const known = new Set(entries)
    const news = this.#kinds().flatMap((kind) => kind.filter((entry) => !known.has(entry)))
    if (news.length > 0) this.#entries.value = entries.toSpliced(firstOffers + 1, 0, ...news.reverse())
  }

  /** Undefined for what is gone, what parted people show, and what the user offers: nobody books themselves. */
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
    const author = offered && this.#author(offered.userId, userId)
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

  #post(id: string, userId: string): object | undefined {
    const post = this.#sandbox.service(Posts).find(id)
    const author = post && this.#author(post.authorUserId, userId)
    if (!author) return undefined
    const timeLabel = timeAgo(this.#sandbox.now() - post.publishedAt)
    return {
      dynamicId: post.id,
      content: post.text,
      imageUrl: coverOf(post),
      hasVideo: post.video !== undefined,
      topicLabel: findSkill(post.skillId)?.name ?? '动态',
      author,
      timeLabel,
      likeCountText: String(post.likeCount),
      trailingLabel: `${post.likeCount}赞`,
    }
  }

  #room(id: string, userId: string): object | undefined {
    const room = openRooms(this.#sandbox, userId).find((each) => each.id === id)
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

  /** Undefined for who doesn't want to hear of the reader, or the reader of them. */
  #author(userId: string, readerId: string) {
    const account = this.#sandbox.service(Accounts).find(userId)
    if (!account || this.#sandbox.service(Blacklist).parts(userId, readerId)) return undefined
    return { userId, nickname: account.nickname, avatarUrl: account.avatar }
  }
}

function timeAgo(ms: number): string {
  const minutes = Math.floor(ms / 60_000)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  return minutes < 24 * 60 ? `${Math.floor(minutes / 60)}小时前` : `${Math.floor(minutes / 1440)}天前`
}
