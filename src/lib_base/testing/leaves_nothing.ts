import { expect } from 'vitest'
import { Lifetime } from '../controller/lifetime'
import { EventStream } from '../util/event_stream'
import { FakeClock, settle } from './fake_clock'

/**
 * Fails when what the run made and closed has left something behind: a timer, a subscription to a stream, or a child
 * that still owns something.
 *
 *   await leavesNothing(async (clock) => {
 *     const logic = new RoomLogic({ clock })
 *     logic.open()
 *     logic.close()
 *   })
 */
export async function leavesNothing(run: (clock: FakeClock) => unknown): Promise<void> {
  const clock = new FakeClock()
  const owners = new Set<Lifetime>()
  const streams = new Map<EventStream<unknown>, number>()
  const { own } = Lifetime.prototype
  const { listen } = EventStream.prototype
  Lifetime.prototype.own = function (this: Lifetime, thing) {
    owners.add(this)
    return own.call(this, thing) as typeof thing
  }
  EventStream.prototype.listen = function (this: EventStream<unknown>, listener) {
    if (!streams.has(this)) streams.set(this, this.listenerCount)
    return listen.call(this, listener)
  }
  try {
    await run(clock)
    await settle()
  } finally {
    Lifetime.prototype.own = own
    EventStream.prototype.listen = listen
  }
  const left = {
    timers: clock.pendingCount,
    subscriptions: [...streams].reduce((sum, [stream, before]) => sum + stream.listenerCount - before, 0),
    owners: [...owners].filter((owner) => owner.ownedCount > 0).map((owner) => owner.constructor.name),
  }
  expect(left, 'left behind').toEqual({ timers: 0, subscriptions: 0, owners: [] })
}
