/*
 * Checks what a user sees after a command for the room was refused, lost its answer or was
 * overtaken by other news. The tests set the town's delays and troubles, send a command, move the
 * fake clock and look at the application state and the error message. A lost answer is the
 * recurring case: the command may or may not have reached the back end, and only the room itself
 * can tell. The last test plays through each order in which news of an application can arrive and
 * expects the same end.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiFailure, LostAnswer } from '../../../lib_base/net/api_result'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomSession } from '../live_room_session'
import { inRoom } from './fake_live_room_stay'
import { LiveRoomTown } from './fake_live_room_town'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

test('a command that is refused takes back what it had shown, and nothing that came meanwhile', async () => {
  const { town, session } = await inRoom()
  const { clock } = town
  // The clock has to move before the command is awaited, since the answer only comes as the town's
  // time passes.
  const ask = async (work: Promise<LiveRoomSessionState>) => {
    await clock.pass(1_000)
    return work
  }
  expect((await ask(session.commands.applyMic('t'))).micApplyState).toBe('pendingApproval')
  // A second application while one is waiting is ignored, and the very same state object comes
  // back.
  expect(await ask(session.commands.applyMic('t'))).toBe(session.state)

  town.trouble = () => new ApiFailure(409, '申请已失效')
  town.delayMs = () => 100
  const cancelled = session.commands.cancelMicApply('t')
  expect(session.state.micApplyState).toBe('idle')
  // An unrelated change between the request and its refusal. Taking back the cancellation must
  // restore the waiting application without putting an old snapshot over this notice.
  session.editSnapshot((snapshot) => snapshot.copyWith({ selfMicApplyNotice: 'news' }))
  const { micApplyState, lastErrorMessage, snapshot } = await ask(cancelled)
  expect([micApplyState, lastErrorMessage]).toEqual(['pendingApproval', '申请已失效'])
  expect(snapshot?.selfMicApplyNotice).toBe('news')

  // A reply that comes when one is in another room changes nothing there.
  town.trouble = () => undefined
  // The answer is still 100 ms away when the session moves to room b, so seat 2 of room a mustn't
  // show up there.
  const late = session.commands.upSeat('t', 2)
  void session.bindRoom(town.previewOf('b'))
  await ask(late)
  expect(session.state).toMatchObject({ roomId: 'b', snapshot: { selfSeatIndex: undefined } })
})

test('who asks again isn’t refused again by news that come before the answer', async () => {
  const { town, session } = await inRoom()
  session.editSnapshot((snapshot) => snapshot.copyWith({ selfMicApplyStatus: 'REJECTED' }))
  town.delayMs = () => 100
  // Collects each state shown on the way, not just the last: a short flash of the old rejection
  // would add a second value to the set below.
  const shown: string[] = []
  session.states.listen(({ micApplyState }) => shown.push(micApplyState))
  const asked = session.commands.applyMic('t')
  await town.clock.pass(1_000)
  await asked
  expect(new Set(shown)).toEqual(new Set(['pendingApproval']))
})

const lost = () => new LostAnswer(-1, '网络异常')

// The last two columns are the application state expected if the command reached the back end and
// if it didn't. The names also choose the preparation in the test, so they have to match the
// comparisons there.
test.each<[string, (session: LiveRoomSession) => Promise<unknown>, string, string]>([
  ['an application', ({ commands }) => commands.applyMic('t'), 'pendingApproval', 'idle'],
  ['an application taken back', ({ commands }) => commands.cancelMicApply('t'), 'idle', 'pendingApproval'],
  ['a seat taken', ({ commands }) => commands.upSeat('t', 2), 'approved', 'idle'],
  [
    'a seat given up',
    ({ commands }) => commands.downSeat({ seatIndex: 3, userId: 'me' }, 't', ''),
    'idle',
    'approved',
  ],
])('when its answer is lost, %s is told as failed only if it didn’t happen', async (what, ask, done, not) => {
  for (const hasArrived of [true, false]) {
    const { town, session } = await inRoom()
    // No event tells the session about its user either, which leaves looking at the room as the
    // way to find out.
    town.onEventAboutMe = () => {}
    if (what === 'a seat given up') town.seatMe('a', 3)
    if (what === 'an application taken back') town.roomOf('a').myApplication = 'PENDING'
    void session.refreshSnapshot()
    await town.clock.pass(100)
    // Without the chatroom, only a look at the room tells.
    town.chatrooms.clear()
    const { api } = town.services
    for (const name of ['applyMic', 'cancelMicApply', 'upSeat', 'downSeat'] as const) {
      const send = api![name] as () => Promise<never>
      // The town carries out the command only when it has arrived; the caller gets the same lost
      // answer in both cases and can't tell them apart by the error.
      api![name] = async (...request: []) => {
        if (hasArrived) await send(...request)
        throw lost()
      }
    }
    const asked = ask(session)
    await town.clock.pass(1_000)
    const { lastErrorMessage } = (await asked) as LiveRoomSessionState
    expect([lastErrorMessage, session.state.micApplyState]).toEqual(
      hasArrived ? ['', done] : ['网络异常', not],
    )
  }
})

test('when the look at the room is lost, too, the next heartbeat finds out', async () => {
  const { town, session } = await inRoom()
  // The application gets through to neither an answer nor a check, while other calls, such as the
  // heartbeat, still work.
  town.trouble = (call) => (['apply', 'look'].includes(call) ? lost() : undefined)
  void session.commands.applyMic('t')
  await town.clock.pass(1_000)
  // With nothing to prove the application, it counts as failed for now; the heartbeat below
  // corrects that.
  expect(session.state.micApplyState).toBe('failed')
  town.trouble = () => undefined
  void session.syncHeartbeat()
  await town.clock.pass(100)
  expect(session.state.micApplyState).toBe('pendingApproval')
})

const empty = { userId: '', isMuted: false }
const ann = { userId: 'ann', isMuted: false }
const silent = { ...ann, isMuted: true }

// Each row has the seat as it is before the command and as it is once the command has worked.
test.each([
  ['approveMicApply', empty, ann],
  ['muteSeat', ann, silent],
  ['unmuteSeat', silent, ann],
] as const)('the same for what moderators decide: %s', async (name, before, after) => {
  for (const hasArrived of [true, false]) {
    const { town, session } = await inRoom()
    const room = town.roomOf('a')
    const seat = (person: typeof ann) => {
      room.seats = room.seats.map((other, at) => (at === 2 ? person : other))
    }
    seat(before)
    town.services.api![name] = async () => {
      if (hasArrived) seat(after)
      throw lost()
    }
    const { commands } = session
    // Approving takes the application and a seat, while the two others take only the seat's
    // target, so it needs a call of its own.
    const asked =
      name === 'approveMicApply'
        ? commands.approveMicApply({ userId: 'ann', applyId: '1' }, 't', 2)
        : commands[name]({ userId: 'ann', seatIndex: 2 })
    await town.clock.pass(1_000)
    expect((await asked).lastErrorMessage).toBe(hasArrived ? '' : '网络异常')
  }
})

test('without a line nobody waits for long to hear that it didn’t work', async () => {
  const { town, session } = await inRoom()
  town.trouble = lost
  // The command fails at once, but a look at the room would take 30 seconds. The user has to hear
  // of the failure after about five, without waiting for that look.
  town.delayMs = () => 30_000
  vi.spyOn(town.services.api!, 'upSeat').mockRejectedValue(lost())
  const asked = session.commands.upSeat('t', 2)
  await town.clock.pass(5_100)
  expect((await asked).lastErrorMessage).toBe('网络异常')
  town.delayMs = () => 0
  // Lets whatever is still waiting for the slow line run out within this test.
  await town.clock.pass(60_000)
})

test('without the microphone nobody asks for a seat', async () => {
  const town = new LiveRoomTown()
  const permissions = { request: async () => 'denied' as const, openSettings: async () => true }
  const session = town.open({ ...town.services, permissions })
  // No room is bound yet, so this fails for want of a room before the microphone is even asked
  // about.
  const refused = await session.commands.upSeat('t', 1)
  expect(refused).toMatchObject({ micApplyState: 'failed', lastErrorMessage: '当前房间会话尚未准备好' })
  void session.bindRoom(town.previewOf('a'))
  await town.clock.pass(100)
  const state = await session.commands.applyMic('t')
  expect(state).toMatchObject({ micApplyState: 'rejected', lastErrorMessage: '请开启麦克风权限后再使用' })
  // Apart from looks at the room, joining is the only call that was made: neither the seat nor the
  // application reached the back end.
  expect(town.calls.filter((call) => call !== 'look a')).toEqual(['join a'])
})

/**
 * Puts each thing first in turn, followed by each order of the others: a and b give a, b and b, a.
 * Nothing has exactly one order, the empty one; returning no order there would leave the whole
 * result empty. The things must differ from each other, as equal ones would be filtered out
 * together.
 */
