import { expect, test } from 'vitest'
import { isValidIdCard, RealNameAuthFormValue } from './real_name_auth_models'
import { RealPersonAuthStatusResp, RealPersonFaceAuthResultResp } from './real_person_auth_models'

test.each([
  ['110101199003071234', true],
  [' 11010119900007123x ', true],
  ['110101900331123', true],
  ['1101019903071234', false],
  ['010101199003071234', false],
  ['110101099003071234', false],
  ['110101199013071234', false],
  ['110101199003321234', false],
  ['1101011990030|1234', false],
  ['110101199003071X34', false],
])('the identity number %s: %s', (text, isValid) => {
  expect(isValidIdCard(text)).toBe(isValid)
})

test('a form is sent without blanks and in capitals, once it is agreed to', () => {
  const form = new RealNameAuthFormValue(' 安然 ', ' 11010119900307123x', true)
  expect([form.canSubmit, form.toJson()]).toEqual([true, { certName: '安然', certNo: '11010119900307123X' }])
  expect(new RealNameAuthFormValue('安然', form.certNo, false).canSubmit).toBe(false)
  expect(new RealNameAuthFormValue('  ', form.certNo, true).canSubmit).toBe(false)
})

test('a status without a stage tells it by its other fields, and a passed face is a success', () => {
  const stageOf = (json: object) => RealPersonAuthStatusResp.fromJson(json).stage
  expect([
    stageOf({ realNameStatus: 't', faceAuthStatus: 'FAILED' }),
    stageOf({ real_name_verified: 1, face_auth_status: 'processing' }),
    stageOf({ realNameVerified: true }),
    stageOf({ faceAuthStatus: 'FAILED' }),
    stageOf({ realNameVerified: true, authStage: 'new' }),
  ]).toEqual(['faceFailed', 'faceProcessing', 'verified', 'unverified', 'unverified'])
  const faceOf = (json: object) => RealPersonFaceAuthResultResp.fromJson(json).faceAuthStatus
  expect([faceOf({ passed: 'yes' }), faceOf({}), faceOf({ passed: true, faceAuthStatus: 'FAILED' })]).toEqual(
    ['success', 'none', 'failed'],
  )
})
