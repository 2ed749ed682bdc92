import { Accounts } from '../accounts/accounts'
import { Companions, firstOrderText, priceText } from '../companions/companions'
import { Presence } from '../companions/presence'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { Orders } from '../orders/orders'
import { findSkill } from '../skills/catalogue'
import { addConfessionWall } from './confession_wall'
import { HotFeed } from './hot_feed'
import { showLeaderboard } from './leaderboards'

/** How long somebody stays in the spotlight. */
const TURN_MS = 10 * 60_000

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const companions = sandbox.service(Companions)
  const feed = sandbox.service(HotFeed)
  addConfessionWall(sandbox)

  api.user('GET', '/api/v1/home/hot-feed', ({ userId, query }) => {
    const size = Math.min(50, Math.max(1, Math.trunc(Number(query.pageSize)) || 10))
    return feed.page(userId, query.cursor ?? '', size)
  })

  api.user('GET', '/api/v1/home/leaderboards', ({ userId, query }) => showLeaderboard(sandbox, userId, query))

  /** The best of those who are online take turns. */
  api.user('GET', '/api/v1/home/spotlight-companion', ({ userId }) => {
    const parted = sandbox.service(Blacklist).partedFrom(userId)
    const best = [...sandbox.service(Presence).whoMayBeHere()]
      .filter((other) => other !== userId && !parted.has(other) && companions.stateOf(other) === 'online')
      .flatMap((other) => companions.publishedSkillsOf(other))
      .sort((a, b) => b.orderCount - a.orderCount || companions.byAge(a, b))
      .slice(0, 20)
    const rank = Math.floor(sandbox.now() / TURN_MS) % Math.max(1, best.length)
    const chosen = best[rank]
    const account = chosen && accounts.find(chosen.userId)
    const isFirst = chosen !== undefined && sandbox.service(Orders).isFirst(userId, chosen.userId)
    return {
      companion: account
        ? {
            userId: account.userId,
            companionSkillId: chosen.id,
            catalogSkillId: chosen.skillId,
            nickname: account.nickname,
            avatarUrl: account.avatar,
            coverUrl: companions.coverOf(chosen),
            skillName: findSkill(chosen.skillId)?.name,
            priceText: priceText(chosen.published),
            firstOrderPriceText: firstOrderText(chosen.published, isFirst),
            sourceType: 'ORDER_COUNT',
            sourceLabel: '人气榜',
            sourceRank: rank + 1,
          }
        : null,
    }
  })
}
