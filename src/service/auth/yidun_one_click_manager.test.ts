/*
 * Tests the one-click manager against a fake kit, a hand-driven clock and an event stream. The
 * sign-in page stays open until a test calls the stored resolver or emits a page event, so the
 * order of answer, event and timeout is under the test's control. Managers are collected and
 * disposed after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { EventStream } from '../../lib_base/util/event_stream'
import { asList, asMap, type JsonMap } from '../../lib_base/util/record_reader'
import { YidunOneClickManager } from './yidun_one_click_manager'

const managers: YidunOneClickManager[] = []
afterEach(async () => {
  // splice(0) empties the list while handing over its managers, so the next test starts with none.
  for (const manager of managers.splice(0)) await manager.dispose()
})

function start() {
  const clock = new FakeClock()
  const events = new EventStream<unknown>()
  // One resolver per opened page, in order of opening. Its length counts the pages, and an old
  // entry can give a late answer.
  const answers: ((answer: JsonMap | undefined) => void)[] = []
  const sdk = {
    events,
    init: vi.fn(async () => ({ success: true })),
    verifyEnable: async () => ({ success: 'true' }),
    // The code is a string and the token is nested, so a pre-fetch exercises both lenient
    // readings.
    preFetchNumber: async () => ({ resultCode: '100', resultData: { token: 'prefetched' } }),
    setUiConfig: vi.fn(async (_: { uiConfig: JsonMap }) => {}),
    // Stays pending until the test calls the stored resolver.
    onePassLogin: () => new Promise<JsonMap | undefined>((answer) => answers.push(answer)),
    closeAuthView: vi.fn(async () => {}),
  }
  const manager = new YidunOneClickManager({ sdk, clock })
  managers.push(manager)
  // answer resolves the latest page; answers reaches earlier ones too.
  return { clock, events, sdk, manager, answer: (map?: JsonMap) => answers.at(-1)?.(map), answers }
}

test('it initialises once for each business id, and puts the app’s look on the page', async () => {
  const { manager, sdk } = start()
  await expect(manager.initIfNeeded(' ')).rejects.toThrow('易盾 businessId 不能为空')
  // ' a ' is trimmed to 'a' and reuses the first initialisation, so three calls make two inits.
  for (const id of ['a', ' a ', 'b']) await manager.initIfNeeded(id)
  expect(sdk.init).toHaveBeenCalledTimes(2)
  const [{ uiConfig }] = sdk.setUiConfig.mock.lastCall!
  expect(uiConfig).toMatchObject({ loginBtnText: '本机号码一键登录', navHeight: 0 })
  // The order is checked as well as the set of widgets.
  expect(asList(uiConfig.widgets).map((widget) => asMap(widget).viewId)).toEqual([
    'title',
    'subtitle',
    'switch_pill_bg',
    'switch_icon',
    'switch_label',
    'wechat_icon',
    'douyin_icon',
    'qq_icon',
  ])
})

// The first row has no token of its own and takes the pre-fetched one, while in the second 'own'
// wins over it. The third has a token but no operator code, and therefore fails.
test.each([
  [
    { success: true, accessToken: 'op' },
    { status: 'success', yidunToken: 'prefetched', accessToken: 'op' },
  ],
  [
    { resultCode: 100, resultData: { ydToken: 'own', accessCode: 'code' } },
    { status: 'success', yidunToken: 'own', accessToken: 'code' },
  ],
  [{ success: true }, { status: 'failed', message: '授权成功但未返回运营商授权码' }],
  [
    { success: false, errorMsg: '余额不足' },
    { status: 'failed', message: '余额不足' },
  ],
  [undefined, { status: 'failed', message: '授权登录失败' }],
])('an answer of %j gives %j', async (map, expected) => {
  const { manager, answer, sdk } = start()
  await manager.preFetchToken()
  const result = manager.requestAccessToken()
  // Lets the manager reach onePassLogin, so that the resolver is there to call.
  await settle()
  answer(map)
  expect(await result).toMatchObject(expected)
  // The page is closed exactly once, after failures too.
  expect(sdk.closeAuthView).toHaveBeenCalledOnce()
})

test('the token of a pre-fetch serves one attempt', async () => {
  const { manager, answer } = start()
  await manager.preFetchToken()
  // The answers are identical, but the first attempt uses up the pre-fetched token. The second
  // finds no token and fails.
  for (const status of ['success', 'failed']) {
    const result = manager.requestAccessToken()
    await settle()
    answer({ success: true, accessToken: 'op' })
    expect((await result).status).toBe(status)
  }
})

test.each([
  [
    { type: 'login', cancel: true },
    { status: 'cancelled', message: '用户取消授权' },
  ],
  [{ action: 'switchMobileAction' }, { status: 'switchMobileRequested' }],
  [{ action: 'qqLoginAction' }, { status: 'thirdPartyRequested', loginType: 'qq' }],
  [{ action: 'backAction' }, { status: 'cancelled', message: '授权页已关闭' }],
])('the page reporting %j gives %j', async (event, expected) => {
  const { manager, events } = start()
  const result = manager.requestAccessToken()
  await settle()
  // An action without a meaning for the session must leave it open; otherwise the next event would
  // come too late to decide the result.
  events.emit({ action: 'checkedAction' })
  events.emit(event)
  expect(await result).toMatchObject(expected)
})

test('a page that is gone has 900 ms for its answer', async () => {
  const { manager, events, clock, answer } = start()
  const prompt = manager.requestAccessToken()
  await settle()
  events.emit({ action: 'authViewDidDisappear' })
  // 500 ms is within the grace, so the answer that follows still wins.
  await clock.pass(500)
  // Carries its own token, since nothing was pre-fetched here.
  answer({ success: true, token: 't', accessToken: 'op' })
  expect((await prompt).status).toBe('success')

  const silent = manager.requestAccessToken()
  await settle()
  events.emit({ action: 'authViewDidDisappear' })
  // With no answer, the full 900 ms turn the silence into a cancellation.
  await clock.pass(900)
  expect(await silent).toMatchObject({ status: 'cancelled', message: '授权页已关闭' })
})

test('there is one page at a time, and an answer of an earlier one is dropped', async () => {
  const { manager, events, answers } = start()
  // The first call stores its session before it yields, so the second finds it and opens no page.
  const both = [manager.requestAccessToken(), manager.requestAccessToken()]
  await settle()
  expect(answers).toHaveLength(1)
  events.emit({ action: 'closeAction' })
  expect((await Promise.all(both)).map(({ status }) => status)).toEqual(['cancelled', 'cancelled'])

  const next = manager.requestAccessToken()
  await settle()
  // The first page answers after its session ended. Accepting this would give the new session the
  // token 'old'.
  answers[0]?.({ success: true, token: 'old', accessToken: 'old' })
  await settle()
  answers[1]?.({ success: true, token: 'new', accessToken: 'new' })
  expect((await next).yidunToken).toBe('new')
})

test('a release lets go of who waits, and of the events', async () => {
  const { manager, events, clock } = start()
  const result = manager.requestAccessToken()
  await settle()
  // Starts the grace timer, so the release has a pending timer to cancel as well as a waiting
  // caller.
  events.emit({ action: 'authViewDealloc' })
  await manager.dispose()
  expect(await result).toMatchObject({ status: 'cancelled', message: '授权流程已释放' })
  // Neither a listener nor a timer may survive the release.
  expect([events.listenerCount, clock.pendingCount]).toEqual([0, 0])
})
