import { beforeEach, expect, test, vi } from 'vitest'
import { ApiRealNameAuthRequiredHandledException } from '../../lib_base/net/api_errors'
import { toasts } from '../../lib_base/testing/toasts'
import { blockChanges } from '../../service/social/block_changes'
import { callCenterStatusText, callMiniOverlayData, callStatusPillText } from './call_texts'
import { type CallPhone, CallTown } from './fake_call_town'

let town: CallTown
let ann: CallPhone
let bo: CallPhone
let cem: CallPhone
beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  town = new CallTown()
  ann = town.add('ann')
  bo = town.add('bo')
  cem = town.add('cem')
})

const moment = () => town.clock.pass(1)
const startCall = (from: CallPhone, to: CallPhone, mediaMode: 'audio' | 'video' = 'audio') =>
  from.manager.startOutgoingCall({ targetUserId: to.userId, mediaMode })
const textsOf = ({ call }: CallPhone) => call && [callStatusPillText(call), callCenterStatusText(call)]

async function ring(mediaMode?: 'audio' | 'video') {
  void startCall(ann, bo, mediaMode)
  await moment()
}
async function talk(mediaMode?: 'audio' | 'video') {
  await ring(mediaMode)
  void bo.call?.answer()
  await moment()
}

test('two people ring, talk and part; each reads how it stands, and the chat keeps it once', async () => {
  town.delayMs = () => 100
  const isPlaced = startCall(ann, bo, 'video')
  await town.clock.pass(150)
  expect(textsOf(ann)).toEqual(['正在发起', '正在发起通话邀请...'])
  await town.clock.pass(600)
  expect(await isPlaced).toBe(true)
  expect(textsOf(ann)).toEqual(['等待接听', '邀请已发出，正在等待对方响应...'])
  expect(textsOf(bo)).toEqual(['视频来电', '邀请你进行视频通话'])
  expect([ann.busy, bo.busy]).toEqual([
    ['microphone', 'camera', 'page', 'claim', 'screen'],
    ['ring', 'page', 'claim', 'screen'],
  ])

  void bo.call?.answer()
  await town.clock.pass(150)
  expect(textsOf(bo)).toEqual(['正在接通', '通话建立中...'])
  await town.clock.pass(300)
  expect(textsOf(ann)).toEqual(['对方振铃中', '对方已收到邀请，正在等待接听...'])
  await town.clock.pass(200)
  expect(textsOf(ann)).toEqual(['00:00', ''])
  await town.clock.pass(75 * 60_000 + 9_000)
  expect(textsOf(bo)).toEqual(['75:09', ''])
  expect(bo.call && callMiniOverlayData(bo.call).statusText).toBe('通话中...')

  ann.call?.hangUp()
  expect([ann.busy, ann.call]).toEqual([[], undefined])
  await town.clock.pass(200)
  expect([bo.busy, toasts.splice(0)]).toEqual([[], ['对方已挂断']])
  expect([ann.summaries, bo.summaries]).toEqual([
    [{ outcome: 'connectedCompleted', durationSeconds: 4509 }],
    [],
  ])
})

test.each<[string, () => unknown, readonly string[], string]>([
  ['the caller gives up', () => ann.call?.hangUp(), ['对方已取消通话'], 'callerCancelled'],
  ['the callee refuses', () => bo.call?.hangUp(), ['对方已拒绝'], 'calleeRejected'],
  ['the caller signs out', () => ann.signOut(), ['对方已取消通话'], 'callerCancelled'],
  ['the callee’s window closes', () => bo.reload(true), ['对方已拒绝'], 'calleeRejected'],
])('%s while it rings', async (_, end, told, outcome) => {
  await ring()
  end()
  await moment()
  expect([ann.busy, bo.busy, toasts.splice(0)]).toEqual([[], [], told])
  expect(ann.summaries).toEqual([{ outcome, durationSeconds: 0 }])
})

test('a call that came while the user looked at something else rings when they come back', async () => {
  for (const ending of ['answered', 'given up'] as const) {
    bo.look('hidden')
    await ring()
    expect(bo.busy).not.toContain('ring')
    if (ending === 'given up') {
      ann.call?.hangUp()
      await moment()
    }
    bo.look('resumed')
    await moment()
    expect(bo.busy.includes('ring')).toBe(ending === 'answered')
    void bo.call?.answer()
    await moment()
    bo.look('hidden')
    bo.look('resumed')
    await moment()
    expect(bo.busy).not.toContain('ring')
    ann.call?.hangUp()
    await moment()
  }
})

