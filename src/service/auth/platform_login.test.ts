import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { EventStream } from '../../lib_base/util/event_stream'
import type { DouyinResponse } from '../../platform/third_party_login/login_sdks'
import { PluginDouyinLoginGateway } from './plugin_douyin_login_gateway'

test('who doesn’t answer within a minute has failed, and a late answer counts for nothing', async () => {
  const clock = new FakeClock()
  const events = new EventStream<DouyinResponse>()
  const states: string[] = []
  const authorize = async ({ state }: { state: string }) => void states.push(state)
  const gateway = new PluginDouyinLoginGateway({ events, registerApp: async () => {}, authorize }, clock)
  const first = gateway.login('dy')
  await clock.pass(60_000)
  expect(await first).toMatchObject({ status: 'failed', message: '抖音登录超时，请重试' })

  const second = gateway.login('dy')
  await settle()
  events.emit({ state: states[0], authCode: 'late' })
  events.emit({ state: states[1], authCode: 'in time' })
  expect((await second).code).toBe('in time')
  gateway.dispose()
  expect([clock.pendingCount, events.listenerCount]).toEqual([0, 0])
})
