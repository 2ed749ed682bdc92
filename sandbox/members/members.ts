import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { Diamonds } from '../wallet/diamonds'

/** The points at which each level begins, and what kind of member one is from there on. */
const levels = [
  ...[0, 100, 300, 600, 1000, 2000].map((points) => ({ type: '黄金', points })),
  ...[4000, 7000, 12_000, 20_000, 35_000].map((points) => ({ type: '钻石', points })),
  ...[60_000, 100_000].map((points) => ({ type: '黑金', points })),
  ...[200_000, 400_000, 1_000_000].map((points) => ({ type: '传奇', points })),
]

/** A point for each diamond that was spent and not given back. */
export class Members {
  readonly #diamonds: Diamonds

  constructor(sandbox: Sandbox) {
    this.#diamonds = sandbox.service(Diamonds)
    sandbox.service(Accounts).describe((userId) => ({ vipLevel: this.#levelAt(this.pointsOf(userId)) }))
  }

  pointsOf(userId: string): number {
    return this.#diamonds
      .entriesOf(userId)
      .reduce((sum, { type, amount }) => (type === 'SPEND' || type === 'REFUND' ? sum - amount : sum), 0)
  }

  /** As the app reads it. */
  show(userId: string): object {
    const points = this.pointsOf(userId)
    const level = this.#levelAt(points)
    const next = levels[level + 1]
    return {
      levels: levels.map(({ type, points: minPoints }, at) => ({
        vipLevel: at,
        levelName: `VIP${at}`,
        memberType: type,
        minPoints,
        pointRangeText: rangeText(at),
        status: at === level ? 'CURRENT' : 'NORMAL',
      })),
      currentPoints: points,
      currentVipLevel: level,
      currentMemberType: levels[level]?.type,
      currentLevelName: `VIP${level}`,
      nextVipLevel: next ? level + 1 : null,
      nextLevelName: next ? `VIP${level + 1}` : null,
      pointsToNextLevel: next ? next.points - points : null,
      highestLevel: !next,
      progressPercent: progress(level, points),
    }
  }

  #levelAt(points: number): number {
    return Math.max(
      0,
      levels.findLastIndex((level) => level.points <= points),
    )
  }
}

function rangeText(level: number): string {
  const [from, to] = [levels[level]?.points, levels[level + 1]?.points]
  return to === undefined ? `${from}以上` : `${from}-${to - 1}`
}

/** How far one is among the levels of one's own kind, which stand at equal distances. */
function progress(level: number, points: number): number {
  const [here, next] = [levels[level]!, levels[level + 1]]
  const first = levels.findIndex(({ type }) => type === here.type)
  const last = levels.findLastIndex(({ type }) => type === here.type)
  const onTheWay = next ? (points - here.points) / (next.points - here.points) : 0
  return Math.min(1, (level - first + onTheWay) / (last - first))
}
