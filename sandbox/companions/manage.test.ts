/*
 * Checks through the routes that what a companion does with their skills reaches a buyer. One
 * resident manages, another looks at the space, and each step builds on the order and visibility
 * that the one before has left.
 */
import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import type { Method } from '../core/api'

const backEnd = useBackEnd()
let me = ''
let buyer = ''
beforeAll(() => {
  ;[me = '', buyer = ''] = residentIds(backEnd.sandbox.service(Accounts))
})

const manage = '/api/v1/companions/manage'
const ask = (method: Method, path: string, body?: object, as = me) => backEnd.ask(as, method, path, body)
// biome-ignore lint/suspicious/noExplicitAny: tests look straight into the reply
const idsOf = (skills: any, key: string): readonly string[] => skills.map((skill: any) => skill[key])
const seenByBuyer = () => {
  const { data } = ask('GET', `/api/v1/users/${me}/space/skills`, undefined, buyer)
  return idsOf(data.companion.skills, 'companionSkillId')
}

test('buyers see a companion’s skills in the order of their choice, without the hidden ones', () => {
  const ids = idsOf(ask('GET', manage).data.skills, 'id')
  const reordered = ids.toReversed()
  const { data } = ask('POST', `${manage}/skills/reorder`, { companionSkillIds: reordered })
  expect([idsOf(data.skills, 'id'), data.primaryCompanionSkillId]).toEqual([reordered, reordered[0]])
  expect(seenByBuyer()).toEqual(reordered)
  // None of these is a full reordering: one id missing, one too many, one id repeated up to the
  // right length, and two values that aren't lists, which the route turns into an empty list.
  for (const companionSkillIds of [ids.slice(1), [...ids, ids[0]], ids.map(() => ids[0]), 'x', undefined])
    expect(ask('POST', `${manage}/skills/reorder`, { companionSkillIds }).code).toBe(409)

  const switchTo = (visible: boolean, as = me) =>
    ask('POST', `${manage}/skill-visibility`, { companionSkillId: ids[0], visible }, as)
  // The caller here isn't the companion who has this skill, so it isn't found.
  expect(switchTo(false, buyer).code).toBe(404)
  expect(switchTo(false).data).toMatchObject({ id: ids[0], visibilityStatus: 'OFF_SHELF' })
  // Turning the list round moved ids[0] to the end, so hiding it drops the last entry.
  expect(seenByBuyer()).toEqual(reordered.slice(0, -1))
  expect(switchTo(true).data.visibilityStatus).toBe('ON_SHELF')
  expect(seenByBuyer()).toEqual(reordered)
})
