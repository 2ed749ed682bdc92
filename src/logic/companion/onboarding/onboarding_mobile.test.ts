/*
 * Runs the binding of a mobile number through the whole onboarding logic, with faked replies and a
 * faked clock. One test follows the usual way from typing to bound, with the refusals in between;
 * the other covers a failed answer to a binding that did take place.
 */
import { expect, test, vi } from 'vitest'
import { ApiResult } from '../../../lib_base/net/api_result'
import { toasts } from '../../../lib_base/testing/toasts'
import { fakeApplicant } from './fake_applicant'

// Reduces the device fields of the request to one known id, so the body can be compared exactly
// below.
vi.mock('../../../model/auth/base_req', () => ({
  BaseReq: { buildLoginReq: async () => ({ toJson: () => ({ deviceId: 'd' }) }) },
}))

const bindPath = 'POST /api/v1/users/bind-mobile'

test('a code comes once a minute, and binds the number to who asked', async () => {
  const { logic, http, userManager, clock } = fakeApplicant({ entryState: 'PROFILE' })
  const { mobile, profile } = logic
  await logic.loadInitial()
  profile.nicknameController.text = '北北'
  // Ten digits remain of this, one too few to send a code.
  mobile.updateBindMobileInput('139 0000-000')
  mobile.updateBindCodeInput('99')
  expect([mobile.bindMobileInput, mobile.canSendBindCode]).toEqual(['1390000000', false])
  // Has twelve digits, of which the first eleven are kept.
  mobile.updateBindMobileInput('139 0000-0000 1')
  http.on('POST /api/v1/auth/send-bind-code', () => null)
  await mobile.sendBindCode()
  // The '99' typed before is gone, since sending clears the code field.
  expect([mobile.bindCodeInput, mobile.bindCodeCountdownSeconds]).toEqual(['', 60])
  await clock.pass(59_000)
  expect([mobile.bindCodeCountdownSeconds, mobile.canSendBindCode]).toEqual([1, false])
  await clock.pass(1_000)
  expect(mobile.canSendBindCode).toBe(true)

  // The code is empty again, so this is stopped before any request.
  expect(await mobile.bindMobileWithSms()).toBe(false)
  // Becomes '1234' once the letter is dropped.
  mobile.updateBindCodeInput('12a34')
  // The message of the first refusal is added to the toast; the second leaves the plain fallback.
  for (const refusal of [new ApiResult(400, null, '验证码错误'), '']) {
    http.on(bindPath, () => refusal)
    expect(await mobile.bindMobileWithSms()).toBe(false)
  }
  expect(userManager.user.mobile).toBe('')
  // The number comes back as a JSON number and must end up as text in the user's record.
  http.on(bindPath, ({ body }) => {
    expect(body).toEqual({ deviceId: 'd', type: 'SMS', mobile: '13900000000', code: '1234' })
    return 13900000000
  })
  expect(await mobile.bindMobileWithSms()).toBe(true)
  expect([userManager.user.mobile, mobile.mobileBound]).toEqual(['13900000000', true])
  // What was typed on the page below stays.
  expect(profile.nicknameController.text).toBe('北北')
  expect(toasts).toEqual([
    '验证码已发送',
    '请先填写完整手机号和验证码',
    '绑定手机号失败，请稍后重试：验证码错误',
    '绑定手机号失败，请稍后重试',
    '手机号绑定成功',
  ])
})

// The bind request answers 500, yet the user's record shows the number, so one success toast
// appears and no failure.
test('a number that is bound although the answer was lost counts as bound', async () => {
  const { logic, http, userManager } = fakeApplicant({ entryState: 'PROFILE' })
  const { mobile } = logic
  mobile.updateBindMobileInput('13900000000')
  mobile.updateBindCodeInput('1234')
  http.on(bindPath, () => new ApiResult(500, null, '忙'))
  http.on('GET /api/v1/users/get-info', () => ({ userId: 'u', token: 't', mobile: '13900000000' }))
  expect(await mobile.bindMobileWithSms()).toBe(true)
  expect([userManager.user.mobile, toasts]).toEqual(['13900000000', ['手机号绑定成功']])
})
