/*
 * Builds the ranking of a room from its recorded gifts and, within the period of the owner's first
 * day, from charm that no record explains. Both kinds are brought into one shape, summed by giver
 * or receiver, and cut to the 50 highest.
 */
import { Accounts } from '../accounts/accounts'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import { Gifts } from '../gifts/gifts'
import { RoomView } from './room_view'
import { Rooms } from './rooms'

interface Given {
  readonly senderId: string
  readonly receiverId: string
  readonly diamonds: number
}

/** Who was given most in a room today or this month, or gave most there. */
export function showRankings(sandbox: Sandbox, roomId: string, type: string, period: string): object {
  // Anything but CONTRIBUTION is ranked by what was received.
  const side = type === 'CONTRIBUTION' ? 'senderId' : 'receiverId'
  // The length of the date prefix sets the period: 7 characters such as 2026-01 match a month, 10
  // such as 2026-01-30 a day.
  const since = localTime(sandbox.now()).slice(0, period === 'MONTH' ? 7 : 10)
  const { charm = {}, ownerUserId = '' } = sandbox.service(Rooms).find(roomId) ?? {}
  const recorded = sandbox
    .service(Gifts)
    .givenIn(roomId)
    .map(({ totalCostDiamond, ...record }) => ({ ...record, diamonds: totalCostDiamond }))
  const firstDay = sandbox.service(Accounts).find(ownerUserId)?.createTime ?? ''
  const given = [
    ...recorded.filter(({ createTime }) => createTime.startsWith(since)),
    ...(firstDay.startsWith(since) ? unrecorded(charm, recorded) : []),
  ]
  const scores = new Map<string, number>()
  for (const each of given) scores.set(each[side], (scores.get(each[side]) ?? 0) + each.diamonds)
  const items = [...scores]
    .sort(([, a], [, b]) => b - a)
    .slice(0, 50)
    .map(([userId, score], at) => ({
      ...sandbox.service(RoomView).person(userId),
      score,
      rank: at + 1,
    }))
  return { type, period, items, ruleDialog: type === 'CONTRIBUTION' ? contributionRules : charmRules }
}

const rulesOf = (what: string) => ({
  title: '榜单规则',
  sections: [
    {
      title: '日榜',
      items: [`1、根据当日在本房间${what}的礼物价值进行排名`, '2、每日 0:00:00 清零重新统计'],
    },
    {
      title: '月榜',
      items: [`1、根据当月在本房间${what}的礼物价值进行排名`, '2、每月 1 日 0:00:00 清零重新统计'],
    },
  ],
})
const charmRules = rulesOf('收到')
const contributionRules = rulesOf('送出')

/** On their first day, the people who sit there from the start gave each other something: each to the one before. */
function unrecorded(charm: Readonly<Record<string, number>>, recorded: readonly Given[]): readonly Given[] {
  const people = Object.entries(charm).flatMap(([receiverId, total]) => {
    const known = recorded.filter((each) => each.receiverId === receiverId)
    // What the records don't explain is left: a charm of 50 with 20 recorded gives 30. At zero or
    // below, the person drops out.
    const diamonds = known.reduce((left, each) => left - each.diamonds, total)
    return diamonds > 0 ? [{ receiverId, diamonds }] : []
  })
  return people.flatMap((given, at) => {
    // The modulo closes the ring: of A, B and C, B gives to A, C to B and A to C. Someone alone
    // would be their own giver and is left out.
    const senderId = people[(at + 1) % people.length]!.receiverId
    return senderId === given.receiverId ? [] : [{ ...given, senderId }]
  })
}
