import { expect, test } from 'vitest'
import type { Dice } from '../../sandbox/core/dice'
import { RoomEvening } from './room_evening'
import { randomPlan } from './room_plans'
import { walks } from './walks'

test.each(['sandbox', 'official'] as const)(
  'after whatever evening in whatever rooms, all agree who sits where, who may what, and who is heard: %s services',
  { timeout: 3_600_000 },
  async (way) => {
    const evening = async (dice: Dice) => {
      const plan = randomPlan(dice, way)
      const wrong = await new RoomEvening(plan).live()
      return wrong.length === 0 ? [] : [...wrong, JSON.stringify(plan)]
    }
    expect(await walks(`room evenings, ${way}`, evening, { few: 6 })).toEqual([])
  },
)
