/*
 * Checks what the screen service tells the system as leases, the app's state and failures change.
 * A fake gateway writes each call into `told`, even one that then fails, and a fake clock drives
 * the retry. Changes are applied asynchronously, so the tests wait with `settle` or `clock.pass`
 * before they compare.
 */
import { beforeEach, expect, test } from 'vitest'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { EventStream } from '../../lib_base/util/event_stream'
import type { AppLifeCycleState } from '../../platform/host/app_life_cycle'
import { AppScreenAwakeService } from './app_screen_awake_service'

let clock: FakeClock
let service: AppScreenAwakeService
/** What the system was told, in order. */
let told: boolean[]
let failures: number
let changes: EventStream<AppLifeCycleState>

const move = async (state: AppLifeCycleState) => {
  changes.emit(state)
  await settle()
}

beforeEach(() => {
  told = []
  failures = 0
  clock = new FakeClock()
  changes = new EventStream()
  service = new AppScreenAwakeService({
    clock,
    lifeCycle: { state: 'resumed', onChange: (listener) => changes.listen(listener) },
    gateway: {
      async setEnabled(enabled) {
        told.push(enabled)
        // Counts down the calls that are still to fail: with 2 the first two throw and the third
        // goes through.
        if (failures-- > 0) throw new Error('busy')
      },
    },
  })
  service.open()
})

test('the screen stays on until the last lease ends, however often one is released', async () => {
  // Both leases have the same reason. Releasing `room` twice must not use up the lease that `call`
  // holds.
  const [room, call] = [service.acquire('live_room:1'), service.acquire('live_room:1')]
  await settle()
  room.release()
  room.release()
  await settle()
  expect(told).toEqual([true])
  call.release()
  await settle()
  expect(told).toEqual([true, false])
})

test('a lease that ends at once never lights the screen', async () => {
  service.acquire('blink').release()
  await settle()
  // The change looks at the leases when its turn comes, after the release, and so finds none. The
  // second change finds false already applied and says nothing.
  expect(told).toEqual([false])
})

test('in the background the screen may sleep; back in front it is held anew', async () => {
  service.acquire('call')
  await settle()
  await move('hidden')
  await move('resumed')
  await move('resumed')
  // The last true comes from the second 'resumed': coming to the front sends the lock again even
  // if nothing seems to have changed.
  expect(told).toEqual([true, false, true, true])
})

test('closing lets the screen sleep for good', async () => {
  const lease = service.acquire('call')
  await settle()
  service.close()
  await settle()
  lease.release()
  await move('resumed')
  // The late release and 'resumed' add nothing, since closing has emptied the leases and false is
  // already applied.
  expect(told).toEqual([true, false])
  expect(() => service.acquire('late')).toThrow('AppScreenAwakeService 已关闭，不能再获取租约')
})

test('a failed change is tried once more, and again with the next one', async () => {
  failures = 2
  const lease = service.acquire('call')
  await clock.pass(100)
  expect(told).toEqual([true, true])
  // Still the same wish, but the double failure has left the applied state unknown, so the next
  // change tries again.
  service.acquire('room')
  await settle()
  expect(told).toEqual([true, true, true])

  failures = 1
  service.close()
  // The lease is already gone from the set, so this queues no change; the two false entries are
  // the failed call and its retry.
  lease.release()
  await clock.pass(100)
  expect(told.slice(3)).toEqual([false, false])
})