const ordersOf = <T>(things: readonly T[]): readonly (readonly T[])[] =>
  things.length === 0
    ? [[]]
    : things.flatMap((first) =>
        ordersOf(things.filter((thing) => thing !== first)).map((rest) => [first, ...rest]),
      )

/** What may tell a phone that was without a line for a moment what has become of an application. An event may be missed. */
const news = ['the answer', 'the entries', 'a heartbeat'] as const
/**
 * Four pieces of news give 24 orders, and the three without the event give 6 more, 30 in all.
 */
const orders = [...ordersOf([...news, 'an event'] as const), ...ordersOf(news)]

test.each([
  ['nothing yet', () => {}, 'pendingApproval'],
  [
    'a seat, and off it again',
    (town: LiveRoomTown) => {
      // The application was used up by the seat, so after losing it the user is idle and not
      // waiting again.
      town.seatMe('a', 2)
      town.seatMe('a', -1)
    },
    'idle',
  ],
  [
    'a refusal',
    (town: LiveRoomTown) => {
      town.roomOf('a').myApplication = 'REJECTED'
      town.stir('a')
    },
    'rejected',
  ],
])(
  'what has become of an application, in whatever order the phone hears of it: %s',
  async (_, happen, end) => {
    // Gathers the orders that end wrongly, so that one failure shows all of them and not just the
    // first.
    const wrong: string[] = []
    for (const order of orders) {
      const town = new LiveRoomTown()
      const session = town.open()
      void session.bindRoom(town.previewOf('a'))
      await town.clock.pass(100)
      let answer = () => {}
      const api = town.services.api!
      const { applyMic } = api
      // The back end has the application, but its reply is held until the test lets it go, which
      // may be after the news of what became of it.
      api.applyMic = async (...request) => {
        const reply = await applyMic(...request)
        await new Promise<void>((done) => {
          answer = done
        })
        return reply
      }
      // Out of the chatroom, the phone hears nothing of what happens next until one of the ways
      // below tells it.
      town.chatrooms.clear()
      void session.commands.applyMic('t')
      await town.clock.pass(100)
      happen(town)
      await town.clock.pass(100)
      town.chatrooms.add('a')
      const ways = {
        'the answer': () => answer(),
        'the entries': () => town.tellEntries('a'),
        'an event': () => session.refreshSnapshot(),
        'a heartbeat': () => session.syncHeartbeat(),
      }
      // The heartbeat at the end gives each order one last look, so a state in between may be
      // behind but the final one may not.
      for (const piece of [...order, 'a heartbeat'] as const) {
        void ways[piece]()
        await town.clock.pass(100)
      }
      const { micApplyState } = session.state
      if (micApplyState !== end) wrong.push(`${micApplyState} after ${order.join(', ')}`)
      void session.dispose()
      await town.clock.pass(100)
    }
    expect(wrong).toEqual([])
  },
)