test('no phone rings for ever, also when the caller has gone without a word', async () => {
  await ring()
  await town.clock.pass(60_000)
  expect([ann.busy, bo.busy, toasts.splice(0)]).toEqual([[], [], ['对方暂时无人接听', '对方已取消通话']])
  expect(ann.summaries).toEqual([{ outcome: 'calleeMissed', durationSeconds: 0 }])
  await ring()
  ann.reload(false)
  await town.clock.pass(60_000)
  expect(bo.busy).toContain('ring')
  await town.clock.pass(10_000)
  expect(bo.busy).toEqual([])
})

test('who is answered by a phone that dies right then doesn’t call for ever', async () => {
  await ring()
  bo.reload(false)
  void town.carry('bo', 'ann', { type: 'accept', callId: ann.call?.callId })
  await town.clock.pass(39_000)
  expect(textsOf(ann)?.[0]).toBe('对方振铃中')
  await town.clock.pass(2_000)
  expect([ann.busy, toasts.splice(0)]).toEqual([[], ['对方暂时无人接听']])
})

test('a phone rings no longer than until its caller’s line is back', async () => {
  await ring()
  ann.setOnline(false)
  await town.clock.pass(40_000)
  expect([ann.call, bo.busy.includes('ring')]).toEqual([undefined, true])
  ann.setOnline(true)
  await moment()
  expect(bo.busy).toEqual([])
})

test.each([
  ['still calls hears late that the other one has hung up', 150, ['end']],
  ['has talked doesn’t: some apps would take it for the end of their next call', 1_000, []],
])('who %s', async (_, answeredForMs, told) => {
  await ring()
  town.delayMs = () => 100
  void bo.call?.answer()
  await town.clock.pass(answeredForMs)
  bo.setOnline(false)
  bo.call?.hangUp()
  await town.clock.pass(30_000)
  const carry = vi.spyOn(town, 'carry')
  bo.setOnline(true)
  await town.clock.pass(100)
  expect(carry.mock.calls.map(([, , signal]) => (signal as { type?: string }).type)).toEqual(told)
  expect(ann.busy).toEqual([])
})

test('when another phone of the callee refuses, the two who talk don’t notice', async () => {
  await talk()
  for (const type of ['reject', 'busy']) void town.carry('bo', 'ann', { type, callId: ann.call?.callId })
  await moment()
  expect([ann.call?.phase, toasts.splice(0)]).toEqual(['connected', []])
})

test('who talks is busy to everybody else, and doesn’t notice', async () => {
  await talk()
  void startCall(cem, ann)
  await moment()
  expect([cem.busy, toasts.splice(0), cem.summaries]).toEqual([
    [],
    ['对方忙线中'],
    [{ outcome: 'calleeBusy', durationSeconds: 0 }],
  ])
  expect(ann.call?.phase).toBe('connected')
  ann.call?.hangUp()
  await moment()
  ann.media.claimLiveRoom('room')
  void startCall(cem, ann)
  await moment()
  expect(toasts.splice(0).at(-1)).toBe('对方忙线中')
  await startCall(ann, cem)
  expect(toasts.splice(0)).toEqual(['当前正在语音房中，请先退出房间'])
})

test('a stranger can’t end a call, fake one or disturb it', async () => {
  await ring()
  const callId = ann.call?.callId
  const invite = { type: 'invite', callId: 'x', callerUserId: 'bo', calleeUserId: 'ann', channelId: 'c' }
  const lies = ['accept', 'reject', 'cancel', 'end', 'busy'].map((type) => ({ type, callId }))
  for (const lie of [...lies, { type: 'end' }, invite]) void town.carry('cem', 'ann', lie)
  // The refusal of an earlier call of the same two.
  void town.carry('bo', 'ann', { type: 'reject', callId: 'old' })
  await moment()
  expect([textsOf(ann)?.[0], bo.call?.phase, toasts.splice(0)]).toEqual(['等待接听', 'incoming', []])

  ann.call?.hangUp()
  await moment()
  toasts.splice(0)
  void town.carry('cem', 'ann', invite)
  void town.carry('cem', 'ann', { ...invite, callerUserId: 'cem', calleeUserId: 'bo' })
  void town.carry('cem', 'ann', { type: 'cancel' })
  await moment()
  expect([ann.busy, toasts.splice(0)]).toEqual([[], []])
})

