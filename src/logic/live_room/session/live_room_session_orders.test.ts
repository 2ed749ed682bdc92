/*
 * Plays random evenings on one phone and checks that what the town knows of sound, microphone and
 * whereabouts agrees with what the session says. The choices of an evening follow from its seed,
 * so the seed named in a finding, given as SEED with RUNS=1, plays it again. Each evening takes
 * random steps at random intervals, then calms down, is compared, and ends with a look for
 * leftovers. Findings are collected as text, so one run can show several.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiFailure, LostAnswer } from '../../../lib_base/net/api_result'
import { LiveRoomTown } from './fake_live_room_town'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

/** After a change of the session, let it run for longer: RUNS=5000 npm test -- units live_room_session_orders */
const runs = Number(process.env.RUNS ?? 300)
const firstSeed = Number(process.env.SEED ?? 1)

/** One evening of one phone: everything that may happen, in any order and at any moment. */
async function evening(seed: number): Promise<string[]> {
  let state = seed * 7_919
  const random = (below: number) => {
    // Seed 1 starts at 7,919, which becomes 382,258,049; modulo 4 that is 1, so its answers take
    // up to 50 ms. The products stay far below 2^53 and are exact. Seed 0 would give nothing but
    // zeros.
    state = (state * 48_271) % 2_147_483_647
    return state % below
  }
  const oneOf = <T>(things: readonly T[]) => things[random(things.length)] as T
  const town = new LiveRoomTown()
  const { clock } = town
  const slowness = oneOf([0, 50, 400, 3_000])
  town.delayMs = () => random(slowness + 1)
  town.tellsEntriesFirst = seed % 2 === 0
  town.trouble = (call) => {
    // One call in twelve goes wrong. A leave can only lose its answer, while other calls may also
    // be refused.
    if (random(12) > 0) return undefined
    return call !== 'leave' && random(2) === 0 ? new ApiFailure(500, '不行') : new LostAnswer(-1, '没有回应')
  }
  let session = town.open()
  const story: string[] = []
  town.onEventAboutMe = async (rtcGrantRequired) => {
    // Taken before the wait: `reopen` may replace the session meanwhile, and the grant is only of
    // use to the stay that the event was about.
    const { stay, audio } = session
    await session.refreshSnapshot()
    if (stay.isCurrent && rtcGrantRequired) await audio.ensurePublisherRtcGrantAndSync().catch(() => {})
  }
  const here = () => session.state.roomId
  const seat = () => session.state.snapshot?.selfSeatIndex ?? 1
  const steps: Record<string, () => unknown> = {
    a: () => session.bindRoom(town.previewOf('a')),
    b: () => session.bindRoom(town.previewOf('b')),
    leave: () => session.leaveRoom(),
    reopen: () => {
      // Not waited for, so the old session is still leaving while the new one enters, perhaps the
      // same room.
      void session.dispose()
      session = town.open()
      void session.bindRoom(town.previewOf(oneOf(['a', 'b'])))
    },
    seated: () => town.seatMe(here(), 1 + random(3)),
    unseated: () => town.seatMe(here(), -1),
    muted: () => town.seatMe(here(), 2, true),
    lively: () => town.stir(here()),
    up: () => session.commands.upSeat('', 1 + random(3)),
    down: () => {
      // The seat is given up on the phone first, under a revision of its own, before the back end
      // hears of it.
      session.editSnapshot((snapshot) =>
        snapshot.copyWith({
          clearSelfSeatIndex: true,
          sessionRevision: `${snapshot.sessionRevision}_local_1`,
        }),
      )
      return session.commands.downSeat({ seatIndex: seat(), userId: 'me' })
    },
    mute: () => session.audio.setSelfMicrophoneMuted(true),
    unmute: () => session.audio.setSelfMicrophoneMuted(false),
    beat: () => session.syncHeartbeat(),
    refresh: () => session.refreshSnapshot(),
    resume: () => session.audio.recoverRtcAfterAppResumed(),
    offline: () => town.connectionStatusStream.emit('networkUnavailable'),
    online: () => town.connectionStatusStream.emit('connected'),
  }
  // Enters room a, then takes 3 to 11 further steps.
  const names = ['a', ...Array.from({ length: 3 + random(9) }, () => oneOf(Object.keys(steps)))]
  for (const name of names) {
    story.push(name)
    void steps[name]?.()
    // Two of the six pauses are zero, so steps often meet in the same moment. The longest exceeds
    // the 12 seconds that a sound recovery may take.
    await clock.pass(oneOf([0, 0, 1, 300, 2_500, 14_000]))
  }

  // Things calm down, and the page goes on as it does.
  town.trouble = () => undefined
  town.delayMs = () => 5
  town.connectionStatusStream.emit('connected')
  for (let beat = 0; beat < 6; beat++) {
    await clock.pass(15_000)
    if (session.state.snapshot) void session.syncHeartbeat()
    if (session.state.rtcRecoveryState === 'failed') void session.audio.retryRtcRecovery()
  }
  await clock.pass(1_000)
  const wrong: string[] = []
  const { snapshot, phase, roomId } = session.state
  const isHere = snapshot !== undefined && phase === 'active'
  // The seat is read from the town, not from the snapshot, so that a session with an outdated
  // snapshot is found out.
  const seated = town.roomOf(roomId).seats.find(({ userId }) => userId === 'me')
  const isToBeHeard = isHere && seated?.isMuted === false && !session.audio.isSelfMicrophoneMuted
  // Wrong in both directions: silent with an open seat, or heard without one.
  if (town.isMeHeardIn(roomId) !== isToBeHeard) wrong.push(`heard: ${!isToBeHeard}`)
  if (town.isMicrophoneOn && !isToBeHeard) wrong.push('the microphone is on')
  // The microphone is on the list but names no room, so it would fail the comparison by room
  // below.
  const places = town.whereabouts.filter((place) => place !== 'microphone')
  if (!isHere && places.length > 0) wrong.push(`outside, yet in ${places}`)
  if (isHere && places.some((place) => !place.endsWith(roomId))) wrong.push(`in ${roomId}, yet in ${places}`)
  if (isHere && !places.includes(`room ${roomId}`)) wrong.push(`in ${roomId}, yet only in ${places}`)

  void session.dispose()
  // A minute lets slow leaves and their time limits run out before anything counts as left over.
  await clock.pass(60_000)
  if (town.whereabouts.length > 0) wrong.push(`after the end in ${town.whereabouts}`)
  if (clock.pendingCount > 0) wrong.push(`${clock.pendingCount} timers`)
  const about = `seed ${seed}, ${slowness} ms: ${story.join(' ')}`
  return wrong.map((what) => `${what}; ${about}`)
}

test('whatever happens in whatever order, one is heard when one has a seat, and leaving leaves nothing', {
  timeout: 180_000 + runs * 30,
}, async () => {
  const wrong: string[] = []
  for (let seed = firstSeed; seed < firstSeed + runs; seed++) wrong.push(...(await evening(seed)))
  // Shows 20 findings at most. The number in the message counts findings, and one evening can
  // bring several.
  expect(wrong.slice(0, 20), `${wrong.length} of ${runs}`).toEqual([])
})
