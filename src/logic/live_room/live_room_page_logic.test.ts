/*
 * Checks that a page without a usable room id closes its route and makes no room.
 */
import { expect, test } from 'vitest'
import { AppNavigator } from '../../lib_base/routers/navigator'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { LiveRoomPageLogic } from './live_room_page_logic'

test.each([
  ['no arguments', undefined],
  ['a blank room', new LiveRoomRouteArgs({ roomId: ' ' })],
])('with %s the page goes again', (_, args) => {
  const navigator = new AppNavigator()
  void navigator.replaceAll('/home')
  void navigator.push('/live-room', args)
  // Kept before the logic runs, since `top` may be another route once this one has closed.
  const route = navigator.top!
  const logic = new LiveRoomPageLogic(route)
  logic.shown()
  expect([route.isOpen, logic.room]).toEqual([false, undefined])
})
