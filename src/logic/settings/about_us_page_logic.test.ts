/*
 * Checks the search for a newer version from the page logic down to the request body, with only
 * the HTTP layer and the device replaced. It covers a found update, a missing build number, and
 * the toast for each way of finding none.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { SettingsAboutService } from '../../service/settings/settings_about_service'
import { AboutUsPageLogic } from './about_us_page_logic'

function open(answer: unknown, buildNumber = '7') {
  const http = new FakeHttp().on('POST /api/app/app-version/check-update', () => answer)
  const device = { appName: '玩伴', getAppVersion: '1.2.0', getVersionCode: buildNumber }
  const logic = new AboutUsPageLogic(new SettingsAboutService(new ApiClient(http), device))
  return { logic, bodies: () => http.requests.map(({ body }) => JSON.parse(String(body))) }
}

// The flag comes as text with spaces and a capital, and still counts as true; the value yes in the
// last test doesn't.
test('two quick taps send one request, whose answer is a newer version', async () => {
  const { logic, bodies } = open({ hasUpdate: ' True ', latestVersionName: '2.0.0' })
  // Both calls start before either has an answer. The second is dropped and gives undefined, so a
  // single body was sent.
  const [update, second] = await Promise.all([logic.checkForUpdate(), logic.checkForUpdate()])
  expect([update?.currentVersion, update?.latestVersion, second]).toEqual(['v1.2.0', 'v2.0.0', undefined])
  expect(bodies()).toEqual([{ appId: expect.any(String), platform: 'ANDROID', versionCode: '7' }])
  expect(logic.about.currentVersionLabel).toBe('v1.2.0 (7)')
})

test('without a build number the oldest is meant', async () => {
  const { logic, bodies } = open({}, '')
  await logic.checkForUpdate()
  // An empty build number leaves the brackets out of the label and is sent as 0.
  expect([logic.about.currentVersionLabel, bodies()[0].versionCode]).toEqual(['v1.2.0', '0'])
})

test.each([
  [{ hasUpdate: 'yes' }, '当前已是最新版本'],
  [new ApiResult(500, undefined, '系统维护中'), '检查版本更新失败：系统维护中'],
  [new ApiResult(500), '检查版本更新失败'],
])('without a newer version the user is told why: %j', async (answer, text) => {
  const { logic } = open(answer)
  expect(await logic.checkForUpdate()).toBeUndefined()
  // The server's own message follows the general one after a colon; without it the general one
  // stands alone. The action must also have ended after a failure, or no further check could
  // start.
  expect([toasts.at(-1), logic.checking.isRunning]).toEqual([text, false])
})