test('who blocks the other one is no longer on the air with them', async () => {
  await talk()
  blockChanges.emit({ userId: 'cem', isBlocked: true })
  expect(ann.busy).toContain('microphone')
  blockChanges.emit({ userId: 'bo', isBlocked: true })
  await moment()
  expect([ann.busy, bo.busy, toasts.splice(0)]).toEqual([[], [], ['对方已挂断']])
})

test('an invitation that waited at the service rings only while its call may be on', async () => {
  for (const [waitedMs, rings] of [
    [50_000, true],
    [61_000, false],
  ] as const) {
    bo.setOnline(false)
    await ring()
    await town.clock.pass(waitedMs)
    bo.setOnline(true)
    await moment()
    expect(bo.busy.includes('ring')).toBe(rings)
    ann.call?.hangUp()
    await moment()
  }
})

test('what goes wrong is said, and leaves nothing behind on either side', async () => {
  town.signalCode = 405
  void startCall(ann, bo, 'video')
  await moment()
  expect(toasts.splice(0)).toEqual(['视频通话发起失败，请稍后重试'])
  town.signalCode = 0
  const refusals = [new Error('你已拉黑对方，解除后才能通话'), new ApiRealNameAuthRequiredHandledException()]
  for (const [at, refusal] of refusals.entries()) {
    await ring()
    town.refusal = () => refusal
    void bo.call?.answer()
    await moment()
    town.refusal = () => undefined
    // For a missing real name another page opens, in place of a toast.
    expect(toasts.splice(0)).toEqual([...(at === 0 ? [refusal.message] : []), '对方已拒绝'])
  }
  await talk()
  ann.setOnline(false)
  await town.clock.pass(17_000)
  expect(toasts.splice(0)).toEqual(['对方已挂断', '通话异常(code=5)'])
  expect([ann.busy, bo.busy]).toEqual([[], []])
})

test('without the permission nobody is called, and a call that rings can still be answered', async () => {
  town.isPermitted = () => false
  await ring()
  expect([ann.busy, bo.busy]).toEqual([[], []])
  town.isPermitted = () => true
  await ring()
  town.isPermitted = () => false
  void bo.call?.answer()
  await moment()
  expect([bo.call?.phase, bo.busy]).toEqual(['incoming', ['page', 'claim', 'screen']])
})

test('where the browser can’t call, the user reads so and nobody is rung', async () => {
  town.canCall = () => false
  await ring()
  expect([toasts.splice(0), ann.busy, bo.busy]).toEqual([['此浏览器不支持通话'], [], []])
})

test('the page of a call goes with its dialogs, and with nothing else', async () => {
  const pagesOf = ({ navigator }: CallPhone) => navigator.routes.map(({ name }) => name).join(' ')
  void bo.navigator.push('/chat/detail')
  await ring()
  bo.navigator.show({ kind: 'dialog', name: 'permission', view: () => null })
  void bo.navigator.push('/order')
  ann.call?.hangUp()
  await moment()
  expect(pagesOf(bo)).toBe('/home /chat/detail /order')

  await talk()
  ann.call?.window.minimize()
  expect([pagesOf(ann), ann.busy]).toEqual(['/home', ['microphone', 'card', 'claim', 'screen']])
  // During a call, calling anybody leads back to its page.
  await startCall(ann, cem)
  expect([pagesOf(ann), ann.busy]).toEqual(['/home /call/session', ['microphone', 'page', 'claim', 'screen']])
  await startCall(ann, bo)
  expect(toasts.splice(0).slice(1)).toEqual([])
  await startCall(ann, cem)
  expect(toasts.splice(0)).toEqual(['当前已有通话进行中'])
  // From a page above the call's, not even the one they talk to can be called.
  void ann.navigator.push('/chat/detail')
  await startCall(ann, bo)
  expect(toasts.splice(0)).toEqual(['当前已有通话进行中'])

  void ann.navigator.replaceAll('/auth/profile-setup')
  await moment()
  expect(pagesOf(ann)).toBe('/auth/profile-setup /call/session')
})
