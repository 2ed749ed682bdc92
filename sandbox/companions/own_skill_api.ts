/*
 * Lets companions add skills from the catalogue, fill in their forms and submit them, and gives
 * applicants the settings for the first skill. A skill goes from the addable list to its template,
 * is created, and is then read and submitted by its own id. OwnSkills does the work for the
 * calling user, and the view functions shape the replies.
 */
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { findSkill, groupOf } from '../skills/catalogue'
import { unitsFor } from '../skills/unit_templates'
import { FIRST_SKILL } from './applications'
import { introductionLimits, voiceLimits } from './offer_form'
import { showOwnSkill, showPriceTiers, showSkillToEdit, showTemplate } from './own_skill_view'
import { OwnSkills } from './own_skills'

export function addOwnSkillApi(sandbox: Sandbox): void {
  const { api } = sandbox
  const ownSkills = sandbox.service(OwnSkills)
  // Looked up at each call, so the levels follow the account's current gender. Without an account
  // it is an empty text.
  const genderOf = (userId: string) => sandbox.service(Accounts).find(userId)?.gender ?? ''
  const skills = '/api/v1/companions/manage/skills'

  api.user('GET', '/api/v1/companions/manage/addable-skills', ({ userId }) =>
    ownSkills.addable(userId).map(({ id, name, iconUrl, tagLabel }) => {
      return { id, categoryId: groupOf(id)?.id, skillName: name, iconUrl, tagLabel }
    }),
  )
  api.user('GET', `${skills}/template`, ({ userId, query }) => {
    // Searches the skills that this user can add, so an id outside that list ends in the 404, even
    // if the catalogue has it.
    const skill = ownSkills.addable(userId).find(({ id }) => id === query.catalogSkillId)
    if (!skill) throw new ApiError(404, '这个技能不能添加')
    return showTemplate(skill, genderOf(userId))
  })
  api.user('POST', skills, ({ userId, body }) =>
    showOwnSkill(ownSkills.create(userId, String(body.catalogSkillId))),
  )
  api.user('GET', `${skills}/:id`, ({ userId, params: { id = '' } }) =>
    showSkillToEdit(ownSkills.find(userId, id), genderOf(userId)),
  )
  api.user('POST', `${skills}/:id/submit`, ({ userId, params: { id = '' }, body }) =>
    showSkillToEdit(ownSkills.submit(userId, id, body), genderOf(userId)),
  )

  /** Has the levels of women and men: the app shows the ones that fit the applicant. */
  api.user('GET', '/api/v1/companions/onboarding/skill-config', () => {
    const skill = findSkill(FIRST_SKILL)
    // The skill refers to its unit by name while the app works with ids, so the default below is
    // found by comparing names.
    const units = unitsFor(skill?.unit)
    return {
      defaultCatalogSkillId: skill?.id,
      defaultSkillCategoryId: groupOf(FIRST_SKILL)?.id,
      defaultSkillName: skill?.name,
      defaultSkillIconUrl: skill?.iconUrl,
      skillLevelOptions: skill?.levels,
      skillPriceOptions: showPriceTiers(),
      allowedUnitTemplateIds: units.map(({ id }) => id),
      defaultUnitTemplateId: units.find(({ name }) => name === skill?.unit)?.id,
      skillIntroMinLength: introductionLimits.min,
      skillIntroMaxLength: introductionLimits.max,
      voiceIntroMinSeconds: voiceLimits.min,
      personalProfileRequiredFields: ['AVATAR', 'GENDER', 'BIRTH_DATE', 'MOBILE'],
    }
  })
}
