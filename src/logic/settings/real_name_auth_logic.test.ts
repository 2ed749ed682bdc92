import { expect, test, vi } from 'vitest'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { UserManager } from '../../manager/user/user_manager'
import { UserStore } from '../../manager/user/user_store'
import { UserResp } from '../../model/user/user_resp'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { RealNameAuthLogic } from './real_name_auth_logic'

const busy = () => new ApiResult(400, null, '忙')
const [statusPath, infoPath, initPath] = [
  'GET /api/v1/real-person-auth/status',
  'GET /api/v1/users/get-info',
  'POST /api/v1/real-person-auth/init',
]

function openPage(user: object = {}) {
  const http = new FakeHttp().on(statusPath, busy).on(infoPath, busy)
  const userManager = new UserManager({
    store: new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() }),
  })
  userManager.user = UserResp.fromJson({ userId: 'u', token: 't', ...user })
  const logic = new RealNameAuthLogic({ api: new ApiClient(http), userManager })
  const fillIn = () => {
    logic.nameController.text = ' 安然 '
    logic.certNoController.text = '11010119900307123x'
    logic.agreementAccepted = true
  }
  return { http, userManager, logic, fillIn }
}

test('what the status says counts more than the user’s record', async () => {
  const { http, logic, userManager } = openPage({ realNameStatus: true })
  const arrive = http.late(statusPath, () => ({ realNameVerified: false }))
  http.on(infoPath, () => ({ userId: 'somebody else', realNameStatus: false }))
  logic.open()
  await settle()
  expect([logic.stage, userManager.user.realNameStatus]).toEqual(['success', true])
  arrive()
  await vi.waitFor(() => expect(logic.stage).toBe('form'))
})

test.each([
  ['accepted', () => ({ needFaceAuth: true })],
  ['known from before', () => new ApiResult(1013, null, '已认证')],
  [
    'accepted in an answer that is lost',
    (http: FakeHttp) => {
      http.on(statusPath, () => ({ realNameVerified: true }))
      return new ApiResult(500, null, '忙')
    },
  ],
])('a name that is %s is a success, whatever can’t be read afterwards', async (_, answer) => {
  const { http, logic, userManager, fillIn } = openPage()
  const lines = vi.spyOn(logger, 'info')
  logic.open()
  fillIn()
  http.on(initPath, ({ body }) => {
    expect(body).toEqual({ certName: '安然', certNo: '11010119900307123X' })
    return answer(http)
  })
  await Promise.all([logic.submit(), logic.submit()])
  expect([logic.stage, userManager.user.realNameStatus]).toEqual(['success', true])
  expect(http.requests.filter(({ method }) => method === 'POST').length).toBe(1)
  expect(JSON.stringify(lines.mock.calls)).not.toMatch(/安然|19900307/)
})

test('a refused name ends in words of the page’s own, and nobody else is marked as verified', async () => {
  const { http, logic, userManager, fillIn } = openPage()
  logic.open()
  await logic.submit()
  expect(logic.stage).toBe('form')
  fillIn()
  http.on(initPath, () => new ApiResult(1012, null, '先认证'))
  await logic.submit()
  expect([logic.stage, logic.failureMessage]).toEqual([
    'failure',
    '请仔细核对填写信息，以及验证过程中是否按照要求完成验证',
  ])
  const arrive = http.late(initPath, () => ({}))
  const submitting = logic.submit()
  await userManager.clearLogin()
  userManager.user = UserResp.fromJson({ userId: 'v', token: 't' })
  arrive()
  await submitting
  expect(userManager.user.realNameStatus).toBe(false)
})
