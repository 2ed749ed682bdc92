/*
 * Checks that the logout hook looks the gateway up when it runs, and so reaches the one registered
 * last.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { LiveRoomRtcGateway } from '../../service/live_room/live_room_rtc_gateway'
import { UserManager } from '../user/user_manager'
import { liveRoomRtc } from './live_room_services'

afterEach(() => {
  registry.delete(LiveRoomRtcGateway)
  registry.delete(UserManager)
})

test('a logout leaves the room audio of the gateway that is there by then', async () => {
  const users = registry.put(UserManager, new UserManager())
  registry.put(LiveRoomRtcGateway, liveRoomRtc.create())
  registry.delete(LiveRoomRtcGateway)
  // No gateway is registered here; the logout must still go through.
  await users.clearLogin()

  const later = registry.put(LiveRoomRtcGateway, liveRoomRtc.create())
  const leave = vi.spyOn(later, 'leave')
  await users.clearLogin()
  expect(leave).toHaveBeenCalledOnce()
})
