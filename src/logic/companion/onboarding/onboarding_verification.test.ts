import { expect, test, vi } from 'vitest'
import { ApiResult } from '../../../lib_base/net/api_result'
import { toasts } from '../../../lib_base/testing/toasts'
import { AliyunFaceAuthPluginGateway } from '../../../service/settings/aliyun_face_auth_plugin_gateway'
import { fakeApplicant } from './fake_applicant'

const path = '/api/v1/real-person-auth'
const page = { isVisible: true }
const expired = '当前认证会话已失效，请重新认证'

/** Somebody whose face is looked at by the test; `steps` says what happened, in order. */
async function begin(status: object) {
  const steps: string[] = []
  const face = { answer: '1000' }
  const facePlugin = new AliyunFaceAuthPluginGateway({
    init: async () => {},
    getMetaInfos: async () => 'phone',
    verify: async ({ certifyId }) => {
      steps.push(`face ${certifyId}`)
      return face.answer
    },
  })
  const request = vi.fn(async () => 'granted' as 'granted' | 'denied')
  const applicant = fakeApplicant(
    { entryState: 'REAL_PERSON_AUTH' },
    {},
    { facePlugin, permissions: { request } },
  )
  const { http, logic } = applicant
  http
    .on(`GET ${path}/status`, () => status)
    .on('GET /api/v1/users/get-info', () => new ApiResult(500, null, '忙'))
    .on(`POST ${path}/face/init`, ({ body: { forceNewSession } }) => {
      steps.push(forceNewSession ? 'new check' : 'check')
      return { certifyId: 'id' }
    })
    .on(`GET ${path}/face/result`, () => ({ passed: true, authLevel: 'ID_PRO' }))
  await logic.loadInitial()
  return { ...applicant, verification: logic.verification, steps, face, request }
}

test('a refused name stays there to be mended, and leads no further', async () => {
  const { verification, http, steps, userManager } = await begin({ realNameVerified: false })
  expect([verification.realPersonAuthPrimaryActionLabel, verification.canStartRealPersonAuth]).toEqual([
    '提交并继续认证',
    false,
  ])
  await verification.startRealPersonAuth(page)
  verification.realNameController.text = '安然'
  await verification.startRealPersonAuth(page)
  verification.idCardNumberController.text = '1101'
  await verification.startRealPersonAuth(page)
  verification.idCardNumberController.text = '11010119900307123x'
  expect(verification.canStartRealPersonAuth).toBe(true)
  http.on(`POST ${path}/init`, () => new ApiResult(400, null, '不匹配'))
  expect(await verification.startRealPersonAuth(page)).toBe(false)
  expect([verification.realNameController.text, steps]).toEqual(['安然', []])
  expect(toasts).toEqual([
    '请输入真实姓名',
    '请输入身份证号',
    '请输入正确的身份证号',
    '基础实名认证失败，请稍后重试',
  ])

  // The name had been verified before, and the user's record can't be read.
  http.on(`POST ${path}/init`, () => {
    http.on(`GET ${path}/status`, () => ({ realNameVerified: true }))
    return new ApiResult(1013, null, '已认证')
  })
  http.on('GET /api/v1/companions/onboarding/state', () => new ApiResult(500, null, '忙'))
  expect(await verification.startRealPersonAuth(page)).toBe(true)
  expect([verification.realNameController.text, userManager.user.realNameStatus]).toEqual(['', true])
  expect([verification.realPersonAuthPassed, toasts.at(-1)]).toEqual([true, '实名认证成功'])
})

test('an expired check is followed by a new one, a cancelled check is gone on with', async () => {
  const running = { realNameVerified: true, faceAuthStatus: 'PROCESSING', certifyId: 'id' }
  const { verification, steps, face } = await begin(running)
  const shown = () => [
    verification.realPersonAuthPrimaryActionLabel,
    verification.realPersonAuthStatusMessage,
  ]
  expect(shown()).toEqual(['继续认证', '实名认证进行中，请继续完成认证'])
  face.answer = 'NET_RESPONSE_INVALID'
  expect(await verification.startRealPersonAuth(page)).toBe(false)
  expect(shown()).toEqual(['开始认证', expired])
  await verification.loadRealPersonAuthStatus()
  expect(shown()).toEqual(['开始认证', expired])
  face.answer = '1003,用户取消'
  await Promise.all([verification.startRealPersonAuth(page), verification.startRealPersonAuth(page)])
  expect(shown()).toEqual(['继续认证', '实名认证进行中，请继续完成认证'])
  expect(steps).toEqual(['check', 'face id', 'new check', 'face id'])
  expect(toasts).toEqual([expired, '你已取消本次认证，准备好后可再次开始'])
})

test('nobody sees the camera who refuses it, has left the page, or has passed already', async () => {
  const { verification, steps, request, http, logic } = await begin({ realNameVerified: true })
  await verification.startRealPersonAuth({ isVisible: false })
  expect(request).not.toHaveBeenCalled()
  request.mockResolvedValue('denied')
  await verification.startRealPersonAuth(page)
  expect(request).toHaveBeenCalledWith('realPersonFaceAuthCamera')

  http.on(`GET ${path}/status`, () => ({ authLevel: 'ID_PRO', faceAuthStatus: 'SUCCESS' }))
  http.on('GET /api/v1/companions/onboarding/state', () => ({ realPersonAuthPassed: true }))
  await verification.loadRealPersonAuthStatus()
  expect(logic.onboardingState?.realPersonAuthPassed).toBe(true)
  expect(await verification.startRealPersonAuth(page)).toBe(true)
  expect([steps, toasts]).toEqual([[], []])
})
