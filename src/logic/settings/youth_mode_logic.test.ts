/*
 * Drives `YouthModeLogic` against a fake back end that keeps one account, with the user manager
 * and in-memory stores between them. `phone` signs ann in and returns the handles. Its `open`
 * makes a logic whose password prompts are answered from a queue; `press` fills that queue,
 * presses the button and reports the steps asked for and the last toast. `account` is shared and
 * mutable, so a test edits it to stand for a change made elsewhere, which the app learns of when
 * it next fetches the record or signs in.
 */
import { expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { UserManager } from '../../manager/user/user_manager'
import { UserStore } from '../../manager/user/user_store'
import { YouthModeStore } from '../../manager/user/youth_mode_store'
import { UserResp } from '../../model/user/user_resp'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { YouthModeLogic, type YouthModePasswordFlowStep } from './youth_mode_logic'

const digestOf1234 = '81dc9bdb52d04dc20036dbd8313ed055'

/** A phone on which ann is signed in, and her account at the back end. */
async function phone(youthModePassword = '') {
  const preferences = memoryPreferences()
  const store = new YouthModeStore(preferences)
  const account = { userId: 'ann', youthModePassword }
  const http = new FakeHttp()
    .on('GET /api/v1/users/get-info', () => account)
    .on('POST /api/v1/users/youth-mode', ({ body }) => {
      // The handler toggles: with no password stored it keeps the one sent, otherwise the same one
      // clears it and a different one gets a 403. The same request sent twice would therefore undo
      // itself, which is why the logic reads the record before it posts.
      const { youthModePassword: current } = account
      if (current !== '' && current !== body.password) return new ApiResult(403, undefined, '密码错误')
      account.youthModePassword = current === '' ? String(body.password) : ''
      return account.youthModePassword
    })
  const api = new ApiClient(http)
  const users = new UserManager({
    store: new UserStore({ preferences, secrets: memorySecureStore() }),
    youthMode: store,
    api,
  })
  // Spreads the account as it is at this moment. A later edit of `account` reaches the user only
  // through another sign-in or a get-info request.
  const signIn = () => users.saveUser(UserResp.fromJson({ ...account, token: 't' }))
  await signIn()
  // The spy may be left from an earlier test and would then have seen this sign-in too. Clearing
  // it makes `routes` start out empty.
  const opened = vi.spyOn(appNavigator, 'replaceAll').mockClear()
  const open = () => {
    const asked: YouthModePasswordFlowStep[] = []
    const entries: string[] = []
    const askPassword = async (step: YouthModePasswordFlowStep) => {
      asked.push(step)
      return entries.shift()
    }
    const logic = new YouthModeLogic({ askPassword, users, api })
    logic.open()
    /** Presses the button and types these; then the sheet is closed. */
    const press = async (...typed: string[]) => {
      // Throws out what the last press left unused. Once the queue runs dry, `shift` gives
      // undefined, which the logic takes as the user backing out.
      entries.splice(0, entries.length, ...typed)
      asked.length = 0
      await logic.handlePrimaryAction()
      return [asked.join(' '), toasts.at(-1)]
    }
    return { logic, press }
  }
  const posts = () => http.requests.filter(({ method }) => method === 'POST').length
  return {
    account,
    http,
    users,
    store,
    open,
    signIn,
    posts,
    routes: () => opened.mock.calls.map(([page]) => page),
  }
}

test('it goes on once both entries are equal, and off with that password only', async () => {
  const { account, users, store, open, posts, routes } = await phone()
  const first = open()
  // Only 'create' gets an answer. 'confirm' gets undefined, so the flow ends without a post or a
  // toast.
  expect(await first.press('1234')).toEqual(['create confirm', undefined])
  expect([first.logic.isEnabled, posts()]).toEqual([false, 0])
  // 1111 and 1112 differ, so both steps are asked again, and 1234 twice then goes through.
  expect(await first.press('1111', '1112', '1234', '1234')).toEqual([
    'create confirm create confirm',
    '青少年模式已开启',
  ])
  expect([account.youthModePassword, store.loadPasswordHash('ann')]).toEqual([digestOf1234, digestOf1234])
  expect([users.isInYouthMode, routes()]).toEqual([true, ['/settings/youth-mode']])
  const locked = open()
  expect(await locked.press('1111')).toEqual(['disable', '密码错误，请重新输入'])
  // The one post is still that of switching on: a wrong password is turned down by comparing
  // digests, before anything is posted.
  expect([locked.logic.isEnabled, posts()]).toEqual([true, 1])
  expect(await locked.press('1234')).toEqual(['disable', '青少年模式已关闭'])
  expect([account.youthModePassword, store.loadPasswordHash('ann'), users.isInYouthMode]).toEqual([
    '',
    '',
    false,
  ])
  expect(routes()).toEqual(['/settings/youth-mode', '/auth/profile-setup'])
})

test('what another phone has switched off is off after the next sign-in', async () => {
  const { account, users, open, signIn } = await phone(digestOf1234)
  // Opening while the mode is on also persists the digest for ann. Were it still stored at the
  // last `open`, `onInit` would copy it back into the record and the mode would be on again.
  expect(open().logic.isEnabled).toBe(true)
  await users.clearLogin()
  account.youthModePassword = ''
  await signIn()
  expect(open().logic.isEnabled).toBe(false)
})

test('who has forgotten the password gets out with any, once support has lifted the lock', async () => {
  const { account, http, users, open } = await phone(digestOf1234)
  const { press } = open()
  // When the record can't be fetched, the failure is swallowed for a wrong password only, and the
  // user is told just that it is wrong.
  http.on('GET /api/v1/users/get-info', () => new ApiResult(502))
  expect(await press('1111')).toEqual(['disable', '密码错误，请重新输入'])
  http.on('GET /api/v1/users/get-info', () => account)
  expect(await press('1111')).toEqual(['disable', '密码错误，请重新输入'])
  account.youthModePassword = ''
  // 1111 doesn't match the old digest, but the fetched record has no password any more, and
  // merging it is enough to switch the mode off. A post here would have locked the account with
  // 1111, hence the check that it stays empty.
  expect(await press('1111')).toEqual(['disable', '青少年模式已关闭'])
  expect([users.isInYouthMode, account.youthModePassword]).toEqual([false, ''])
})

test('whatever answer tells of it ends all else at once', async () => {
  const { account, users, routes } = await phone()
  const ended: string[] = []
  Object.assign(users.hooks, { endCall: () => ended.push('call'), leaveRoom: () => ended.push('room') })
  account.youthModePassword = digestOf1234
  await users.refreshCurrentUserFromServer()
  // The second refresh brings the same password, so nothing is ended or opened again.
  await users.refreshCurrentUserFromServer()
  expect([ended, routes()]).toEqual([['call', 'room'], ['/settings/youth-mode']])
})

test('a record that says nothing leaves it locked', async () => {
  const { store, open, users } = await phone()
  store.persistPasswordHash(digestOf1234, 'ann')
  // The hash was stored after sign-in, so the record itself is still empty until `onInit` copies
  // the hash into it. The array is evaluated from left to right, so `isInYouthMode` is read after
  // `open`.
  expect([open().logic.isEnabled, users.isInYouthMode]).toEqual([true, true])
})

test('a refusal changes nothing and says why', async () => {
  const { http, open, users } = await phone()
  http.on('POST /api/v1/users/youth-mode', () => new ApiResult(400, undefined, '请稍等'))
  expect(await open().press('1234', '1234')).toEqual(['create confirm', '开启青少年模式失败：请稍等'])
  expect(users.isInYouthMode).toBe(false)
})

test('another try after a lost answer doesn’t undo what was done', async () => {
  const { account, http, open, posts } = await phone()
  const { logic, press } = open()
  // The change is made and its answer lost: the account is locked while the app sees only a 502.
  http.on('POST /api/v1/users/youth-mode', ({ body }) => {
    account.youthModePassword = String(body.password)
    return new ApiResult(502)
  })
  await press('1234', '1234')
  expect(logic.isEnabled).toBe(false)
  // The second press fetches the record first, finds a password where there was none, and stops
  // there with success. That is why the count of posts stays at 1.
  expect(await press('1234', '1234')).toEqual(['create confirm', '青少年模式已开启'])
  expect([logic.isEnabled, posts()]).toEqual([true, 1])
})

test('an answer for who has signed out is dropped', async () => {
  const { http, open, users, store, routes } = await phone()
  const answer = http.late('POST /api/v1/users/youth-mode', () => digestOf1234)
  const pressed = open().press('1234', '1234')
  // The logic sends get-info and then the post, so two requests mean that the post is on its way.
  // Signing out sooner would catch an earlier step instead.
  await vi.waitFor(() => expect(http.requests.length).toBe(2))
  await users.clearLogin()
  answer()
  await pressed
  expect([users.isInYouthMode, store.loadPasswordHash('ann'), routes()]).toEqual([false, '', []])
})
