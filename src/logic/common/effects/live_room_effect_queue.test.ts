import { expect, test } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { LiveRoomEffectResource } from '../../../model/media/live_room_effect'
import { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import { LiveRoomEffectQueueController } from './live_room_effect_queue'

const rose = LiveRoomEffectResource.fromJson('rose.svga')
const item = (id: string, expiresAtMillis = 0) =>
  LiveRoomEffectOverlayItem.giftFullScreen(id, rose, 0, { expiresAtMillis })

function setUp() {
  const clock = new FakeClock()
  const config = { prepareTimeoutMs: 2000, itemLifetimeMs: 10_000, mostWaiting: 3 }
  const queue = new LiveRoomEffectQueueController(config, clock)
  /** The ids in the order in which they play from now on. */
  const playAll = () => {
    const ids: string[] = []
    while (queue.active) {
      ids.push(queue.active.id)
      queue.completeActive(queue.active.id)
    }
    return ids.join('')
  }
  return { clock, queue, playAll }
}

test('effects play in their order, each once, and the oldest that wait make room', () => {
  const { queue, playAll } = setUp()
  expect([...'aabcdde'].map((id) => queue.enqueue(item(id)))).toEqual([
    'started',
    'droppedDuplicate',
    'queued',
    'queued',
    'queued',
    'droppedDuplicate',
    'queuedAfterDroppingOverflow',
  ])
  expect([queue.overflowDroppedCount, queue.pendingCount, playAll()]).toEqual([1, 3, 'acde'])
  expect(queue.enqueue(item('a'))).toBe('started')
})

test('what the user asks for comes before the rest, and waits as long as it takes', async () => {
  const { clock, queue, playAll } = setUp()
  for (const id of 'abc') queue.enqueue(item(id))
  for (const id of 'xyzw') expect(queue.enqueue(item(id), { isAskedFor: true })).toBe('queued')
  await clock.pass(5000)
  queue.enqueue(item('d'))
  await clock.pass(5000)
  expect(playAll()).toBe('axyzwd')
})

test('nothing plays that is late or empty, and a late end ends nothing', () => {
  const { clock, queue } = setUp()
  expect(queue.enqueue(item('late', clock.now()))).toBe('droppedExpired')
  expect(queue.enqueue(item('empty').copyWith({ animationResource: LiveRoomEffectResource.empty }))).toBe(
    'droppedInvalid',
  )
  queue.enqueue(item('a'))
  queue.enqueue(item('b'))
  queue.completeActive(' a ')
  expect([queue.completeActive('a'), queue.active?.id]).toEqual([false, 'b'])
  queue.stop()
  expect([queue.completeActive(''), queue.active]).toEqual([false, undefined])
})
