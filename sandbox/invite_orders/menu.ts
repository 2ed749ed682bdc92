import { type CatalogueSkill, findSkill, type SkillLevel, skillGroups } from '../skills/catalogue'
import { usualServices, usualTiers } from '../skills/usual_services'

/** One of the things that can be asked for. */
export interface Choice {
  readonly skill: CatalogueSkill
  readonly level: SkillLevel
  readonly service: MenuService
  readonly price: MenuPrice
}

interface MenuService {
  readonly levelTwoId: string
  readonly levelTwoName: string
  readonly description: string
  readonly priceOptions: readonly MenuPrice[]
}

interface MenuPrice {
  readonly id: string
  readonly diamondAmount: number
  readonly displayText: string
  readonly isDefault: boolean
}

const levelLabels: Readonly<Record<string, string>> = { mobile: '段位', computer: '段位', voice: '声线' }

/** All that can be asked for, as the app reads it: skills, how good one must be at them, what to do, for how much. */
export const menu = skillGroups.flatMap(({ id: groupId, name: groupName, skills }) =>
  skills.map((skill) => ({
    skillId: skill.id,
    skillName: skill.name,
    skillDisplayName: skill.name,
    skillTagLabel: skill.tagLabel,
    skillCategoryName: groupName,
    skillIconUrl: skill.iconUrl,
    levelOneLabel: levelLabels[groupId] ?? '经验',
    levelTwoLabel: '服务内容',
    levelOneOptions: skill.levels.map(({ id, name }) => ({
      levelOneId: id,
      levelOneName: name,
      levelTwoOptions: (usualServices[groupId] ?? []).map(
        ([levelTwoName, description], at): MenuService => ({
          levelTwoId: `${id}-${at + 1}`,
          levelTwoName,
          description,
          priceOptions: pricesFor(skill, at),
        }),
      ),
    })),
  })),
)

/** The prices for a service. The middle one is chosen unless the user takes another. */
function pricesFor({ unit }: CatalogueSkill, service: number): readonly MenuPrice[] {
  const tiers = usualTiers(unit).slice(service)
  return tiers.map(({ id, diamonds }, at) => ({
    id,
    diamondAmount: diamonds,
    displayText: `${diamonds}钻/${unit}`,
    isDefault: at === Math.floor((tiers.length - 1) / 2),
  }))
}

export interface ChosenIds {
  readonly skillId: string
  readonly levelOneId: string
  readonly levelTwoId: string
  readonly priceOptionId: string
}

/** Undefined for what isn't on the menu. */
export function findChoice({
  skillId,
  levelOneId,
  levelTwoId,
  priceOptionId,
}: ChosenIds): Choice | undefined {
  const skill = findSkill(skillId)
  const level = skill?.levels.find(({ id }) => id === levelOneId)
  const service = menu
    .find((each) => each.skillId === skillId)
    ?.levelOneOptions.find((each) => each.levelOneId === levelOneId)
    ?.levelTwoOptions.find((each) => each.levelTwoId === levelTwoId)
  const price = service?.priceOptions.find(({ id }) => id === priceOptionId)
  return skill && level && service && price && { skill, level, service, price }
}
