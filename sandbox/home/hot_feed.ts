import { Accounts } from '../accounts/accounts'
import { Companions, firstOrderText, priceText } from '../companions/companions'
import { Reviews } from '../companions/reviews'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { Orders } from '../orders/orders'
import { coverOf } from '../posts/post_item'
import { Posts } from '../posts/posts'
import { OpenRooms } from '../rooms/open_rooms'
import { cardOf } from '../rooms/room_card'
import { findSkill, groupOf } from '../skills/catalogue'
import { type FeedEntry, FeedOrder } from './feed_order'
import { promotions } from './promotions'

interface FeedPage {
  readonly items: readonly object[]
  readonly nextCursor: string
  readonly hasMore: boolean
}

/** The recommendations of the home page. */
export class HotFeed {
  readonly #sandbox: Sandbox
  readonly #order: FeedOrder

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#order = sandbox.service(FeedOrder)
  }

  /** A cursor is the last entry that was looked at. */
  page(userId: string, cursor: string, size: number): FeedPage {
    const order = this.#order
    order.takeNews()
    const before = cursor === '' ? -1 : order.placeOf(cursor)
    if (before === undefined) throw new ApiError(400, '游标不正确')
    let place = before + 1
    const items: object[] = []
    for (; place < order.length && items.length < size; place++) {
      const item = this.#show(order.at(place), userId)
      if (item) items.push(item)
    }
    const hasMore = place < order.length
    return { items, nextCursor: hasMore ? order.at(place - 1) : '', hasMore }
  }

  /**
   * Undefined for what is gone, for what comes from somebody who has blocked the user or whom the user has blocked, and
   * for what the user offers: nobody books themselves.
   */
  #show(entry: FeedEntry, userId: string): object | undefined {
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
    const isFirst = this.#sandbox.service(Orders).isFirst(userId, offered.userId)
    const firstOrderPriceText = firstOrderText(offer, isFirst)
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
      trailingLabel: companions.stateTextOf(offered.userId),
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
    const room = new OpenRooms(this.#sandbox, userId).find(id)
    if (!room) return undefined
    const { name, coverUrl, people } = cardOf(room, this.#sandbox.service(Accounts))
    return {
      roomId: id,
      roomType: 'audio11Seat',
      coverUrl,
      title: name,
      speakerAvatars: people.map(({ avatar }) => avatar),
    }
  }

  /** Undefined when the author or the reader has blocked the other. */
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
