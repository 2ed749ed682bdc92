/*
 * Checks that the core tells its listeners of each state separately and in order, even when a
 * batch or a listener sets it.
 */
import { batch } from '@preact/signals'
import { expect, test } from 'vitest'
import { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import { LiveRoomSessionCore } from './live_room_session_core'

test('every state is told once and in order, whoever changes it and when', () => {
  const core = new LiveRoomSessionCore(new LiveRoomRouteArgs({ roomId: 'a' }))
  const heard: string[] = []
  // This listener answers a state with another one, which everybody hears of after the first.
  core.states.listen(({ phase, lastErrorMessage }) => {
    // Answers only a state without a message, so its own answer doesn't set it off again.
    if (phase === 'active' && lastErrorMessage === '') core.change({ lastErrorMessage: 'answer' })
  })
  core.states.listen(({ phase, lastErrorMessage }) => heard.push(`${phase} ${lastErrorMessage}`))
  batch(() => {
    core.change({ phase: 'entering' })
    core.change({ phase: 'active' })
    core.change({ phase: 'leaving', lastErrorMessage: '' })
  })
  // The answer is told within the second change, hence before the third.
  expect(heard).toEqual(['entering ', 'active ', 'active answer', 'leaving '])
  core.close()
})
