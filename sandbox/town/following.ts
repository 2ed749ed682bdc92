import { Dice } from '../core/dice'
import { Follows } from '../social/follows'
import type { Tie } from '../social/ties'
import type { TownLife } from './town_life'

const HOUR = 3_600_000

/** Two of three follow back. */
export function returnFollows(town: TownLife): void {
  const follows = town.sandbox.service(Follows)
  const expect = ({ from, to, time }: Tie) => {
    const dice = Dice.for(to, from, 'follow')
    if (town.isNeighbour(from) || follows.has(to, from) || dice.roll(1, 3) === 1) return
    town.plan(`follow ${to} ${from}`, to, time, dice.roll(15, 90), (me) => {
      if (follows.has(from, to)) me.call('POST', `/api/v1/social/follows/${from}`)
    })
  }
  for (const userId of town.neighboursHere()) {
    for (const tie of follows.to(userId)) if (tie.time > town.sandbox.now() - HOUR) expect(tie)
  }
  town.hear(follows.made, expect)
}
