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
  const known: SkillAtLevel[] = offered.map(({ userId, skillId, published }) => ({
    userId,
    skillId,
    levelId: published?.levelId ?? '',
  }))
  for (const { skillId, levelId, gender } of wishes) {
    const skillsOf = ({ userId }: Account) => known.filter((skill) => skill.userId === userId)
    const findSkillOf = (person: Account) => skillsOf(person).find((skill) => skill.skillId === skillId)
    const some = here.filter((person) => person.gender === gender)
    const able = some.filter((person) => findSkillOf(person)?.levelId === levelId)
    // First come those who have that rank or voice in a similar skill, and those who don't offer much yet.
    const isLikely = (person: Account) =>
      skillsOf(person).some(
        (skill) => skill.levelId === levelId && groupOf(skill.skillId) === groupOf(skillId),
      )
    const distanceOf = (person: Account) => skillsOf(person).length - (isLikely(person) ? 2 : 0)
    const learners = some
      .filter((person) => !findSkillOf(person))
      .sort((a, b) => distanceOf(a) - distanceOf(b))
      .slice(0, Math.max(0, FEWEST - able.length))
    known.push(...learners.map(({ userId }) => ({ userId, skillId, levelId })))
  }
  return known.slice(offered.length)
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
