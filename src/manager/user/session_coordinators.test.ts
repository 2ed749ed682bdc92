/*
 * Drives both session coordinators through an ApiClient whose fake back end answers 401 on one
 * path and 1012 on another. The replies reach the coordinators by the client's hooks, and the
 * tests read the outcome from the user manager, the navigator's routes and what the request ends
 * with. The coordinators are single instances that outlive a test, so every test begins with a new
 * manager, client and home route.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { UserResp } from '../../model/user/user_resp'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { RealNameAuthRequiredCoordinator } from './real_name_auth_required_coordinator'
import { SessionUnauthorizedRecoveryCoordinator } from './session_unauthorized_recovery_coordinator'
import { UserManager } from './user_manager'
import { UserStore } from './user_store'

const user = UserResp.fromJson({ userId: 'a', token: 'now' })
let manager: UserManager
let client: ApiClient
/**
 * What the client sends as its token, kept apart from the manager's, so that a request can seem to
 * come from an earlier session.
 */
let token = 'now'

beforeEach(async () => {
  const store = new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() })
  manager = registry.put(UserManager, new UserManager({ store }))
  await manager.restored
  token = 'now'
  const http = new FakeHttp()
    .on('GET /expired', () => new ApiResult(401))
    .on('GET /private', () => new ApiResult(1012))
  client = new ApiClient(http)
  client.configureAuthTokenProvider(() => token)
  client.unauthorizedHandler = SessionUnauthorizedRecoveryCoordinator.instance.handle
  client.realNameAuthRequiredHandler = RealNameAuthRequiredCoordinator.instance.handle
  void appNavigator.replaceAll('/home')
})
afterEach(() => registry.delete(UserManager))

/**
 * Gives the error's name when a hook consumes the reply, and the reply itself when it is passed
 * through.
 */
const ask = (path: string) => client.getTyped(path, () => null).catch((error: Error) => error.name)
const dialogs = () => appNavigator.routes.filter((route) => route.kind === 'dialog')
const handled = 'ApiUnauthorizedHandledException'

test('however many replies say so, the session ends once, with one notice, and the login page follows', async () => {
  await manager.saveUser(user)
  const clearLogin = vi.spyOn(manager, 'clearLogin')
  manager.hooks.leaveIm = () => {
    throw new Error('offline')
  }
  expect(await Promise.all([ask('/expired'), ask('/expired'), ask('/expired')])).toEqual(
    Array(3).fill(handled),
  )
  // Not awaited: should it join the running logout, it would end only after the notice is closed
  // below.
  void SessionUnauthorizedRecoveryCoordinator.instance.handleKickedOffline()
  await settle()
  expect([clearLogin.mock.calls.length, manager.isLogin, dialogs().length]).toEqual([1, false, 1])
  dialogs()[0]?.close(true)
  await settle()
  expect(appNavigator.routes.map((route) => route.name)).toEqual(['/auth'])
})

test('a reply to a request of another session, or of none, ends nothing', async () => {
  await manager.saveUser(user)
  // The request now carries 'before' while the user's token is 'now', so the reply is consumed
  // without a logout.
  token = 'before'
  expect(await ask('/expired')).toBe(handled)
  await settle()
  expect([manager.isLogin, dialogs()]).toEqual([true, []])
  await manager.clearLogin()
  expect(await ask('/expired')).toBe(handled)
  await settle()
  expect(dialogs()).toEqual([])
})

test('the verification page opens once, and again only after it was closed', async () => {
  const count = () => appNavigator.routes.filter((route) => route.name === '/settings/real-name-auth').length
  await Promise.all([ask('/private'), ask('/private')])
  // With another page on top the check of the page's name no longer matches; the pending opening
  // alone prevents a second one.
  void appNavigator.push('/webViewPage')
  expect(await ask('/private')).toBe('ApiRealNameAuthRequiredHandledException')
  expect(count()).toBe(1)
  void appNavigator.replaceAll('/home')
  // Lets the closed page's opening settle, which clears it. The home route is new as well, not the
  // one remembered.
  await settle()
  await ask('/private')
  expect(count()).toBe(1)
})

test('the home page, whose tabs ask again whenever they are seen, leads to the verification once', async () => {
  const leave = async () => {
    appNavigator.back()
    // Until the closed page's opening has settled, a request would be consumed without leading
    // anywhere.
    await settle()
  }
  expect(await ask('/private')).toBe('ApiRealNameAuthRequiredHandledException')
  await leave()
  // The tab shows the back end's reason instead.
  expect(await ask('/private')).toMatchObject({ code: 1012 })
  expect(appNavigator.topPage?.name).toBe('/home')
  // Who orders is led there each time.
  void appNavigator.push('/orders/confirm')
  // Twice, because only a route named /home is remembered as having led there.
  for (let times = 0; times < 2; times++) {
    expect(await ask('/private')).toBe('ApiRealNameAuthRequiredHandledException')
    expect(appNavigator.topPage?.name).toBe('/settings/real-name-auth')
    await leave()
  }
})
