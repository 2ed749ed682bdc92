import { Companions } from '../companions/companions'
import { Dice } from '../core/dice'
import { misfitOf, skillFor } from '../invite_orders/bidding'
import type { InviteOrder } from '../invite_orders/invite_order'
import { InviteOrders } from '../invite_orders/invite_orders'
import { boast, skillName, tradeOf } from './shop_talk'
import type { TownLife } from './town_life'

/** How people bid, one after the other. */
const ways = ['TEXT', 'VOICE', 'TEXT', 'QUICK'] as const

/** Two to four of those who fit answer a wish within half a minute. */
export function bidForWishes(town: TownLife): void {
  const wishes = town.sandbox.service(InviteOrders)
  const expect = (wish: InviteOrder) => {
    if (town.isNeighbour(wish.userId)) return
    const dice = Dice.for(wish.id, wish.userId)
    const bidders = dice.shuffle(ableFor(wish)).slice(0, dice.roll(2, ways.length))
    for (const [place, userId] of bidders.entries()) {
      const seconds = place * 7 + dice.roll(3, 8)
      town.plan(`${wish.id} ${place}`, userId, wish.publishedAt, seconds, (me) => {
        const skill = skillFor(town.sandbox, wish, userId)
        if (!skill) return
        const { voiceUrl, voiceSeconds } = skill.published
        // Two write at most.
        const offer = tradeOf(skill.skillId).offers[place === 0 ? 0 : 1]
        const values = { skill: skillName(skill.skillId), about: boast(skill), offer }
        const earlier = wishes.of(wish.userId).toReversed()
        const read = earlier.flatMap(({ bids }) => bids.map(({ message }) => message))
        me.call('POST', `/api/v1/invite-orders/${wish.id}/bids`, {
          bidType: ways[place],
          message: me.wordsFor('bid', wish.id, values, read),
          voiceUrl,
          voiceDurationSeconds: voiceSeconds,
        })
      })
    }
  }
  const ableFor = (wish: InviteOrder) =>
    town.neighboursHere().filter((userId) => {
      const skill = skillFor(town.sandbox, wish, userId)
      const isReady = skill && town.sandbox.service(Companions).canOrder(skill)
      return isReady && misfitOf(town.sandbox, wish, userId) === undefined
    })
  for (const wish of wishes.open()) expect(wish)
  town.hear(wishes.published, expect)
}
