/*
 * Runs UserManager with a UserStore over in-memory preferences and secrets, a fake back end and a
 * clock moved by hand. Another manager over the same two stores plays the next start of the app or
 * a second window, so what was really stored is seen by restoring it there. The tests follow a
 * sign-in through saves, failed writes, logouts and late answers, and many start several of these
 * at once, where the order of the calls decides who remains.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { UserResp } from '../../model/user/user_resp'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { UserManager } from './user_manager'
import { UserStore } from './user_store'

/**
 * The plain record's key. The tokens are kept in the secret store under keys of their own.
 */
const key = 'veltrano_user_resp_v1'
const anna = UserResp.fromJson({ userId: 'anna', token: 'token-a', imToken: 'im-a', diamonds: 5 })
const ben = UserResp.fromJson({ userId: 'ben', token: 'token-b', imToken: 'im-b' })

let preferences = memoryPreferences()
let secrets = memorySecureStore()
let http = new FakeHttp()
let clock = new FakeClock()

/**
 * Does not wait for the stored user. A test may save at once all the same, since a restore that
 * finds another user in place by then drops what it read.
 */
function start(own = preferences): UserManager {
  const manager = new UserManager({
    store: new UserStore({ preferences: own, secrets }),
    api: new ApiClient(http, clock),
    clock,
  })
  manager.open()
  return manager
}

beforeEach(() => {
  preferences = memoryPreferences()
  secrets = memorySecureStore()
  http = new FakeHttp()
  clock = new FakeClock()
})

test('a saved user is back at the next start, with the tokens nowhere in the plain record', async () => {
  const frame = { itemId: '7', name: '月光', effectImageUrl: 'https://a/f.png' }
  const user = UserResp.fromJson({ ...anna.toJson(), avatarFrame: frame, roles: ['COMPANION'] })
  await start().saveUser(user)
  expect(preferences.get(key)).not.toMatch(/token-a|im-a/)
  const next = start()
  await next.restored
  expect(next.user).toEqual(user)
})

test.each([
  ['nothing', undefined],
  ['blanks', '  '],
  ['a list', '[]'],
  ['no JSON', '{'],
])('a start with %s stored is signed out', async (_, text) => {
  if (text !== undefined) preferences.set(key, text)
  const manager = start()
  await manager.restored
  // The very same object, not just an equal one: the manager never holds an empty user.
  expect(manager.user).toBe(UserResp.anonymous)
  // Reading leaves even a broken record as it was.
  expect(preferences.get(key)).toBe(text)
})

test('a record from before, with its tokens inside, keeps them', async () => {
  // The secret store is empty here, so the tokens can come from nowhere but the record.
  preferences.set(key, JSON.stringify(anna.toJson()))
  const manager = start()
  await manager.restored
  expect(manager.token).toBe('token-a')
})

test.each(['veltrano_user_im_token_v1', 'veltrano_user_token_v1'])(
  'a save that fails once at %s is made up for by the next one',
  async (name) => {
    const { write } = secrets
    secrets.write = async (key, value) => {
      // Only one of the two secrets fails, and saveUser still resolves.
      if (key === name) throw new Error('full')
      await write(key, value)
    }
    const manager = start()
    await manager.saveUser(anna)
    secrets.write = write
    // The tokens are the same as before and only diamonds go from 5 to 6, yet the secret that was
    // missed must be written now.
    await manager.saveUser(anna.copyWith({ diamonds: 6 }))
    const next = start()
    await next.restored
    expect([next.token, next.user.imToken, next.user.diamonds]).toEqual(['token-a', 'im-a', 6])
  },
)

