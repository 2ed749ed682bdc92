import type { Account } from '../accounts/accounts'
import { Dice } from '../core/dice'
import { groupOf, skillGroups } from '../skills/catalogue'
import type { CompanionSkill } from './companions'
import { habitOf } from './presence'

interface SkillAtLevel {
  readonly userId: string
  readonly skillId: string
  readonly levelId: string
}

/** Whatever somebody wishes for, so many women and men can do it. */
const FEWEST = 2

/** What some residents learn besides, so that there is somebody for each wish. */
export function missingSkills(
  people: readonly Account[],
  offered: readonly CompanionSkill[],
): readonly SkillAtLevel[] {
  const here = new Dice(11).shuffle(people.filter(({ userId }) => habitOf(userId) !== 'offline'))
  const known = new Map<string, SkillAtLevel[]>(people.map(({ userId }) => [userId, []]))
  for (const { userId, skillId, published } of offered)
    known.get(userId)?.push({ userId, skillId, levelId: published?.levelId ?? '' })
  const learned: SkillAtLevel[] = []
  for (const { skillId, levelId, gender } of wishes) {
    const skillsOf = ({ userId }: Account) => known.get(userId) ?? []
    const findSkillOf = (person: Account) => skillsOf(person).find((skill) => skill.skillId === skillId)
    const some = here.filter((person) => person.gender === gender)
    const able = some.filter((person) => findSkillOf(person)?.levelId === levelId)
    if (able.length >= FEWEST) continue
    // First come those who have that rank or voice in a similar skill, and those who don't offer much yet.
    const isLikely = (person: Account) =>
      skillsOf(person).some(
        (skill) => skill.levelId === levelId && groupOf(skill.skillId) === groupOf(skillId),
      )
    const distanceOf = (person: Account) => skillsOf(person).length - (isLikely(person) ? 2 : 0)
    const learners = some
      .filter((person) => !findSkillOf(person))
      .sort((a, b) => distanceOf(a) - distanceOf(b))
      .slice(0, FEWEST - able.length)
    for (const person of learners) {
      const skill = { userId: person.userId, skillId, levelId }
      skillsOf(person).push(skill)
      learned.push(skill)
    }
  }
  return learned
}

/** Who has the highest rank can do all below it. Of voices one is not better than another. */
const wishes = skillGroups.flatMap((group) =>
  group.skills.flatMap(({ id: skillId, levels }) =>
    (group.id === 'voice' ? levels : levels.slice(-1)).flatMap(({ id: levelId, genderScope }) =>
      ['FEMALE', 'MALE']
        .filter((gender) => ['ALL', gender].includes(genderScope))
        .map((gender) => ({ skillId, levelId, gender })),
    ),
  ),
)
