/*
 * Drives the gate with a simulated room service on a fake clock, so that minutes of slow, refused
 * or lost answers take no real time. The service records the calls it gets and whether the user is
 * inside. The tests set its delays and troubles, begin and end visits, let time pass and compare
 * the service's state with what the visits want. One test tries thousands of pseudo-random
 * sequences; the others follow single cases step by step.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiFailure, LostAnswer } from '../../lib_base/net/api_result'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { LiveRoomOperationGate, type RoomVisit } from './live_room_operation_gate'

// Vitest runs a function returned from beforeEach as a clean-up, and a spy is a function: void
// keeps it from being returned.
beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => {}))

/** A service that does what it is asked somewhere between the question and the answer. */
class RoomService {
  readonly clock = new FakeClock()
  readonly gate = new LiveRoomOperationGate(this.clock)
  readonly calls: string[] = []
  isInside = false
  /**
   * The behaviour is held in functions, so a test can change it in mid-visit and the next call
   * follows the new one.
   */
  joinMs = () => 0
  leaveMs = () => 0
  trouble = (): 'refused' | 'lost' | undefined => undefined
  isOnline = () => true
  isBackElsewhere = false

  /**
   * The flag is read through a closure: the gate sees its value at the moment it asks, not the one
   * at entry.
   */
  enter(limitMs?: number): RoomVisit<void> {
    const isBackElsewhere = () => this.isBackElsewhere
    const onJoinedAgain = () => this.calls.push('joined again')
    const operations = { join: this.#join, leave: this.#leave, limitMs, isBackElsewhere, onJoinedAgain }
    return this.gate.enter('r', operations)
  }

  /**
   * Takes effect halfway: a join of 3,000 ms has the user inside after 1,500 and answers after
   * 3,000. A refused one never lets them in; a lost one does, but still throws. It is an arrow
   * function because the gate calls it detached from the service.
   */
  readonly #join = async () => {
    this.calls.push('join')
    const [ms, trouble] = [this.joinMs(), this.trouble()]
    await this.#wait(ms / 2)
    if (trouble !== 'refused') this.isInside = true
    await this.#wait(ms / 2)
    if (trouble) throw trouble === 'lost' ? new LostAnswer(-1, trouble) : new ApiFailure(403, trouble)
  }

  /**
   * Whether the line is up is settled when the leave starts. Without a line it fails halfway and
   * the user stays inside.
   */
  readonly #leave = async () => {
    this.calls.push('leave')
    const ms = this.leaveMs()
    const isOnline = this.isOnline()
    await this.#wait(ms / 2)
    if (!isOnline) throw new LostAnswer(-1, '网络异常')
    this.isInside = false
    await this.#wait(ms / 2)
  }

  #wait = (ms: number) => new Promise<void>((done) => void this.clock.after(ms, done))
}

/**
 * Handles the rejection from the start, so an entry that fails while the clock is passing isn't
 * reported as unhandled.
 */
const outcome = (entry: Promise<void>) =>
  entry.then(
    () => 'in',
    (error: Error) => error.message,
  )

test('whoever comes and goes, one is in while anybody wants to be, and out after that', async () => {
  // The fixed seed makes each execution go through the same sequences, so a failing run can be
  // repeated. The first step gives 48,271, of which random(5_000) would return 3,271.
  let seed = 1
  const random = (below: number) => {
    seed = (seed * 48_271) % 2_147_483_647
    return seed % below
  }
  for (let run = 0; run < 2_000; run++) {
    const service = new RoomService()
    // Even runs have short leaves and some trouble. Odd runs have no trouble in joining, but
    // leaves of up to 15 s, which can outlast the 10 s that an unlimited join waits.
    const isQuick = run % 2 === 0
    service.joinMs = () => random(5_000)
    service.leaveMs = () => random(isQuick ? 1_900 : 15_000)
    // Only 0 and 1 of the eight possible indexes hit an entry, so about one join in four goes
    // wrong.
    service.trouble = () => (isQuick ? (['refused', 'lost'] as const)[random(8)] : undefined)
    service.isOnline = () => random(4) > 0
    const visits = new Set<RoomVisit<void>>()
    const leave = (visit: RoomVisit<void>) => {
      visits.delete(visit)
      visit.leave().catch(() => {})
    }
    for (let step = 0; step < 8; step++) {
      // A set keeps the order of insertion, so its first element is the visit that has lasted
      // longest.
      const [oldest] = visits
      if (oldest && random(2) === 0) leave(oldest)
      else {
        const visit = service.enter([undefined, 2_000][random(2)])
        visits.add(visit)
        // A visit has to be left even when its join has failed; otherwise the gate would go on
        // counting it as somebody who wants to be in.
        visit.entry.catch(() => leave(visit))
      }
      await service.clock.pass(random(3_000))
    }
    await service.clock.pass(60_000)
    const about = () => `run ${run}: ${service.calls.join(' ')}`
    // A slow leave may still be on its way.
    if (isQuick || visits.size > 0) expect(service.isInside, about()).toBe(visits.size > 0)
    // Leaving deletes the visit from the set being walked through, which a JavaScript set allows.
    for (const visit of visits) leave(visit)
    await service.clock.pass(60_000)
    // No timer may be left either: one still pending would mean that the gate is trying to leave a
    // room long after everybody has gone.
    expect([service.isInside, service.clock.pendingCount], about()).toEqual([false, 0])
  }
})