test('a chat token that can’t be stored once signs nobody out, also when it comes with a renewed sign-in', async () => {
  const manager = start()
  await manager.saveUser(anna)
  const { write } = secrets
  secrets.write = async (key, value) => {
    // Picked by value, so the renewed sign-in token gets through and only the chat token is lost.
    if (value === 'im-b') throw new Error('full')
    await write(key, value)
  }
  await manager.saveUser(anna.copyWith({ token: 'renewed', imToken: 'im-b' }))
  secrets.write = write
  const atOnce = start()
  await atOnce.restored
  expect([atOnce.isLogin, manager.isLogin]).toEqual([true, true])
  // Saves the whole user again, with the 'im-b' that the manager kept in memory, which makes up
  // for the lost write.
  await manager.session.change({ diamonds: 6 })
  const later = start()
  await later.restored
  expect(later.user).toMatchObject({ userId: 'anna', token: 'renewed', imToken: 'im-b', diamonds: 6 })
})

test('a logout during a save leaves nothing of the user, and a sign-in after it stays', async () => {
  const manager = start()
  const saves = [manager.saveUser(anna), manager.saveUser(anna.copyWith({ diamonds: 6 }))]
  // Empties the current user at once, so the check that both saves hand to the store finds ''
  // instead of 'anna' from here on.
  const logout = manager.clearLogin()
  await Promise.all([...saves, logout])
  expect([preferences.get(key), await secrets.read('veltrano_user_token_v1')]).toEqual([undefined, undefined])
  // Each call runs up to its first wait before the next one starts: the erase is asked for before
  // ben's write, and must not take ben away.
  await Promise.all([manager.saveUser(anna), manager.clearLogin(), manager.saveUser(ben)])
  const next = start()
  await next.restored
  expect([next.userId, next.token]).toEqual(['ben', 'token-b'])
})

test.each<[string, (there: UserManager) => Promise<unknown>]>([
  ['stores', (there) => there.session.change({ diamonds: 6 })],
  ['renews', (there) => there.saveUser(anna.copyWith({ token: 'renewed' }))],
  ['clears', (there) => there.clearLogin()],
])('what another window still %s changes nothing once somebody has signed out or in', async (_, act) => {
  // Ben has another id, the second has the same id with another token, and undefined is nobody.
  // Comparing ids alone would miss the second.
  for (const next of [ben, anna.copyWith({ token: 'newer' }), undefined]) {
    await start().saveUser(anna)
    const [here, there] = [start(), start()]
    await Promise.all([here.restored, there.restored])
    await here.clearLogin()
    if (next) await here.saveUser(next)
    // This window still holds anna with 'token-a', and its own session counts as current, so the
    // refusal has to come from comparing with what is stored.
    await act(there)
    const later = start()
    await later.restored
    expect([later.userId, later.token]).toEqual([next?.userId ?? '', next?.token ?? ''])
  }
})

test('what changes in one window shows in the others, and none of them undoes it', async () => {
  await start().saveUser(anna)
  let tell = () => {}
  // Shares the stored data with the other window but catches the listener, so that the test
  // decides when this one hears of a change.
  const there = start({ ...preferences, onChangeElsewhere: (_, listener) => (tell = listener) })
  const here = start()
  await Promise.all([here.restored, there.restored])
  await here.session.change({ nickname: '安' })
  tell()
  await settle()
  expect(there.user.nickname).toBe('安')
  // What a window changes while it reads the stored user is newer, and stays.
  tell()
  // Changes the user before the read begun by tell() is back. That read is then dropped, or it
  // could bring back the 5 diamonds.
  await there.session.change({ diamonds: 6 })
  await settle()
  expect(there.user).toMatchObject({ nickname: '安', diamonds: 6, token: 'token-a' })
})

