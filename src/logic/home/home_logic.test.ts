import { afterEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { BaseRouters } from '../../lib_base/routers/base_routers'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { UserManager } from '../../manager/user/user_manager'
import { HomeApiService } from '../../service/home/home_api_service'
import { HomeLogic } from './home_logic'

afterEach(() => void vi.restoreAllMocks())

test('other pages load when the pictures are there, after ten seconds at the latest', async () => {
  const load = vi.fn().mockRejectedValue(new Error('no network'))
  vi.spyOn(BaseRouters, 'find').mockReturnValue({ name: '/home/orders', load })
  const http = new FakeHttp().on('GET /api/v1/home/hot-feed', () => ({ items: [] }))
  const open = () => {
    const clock = new FakeClock()
    let show = () => {}
    const pictures = new Promise<void>((done) => {
      show = done
    })
    const home = new HomeLogic({
      users: new UserManager(),
      homeApi: new HomeApiService(new ApiClient(http)),
      openLink: async () => true,
      picturesLoaded: () => pictures,
      clock,
    })
    home.open()
    home.shown()
    return { clock, home, show }
  }
  const slow = open()
  await slow.clock.pass(9_000)
  expect(load).not.toHaveBeenCalled()
  await slow.clock.pass(2_000)
  expect(load).toHaveBeenCalled()
  slow.home.close()

  load.mockClear()
  const fast = open()
  await fast.clock.pass(100)
  expect(load).not.toHaveBeenCalled()
  fast.show()
  await settle()
  expect(load).toHaveBeenCalled()
  fast.home.close()
})
