import { openPage } from '../../lib_base/routers/open_page'
import type { CompanionSpaceRouteArgs } from '../../model/companion_space/companion_space_route_args'
import type { SkillCompanionListSource } from '../../model/skill_companion/skill_companion_list_route_args'

/** Opens a person's page. A blank id opens nothing. */
export async function openCompanionSpace(args: CompanionSpaceRouteArgs): Promise<void> {
  if (args.userId.trim() !== '') await openPage('/companion/space', args)
}

/** The author's page with the post in view, also from another person's page. */
export async function openDynamicAuthorSpace(userId: string, initialDynamicId: string): Promise<void> {
  if (userId.trim() === '') return
  const args: CompanionSpaceRouteArgs = { userId, initialTab: 'dynamics', initialDynamicId }
  await openPage('/companion/space', args, { allowDuplicates: true })
}

/** The way to those who offer a skill. */
export async function openSkillCompanions(
  { id, name }: { readonly id: string; readonly name: string },
  source: SkillCompanionListSource,
): Promise<void> {
  if (id.trim() !== '') await openPage('/home/skill-companions', { skillId: id, skillName: name, source })
}
