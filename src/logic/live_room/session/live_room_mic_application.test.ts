/*
 * Checks that a session ends with the same mic application state in whatever order late news
 * reaches it. For each outcome, every order of the four kinds of news gets a fresh town and
 * session. The application is sent while the town's chatrooms are cleared and its reply is held
 * back; then the outcome happens, and the news is let through piece by piece.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { LiveRoomTown } from './fake_live_room_town'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

/**
 * The empty list gives one empty order, not none, or the recursion would yield nothing. Four
 * different things give 4 × 3 × 2 × 1 = 24 orders; equal things would be dropped together by the
 * filter.
 */
const ordersOf = <T>(things: readonly T[]): readonly (readonly T[])[] =>
  things.length === 0
    ? [[]]
    : things.flatMap((first) =>
        ordersOf(things.filter((thing) => thing !== first)).map((rest) => [first, ...rest]),
      )

/** What may tell a phone that was without a line for a moment what has become of an application. */
const news = ['the answer', 'the entries', 'an event', 'a heartbeat'] as const

test.each([
  ['nothing yet', () => {}, 'pendingApproval'],
  [
    'a seat, and off it again',
    (town: LiveRoomTown) => {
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
    const wrong: string[] = []
    for (const order of ordersOf(news)) {
      const town = new LiveRoomTown()
      const session = town.open()
      void session.bindRoom(town.previewOf('a'))
      await town.clock.pass(100)
      let answer = () => {}
      const api = town.services.api!
      const { applyMic } = api
      api.applyMic = async (...request) => {
        // The back end is asked at once and only its reply waits, so it can arrive after newer
        // news.
        const reply = await applyMic(...request)
        await new Promise<void>((done) => {
          answer = done
        })
        return reply
      }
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
      for (const piece of order) {
        void ways[piece]()
        await town.clock.pass(100)
      }
      const { micApplyState } = session.state
      // Collected rather than asserted here, so that a failure names each order that went wrong.
      if (micApplyState !== end) wrong.push(`${micApplyState} after ${order.join(', ')}`)
      void session.dispose()
      await town.clock.pass(100)
    }
    expect(wrong).toEqual([])
  },
)