test('a join waits for the leave before it, though not for long', async () => {
  const service = new RoomService()
  const first = service.enter()
  await service.clock.pass(0)
  service.leaveMs = () => 5_000
  void first.leave()
  await service.clock.pass(1)
  // The leave answers after 5,000 ms. The strict join gives up after 2,000 without having been
  // sent; the patient one goes out once the leave is done.
  const [patient, strict] = [outcome(service.enter().entry), outcome(service.enter(2_000).entry)]
  await service.clock.pass(2_000)
  expect([await strict, service.calls]).toEqual(['聊天室旧代回收超时，当前加入已降级: r', ['join', 'leave']])
  await service.clock.pass(3_000)
  expect([await patient, service.calls]).toEqual(['in', ['join', 'leave', 'join']])
})

test('who is put out by a very late leave comes in again', async () => {
  const service = new RoomService()
  const first = service.enter()
  await service.clock.pass(0)
  // The user is put out after 15 s, and the answer comes after 30 s. The second visit stops
  // waiting at 10 s and joins, is thrown out at 15 s, and joins once more when the leave has
  // answered.
  service.leaveMs = () => 30_000
  void first.leave()
  const again = outcome(service.enter().entry)
  await service.clock.pass(10_000)
  await service.clock.pass(10)
  expect(await again).toBe('in')
  await service.clock.pass(5_000)
  expect(service.isInside).toBe(false)
  await service.clock.pass(15_000)
  expect([service.isInside, service.calls]).toEqual([true, ['join', 'leave', 'join', 'join', 'joined again']])
})

test('a join that succeeds too late is undone, unless somebody else wants to be in', async () => {
  for (const comesAgain of [false, true]) {
    const service = new RoomService()
    service.joinMs = () => 3_000
    const slow = service.enter(2_000)
    const entry = outcome(slow.entry)
    await service.clock.pass(2_000)
    expect(await entry).toContain('2000 ms')
    // The join has no answer yet, so this sends nothing by itself. When the join succeeds at 3,000
    // ms, the gate finds nobody who wants to be in and leaves then.
    void slow.leave()
    if (comesAgain) service.enter()
    await service.clock.pass(10_000)
    expect([service.isInside, service.calls.includes('leave')]).toEqual([comesAgain, !comesAgain])
  }
})

// Tries come every 5 s after the failed leave. With the line back at 8 s, the one at 10 s
// succeeds. A return at 4 s, here or elsewhere, makes the one at 5 s give up. With 91 s offline,
// the tries have ended at 90 s; the service still says "in" because this fake puts nobody out by
// itself.
test.each([
  ['once the line is back', { offlineMs: 8_000 }, 'out'],
  ['unless the user has come back', { offlineMs: 8_000, comesBack: true }, 'in'],
  ['or has in another window', { offlineMs: 8_000, comesBackElsewhere: true }, 'in'],
  ['nor when the back end has given up on them by then', { offlineMs: 91_000 }, 'in'],
])('who leaves without a line is out %s', async (_, { offlineMs, ...later }, end) => {
  const service = new RoomService()
  const { clock } = service
  const visit = service.enter()
  await clock.pass(10)
  service.isOnline = () => false
  visit.leave().catch(() => {})
  await clock.pass(offlineMs / 2)
  const again = 'comesBack' in later ? service.enter() : undefined
  service.isBackElsewhere = 'comesBackElsewhere' in later
  await clock.pass(offlineMs / 2)
  service.isOnline = () => true
  await clock.pass(5_000)
  expect(service.isInside ? 'in' : 'out').toBe(end)
  void again?.leave()
  // Long enough for the whole 90 s of tries to run out, whichever way the case went.
  await clock.pass(100_000)
  expect(clock.pendingCount).toBe(0)
})
