import { Accounts } from '../accounts/accounts'
import { Residents } from '../accounts/residents'
import { Companions } from '../companions/companions'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import { Gifts } from '../gifts/gifts'
import { earningsOf } from '../orders/order'
import { Orders } from '../orders/orders'

const DAY = 86_400_000
/** Midnight is that of UTC+8. */
const dayOf = (now: number) => Math.floor((now + 8 * 3_600_000) / DAY)
const startOf = (day: number) => day * DAY - 8 * 3_600_000
/** Days count from 1 January 1970, a Thursday, and weeks begin with Monday. */
const mondayOf = (day: number) => day - ((day + 3) % 7)

/** Diamonds that somebody was paid, and given. */
interface Takings {
  readonly orders: number
  readonly gifts: number
}

const firstDayOf = (period: string, at: number) => (period === 'WEEK' ? mondayOf(dayOf(at)) : dayOf(at))

/** How the boards of a day or a week stand at a moment. Gives each by its type, the first first. */
function boardsAt(sandbox: Sandbox, period: string, at: number) {
  const firstDay = firstDayOf(period, at)
  const newcomersFrom = startOf(firstDay) - 30 * DAY
  const takings = [...takingsIn(sandbox, firstDay, at)]
  return (type: string) => {
    const isRanked = (userId: string) =>
      type !== 'NEWBIE' || (sandbox.service(Companions).find(userId)?.approvedAt ?? 0) >= newcomersFrom
    const scoreOf = ({ orders, gifts }: Takings) => ({ WEALTH: orders + gifts, CHARM: gifts })[type] ?? orders
    return takings
      .map(([userId, taken]) => ({ userId, score: isRanked(userId) ? scoreOf(taken) : 0 }))
      .filter(({ score }) => score > 0)
      .sort((a, b) => b.score - a.score)
  }
}

/** Whether somebody leads a board, or did when its last day or week ended. */
export function leadsABoard(sandbox: Sandbox, userId: string): boolean {
  const now = sandbox.now()
  return ['DAY', 'WEEK'].some((period) =>
    [now, startOf(firstDayOf(period, now)) - 1].some((at) => {
      const board = boardsAt(sandbox, period, at)
      return ['ORDER', 'NEWBIE', 'WEALTH', 'CHARM'].some((type) => board(type)[0]?.userId === userId)
    }),
  )
}

/** Who earned and was given most today, or since Monday. */
export function showLeaderboard(
  sandbox: Sandbox,
  viewerId: string,
  { type = '', period = '', limit = '' }: Readonly<Record<string, string>>,
): object {
  const accounts = sandbox.service(Accounts)
  const ranking = boardsAt(sandbox, period, sandbox.now())(type)
  const length = Math.min(100, Math.max(1, Math.trunc(Number(limit)) || 20))
  const place = ranking.findIndex(({ userId }) => userId === viewerId)
  const score = ranking[place]?.score ?? 0
  return {
    type,
    period,
    items: ranking.slice(0, length).map((each, at) => ({
      ...person(accounts, each.userId),
      rank: at + 1,
      score: each.score,
      gapToPrevious: (ranking[at - 1]?.score ?? each.score) - each.score,
    })),
    selfRank: {
      ...person(accounts, viewerId),
      rank: place + 1 || null,
      rankLabel: place < 0 ? '暂未上榜' : place < 20 ? String(place + 1) : '20+',
      score,
      gapToTop20: place >= 0 && place < 20 ? 0 : Math.max(0, (ranking[19]?.score ?? 1) - score),
    },
  }
}

function person(accounts: Accounts, userId: string): object {
  const { nickname, avatar, avatarFrameSnapshot } = accounts.profile(userId)
  return { userId, nickname, avatar, avatarFrame: avatarFrameSnapshot }
}

/** From the start of a day to a moment. */
function takingsIn(sandbox: Sandbox, firstDay: number, end: number): ReadonlyMap<string, Takings> {
  const since = startOf(firstDay)
  const takings = new Map<string, Takings>()
  const add = (userId: string, { orders = 0, gifts = 0 }: Partial<Takings>) => {
    const before = takings.get(userId) ?? { orders: 0, gifts: 0 }
    takings.set(userId, { orders: before.orders + orders, gifts: before.gifts + gifts })
  }
  for (const order of sandbox.service(Orders).completedBetween(since, end)) {
    add(order.companionId, { orders: earningsOf(order) })
  }
  for (const { receiverId, totalCostDiamond } of sandbox.service(Gifts).givenBetween(since, end)) {
    add(receiverId, { gifts: totalCostDiamond })
  }
  for (const userId of sandbox.service(Residents).byHabit()) {
    for (let day = firstDay; startOf(day) <= end; day++) add(userId, habit(userId, day, end))
  }
  return takings
}

/** What comes in by itself, more and more as the day goes by, for those whom nobody has signed in as. */
function habit(userId: string, day: number, now: number): Takings {
  const dice = new Dice(Number(userId) * 7919 + day)
  const share = Math.min(1, (now - startOf(day)) / DAY)
  const some = (most: number) => (dice.roll(0, 2) === 0 ? Math.round(dice.roll(10, most) * share) : 0)
  return { orders: some(600), gifts: some(400) }
}
