/*
 * Checks how onboarding records read loose back-end JSON and what their getters derive from it.
 * Steps are tested per entry state, the skill snapshot with good, empty and broken input, and quiz
 * titles with and without their own number and kind. Each case goes through `fromJson`, so reading
 * and deriving are tested together.
 */
import { expect, test } from 'vitest'
import { CompanionApplicationResp, CompanionApplicationSkillSnapshot } from './companion_application_resp'
import { CompanionOnboardingStateResp } from './companion_onboarding_state_resp'
import { CompanionQuizQuestionResp } from './companion_quiz_resp'

const stateOf = (json: object) => CompanionOnboardingStateResp.fromJson(json)

test('an unknown state begins with the quiz', () => {
  for (const entryState of ['later', 7, undefined]) expect(stateOf({ entryState }).entryState).toBe('quiz')
  // Blanks and case don't matter in `entryState`, and a missing flag reads as false.
  expect(stateOf({ entryState: ' pending ', applicationStatus: 'approved' })).toMatchObject({
    entryState: 'pending',
    applicationStatus: 'approved',
    introQuizPassed: false,
  })
})

// PROFILE and REJECTED leave the application open to edit, PENDING and APPROVED have it sent. In
// all four an application exists, which alone counts verification as done, although no row sets
// realPersonAuthPassed.
test.each([
  ['QUIZ', { open: [], done: [] }],
  ['REAL_PERSON_AUTH', { open: ['verification'], done: [] }],
  ['PROFILE', { open: ['verification', 'profile'], done: ['verification'] }],
  ['REJECTED', { open: ['verification', 'profile'], done: ['verification'] }],
  ['PENDING', { open: ['verification'], done: ['verification', 'profile'] }],
  ['APPROVED', { open: ['verification'], done: ['verification', 'profile'] }],
])('%s opens and completes its steps', (entryState, expected) => {
  const state = stateOf({ entryState })
  // Keeps the names whose flag is true, in the order they are written, so the expected lists must
  // follow that order.
  const namesOf = (steps: Record<string, boolean>) => Object.keys(steps).filter((name) => steps[name])
  expect({
    open: namesOf({ verification: state.canOpenRealPersonStep, profile: state.canEditProfileStep }),
    done: namesOf({ verification: state.hasCompletedRealPersonStep, profile: state.hasCompletedProfileStep }),
  }).toEqual(expected)
  // A passed quiz opens verification in every state, even QUIZ, where the table has nothing open.
  expect(stateOf({ entryState, introQuizPassed: 'Yes' }).canOpenRealPersonStep).toBe(true)
})

test('an application tells its skill by the first service that can be read', () => {
  const readSnapshot = (defaultSkillSnapshot: unknown) =>
    CompanionApplicationResp.fromJson({ defaultSkillSnapshot }).defaultSkillSnapshot
  // The third entry is the first object, so it wins over the empty one after it; its numeric unit
  // id becomes the text '3'.
  const serviceItems = [null, 'x', { skillPriceOptionId: ' tier-2 ', unitTemplateId: 3 }, {}]
  const empty = {
    skillPriceOptionId: '',
    unitTemplateId: '',
    skillLevelId: '',
    description: '',
    voiceIntroUrl: '',
    voiceDurationSeconds: 0,
  }
  expect(readSnapshot({ serviceItems, content: { voiceDurationSeconds: 15.9 } })).toEqual(
    new CompanionApplicationSkillSnapshot({
      ...empty,
      skillPriceOptionId: 'tier-2',
      unitTemplateId: '3',
      voiceDurationSeconds: 15,
    }),
  )
  expect(readSnapshot({})).toEqual(new CompanionApplicationSkillSnapshot(empty))
  // A snapshot that is no object at all is left out, whereas an object with a broken part inside,
  // as below, throws.
  for (const none of ['x', [], null]) expect(readSnapshot(none)).toBeUndefined()
  for (const broken of [{ serviceItems: 'x' }, { content: [] }])
    expect(() => readSnapshot(broken)).toThrow(TypeError)
})

// Index 1 is the second question, hence the 2. A title that starts with "7:" keeps its number, and
// one with a bracket anywhere gets no kind added.
test.each([
  ['怎么做？', 'SINGLE', '2：怎么做？（单选）'],
  ['7: 怎么做？', 'multiple', '7: 怎么做？（多选）'],
  ['怎么做(可多选)？', 'MULTIPLE', '2：怎么做(可多选)？'],
])('a question says its number and kind once: %s', (title, questionType, shown) => {
  expect(CompanionQuizQuestionResp.fromJson({ title, questionType }).titleAt(1)).toBe(shown)
})
