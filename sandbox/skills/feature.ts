/*
 * Answers requests for skill lists and price units from the fixed catalogue, putting the asking
 * user's own interests first where a list is personal.
 */
import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { type CatalogueSkill, popularSkills, skillGroups } from './catalogue'
import { unitTemplates } from './unit_templates'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  // Interests come first, then the favourites not among them; a user without an account or
  // interests gets just the favourites.
  const skillsFor = (userId: string) =>
    popularSkills(accounts.find(userId)?.interestSkillIds ?? []).map(option)

  api.user('GET', '/api/v1/categories/home-skills', ({ userId }) => skillsFor(userId))
  api.user('GET', '/api/v1/categories/interest-options', ({ userId }) => skillsFor(userId))
  api.user('GET', '/api/v1/categories/skill-groups', () =>
    skillGroups.map(({ id, name, skills }) => ({ id, name, skills: skills.map(option) })),
  )
  api.user('GET', '/api/v1/config/unit-template-options', () => unitTemplates)
}

/**
 * Leaves out the unit and levels of a skill.
 */
const option = ({ id, name, iconUrl, tagLabel, keywords }: CatalogueSkill) => ({
  id,
  name,
  iconUrl,
  tagLabel,
  keywords,
})