test('every step of a logout runs, though others fail or never end', async () => {
  const manager = start()
  await manager.saveUser(anna)
  const clearImProfiles = vi.fn()
  const left: string[] = []
  Object.assign(manager.hooks, {
    // Notes who is signed in when it runs: 'anna' shows that the room is left before the user is
    // emptied.
    leaveRoom: () => left.push(manager.userId),
    leaveIm: () => new Promise(() => {}),
    leaveRoomAudio: () => {
      throw new Error('no audio')
    },
    clearImProfiles,
  })
  const done = manager.clearLogin()
  // One step hangs, so one limit of 5,000 ms is enough. The steps run one after another, and a
  // second hanging one would need as much again.
  await clock.pass(5_000)
  await done
  // The last step of all, after the one that hangs and the one that throws.
  expect(clearImProfiles).toHaveBeenCalledOnce()
  expect(left).toEqual(['anna'])
  expect(manager.isLogin).toBe(false)
})

test('IM profiles are cleared before another user is the current one, and only then', async () => {
  const manager = start()
  const seen: string[] = []
  manager.hooks.clearImProfiles = () => seen.push(manager.userId)
  for (const user of [anna, anna.copyWith({ diamonds: 1 }), ben]) await manager.saveUser(user)
  // Neither the first sign-in, from an empty id, nor the save with the same id clears anything.
  // The change to ben does, while anna is still current.
  expect(seen).toEqual(['anna'])
})

test('a refresh keeps what the answer leaves empty, and replaces the rest', async () => {
  http.on('GET /api/v1/users/get-info', () => ({ userId: 'anna', diamonds: 9 }))
  const manager = start()
  expect(await manager.refreshCurrentUserFromServer()).toBe(false)
  // Signed out, it returns before it asks the back end.
  expect(http.requests).toHaveLength(0)
  await manager.saveUser(anna.copyWith({ nickname: 'Anna' }))
  expect(await manager.refreshCurrentUserFromServer()).toBe(true)
  const { token, imToken, diamonds, nickname } = manager.user
  // The answer lacks both tokens and the nickname: the tokens stay, while the nickname goes from
  // 'Anna' to empty.
  expect([token, imToken, diamonds, nickname]).toEqual(['token-a', 'im-a', 9, ''])
})

test('answers for another user, without an IM token, or after a logout change nothing', async () => {
  const manager = start()
  await manager.saveUser(anna)
  http.on('GET /api/v1/users/get-info', () => ben.toJson())
  http.on('POST /api/v1/users/im-token/refresh', () => ({ userId: 'anna', imToken: ' ' }))
  expect(await manager.refreshCurrentUserFromServer()).toBe(false)
  expect(await manager.refreshCurrentUserImToken()).toBe(false)
  // Still the same object, so neither answer led to a save.
  expect(manager.user).toBe(anna)

  // The same user is back by the time the answer arrives, with a newer token than the answer's.
  let answer: (user: unknown) => void = () => {}
  http.on('GET /api/v1/users/get-info', () => new Promise((done) => (answer = done)))
  const refresh = manager.refreshCurrentUserFromServer()
  // The request must have reached the fake back end first, or answer would still be the empty
  // function.
  await settle()
  await manager.clearLogin()
  await manager.saveUser(anna.copyWith({ token: 'newer' }))
  // The user has changed meanwhile, which would normally mean asking again, but the session that
  // asked is over, so the answer is returned and then dropped.
  answer(anna.toJson())
  expect(await refresh).toBe(false)
  expect(manager.token).toBe('newer')
})

test('what an answer changes goes to the user who asked, or to nobody', async () => {
  const manager = start()
  expect(await manager.session.change({ diamonds: 1 })).toBe(false)
  await manager.saveUser(anna)
  const { session } = manager
  expect(await session.change({ diamonds: 6 })).toBe(true)
  await manager.updateCurrentUserMobile(' 138 ', session)
  expect(manager.user).toMatchObject({ userId: 'anna', token: 'token-a', diamonds: 6, mobile: '138' })

  await manager.saveUser(ben)
  // Without the second argument the number would go to the present session, which is ben's.
  await manager.updateCurrentUserMobile('138', session)
  expect([await session.change({ diamonds: 7 }), session.isCurrent]).toEqual([false, false])
  expect(manager.user).toBe(ben)
})
