import { expect, test, vi } from 'vitest'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import { CompanionSpaceProfileResp } from '../../model/companion_space/companion_space_profile_resp'
import { ChatCompanionSkills } from './chat_companion_skills'

const { push } = noteOpenedPages()

const skill = (companionSkillId: string, sortOrder: number, serviceItems: object[], isOpen = true) => ({
  companionSkillId,
  skillName: companionSkillId,
  sortOrder,
  serviceItems,
  acceptOrderStatus: isOpen ? 'AVAILABLE' : 'UNAVAILABLE',
})
const skills = [
  skill('songs', 3, [{ id: 's1' }]),
  skill('canyon', 2, [
    { id: 'c1', unitPrice: 20 },
    { id: 'c2', unitPrice: 9, unitTemplateName: '局', isDefault: true },
  ]),
  skill('closed', 1, [{ id: 'x1' }], false),
  skill('sold out', 0, [{ id: 'o1', canOrder: false }]),
]

function skillsOf(offered: object[]) {
  const chat = { isAlive: true, isPeerCompanion: false, peerProfile: undefined, targetUserId: '7' }
  const fetchSpaceSkills = vi.fn(async () =>
    CompanionSpaceProfileResp.fromJson({ companion: { skills: offered } }),
  )
  return { chat, fetchSpaceSkills, skills: new ChatCompanionSkills(chat, { fetchSpaceSkills }) }
}

test('a companion’s first skill that is open stands on the card, with its usual service', async () => {
  const { chat, fetchSpaceSkills, skills: shown } = skillsOf(skills)
  await shown.loadIfNeeded()
  expect([fetchSpaceSkills.mock.calls.length, shown.shouldShowCard, shown.isKnown]).toEqual([0, false, false])

  // That somebody is a companion becomes known while the chat is open.
  chat.isPeerCompanion = true
  fetchSpaceSkills.mockRejectedValueOnce(new Error('offline'))
  await shown.loadIfNeeded()
  expect([shown.shouldShowCard, shown.isKnown]).toEqual([false, false])
  await Promise.all([shown.loadIfNeeded(), shown.loadIfNeeded()])
  await shown.loadIfNeeded()
  expect(fetchSpaceSkills).toHaveBeenCalledTimes(2)
  expect(shown.card).toMatchObject({ skillName: 'canyon', serviceItemId: 'c2', priceText: '9钻/局' })
  expect(shown.options.map(({ serviceItemId }) => serviceItemId)).toEqual(['c2', 's1'])

  await shown.openOrderConfirm()
  expect(push).toHaveBeenCalledExactlyOnceWith(
    '/orders/confirm',
    expect.objectContaining({ companionUserId: '7', companionSkillId: 'canyon', serviceItemId: 'c2' }),
    undefined,
  )
  // After an order the skills are loaded anew: what was offered for a first order may be gone.
  expect(fetchSpaceSkills).toHaveBeenCalledTimes(3)
})

test('who takes no orders has no card, and nothing is ordered', async () => {
  const { chat, skills: shown } = skillsOf(skills.slice(2))
  chat.isPeerCompanion = true
  await shown.loadIfNeeded()
  expect([shown.shouldShowCard, shown.isKnown, shown.options]).toEqual([false, true, []])
  await shown.openOrderConfirm()
  expect([toasts, push.mock.calls]).toEqual([['该技能暂不可用'], []])
})
