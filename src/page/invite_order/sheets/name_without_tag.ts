import type { InviteOrderSkillOption } from '../../../model/invite_order/invite_order_publish_models'

const brackets = ['（）', '()', '【】', '[]'] as const

/** A skill's name without the category or tag that it repeats at its end: "云峡争锋（手游）" beside "手游". */
export function nameWithoutTag({
  displayName,
  skillCategoryName,
  skillTagLabel,
}: Pick<InviteOrderSkillOption, 'displayName' | 'skillCategoryName' | 'skillTagLabel'>): string {
  const endings = [skillCategoryName, skillTagLabel]
    .filter((tag) => tag !== '')
    .flatMap((tag) => brackets.map(([open, close]) => `${open}${tag}${close}`))
  const names = endings
    .filter((ending) => displayName.endsWith(ending))
    .map((ending) => displayName.slice(0, -ending.length).trimEnd())
  return names.find((name) => name !== '') ?? displayName
}
