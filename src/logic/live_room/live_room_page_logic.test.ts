import { expect, test } from 'vitest'
import { AppNavigator } from '../../lib_base/routers/navigator'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { LiveRoomPageLogic } from './live_room_page_logic'

test.each([
  ['no arguments', undefined, false],
  ['a blank room', new LiveRoomRouteArgs({ roomId: ' ' }), false],
  ['a room', new LiveRoomRouteArgs({ roomId: '7' }), true],
])('with %s the page stays open: %s', async (_, args, stays) => {
  const navigator = new AppNavigator()
  void navigator.replaceAll('/home')
  void navigator.push('/live-room', args)
  const route = navigator.top!
  new LiveRoomPageLogic(route).shown()
  expect(route.isOpen).toBe(stays)
})
