/*
 * Runs an RtcLink on a fake clock with sockets that do nothing by themselves, and counts how often
 * it tells of silence.
 */
import { expect, test, vi } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { RtcLink } from './rtc_link'

class Socket {
  static readonly made: Socket[] = []
  readyState = 0
  onopen = () => {}
  onclose: ((event: { code: number }) => void) | null = null
  onmessage: ((event: { data: string }) => void) | null = null
  constructor() {
    Socket.made.push(this)
  }
  send() {}
  close() {}
}

test('a service that can not be reached is told of once, and tried until the end', async () => {
  const clock = new FakeClock()
  const onSilence = vi.fn()
  const events = { hello: () => ({ type: 'ping' }) as const, onMessage: () => {}, onEnd: () => {}, onSilence }
  const link = new RtcLink('ws://x/rtc', events, clock, () => new Socket() as unknown as WebSocket)
  for (let second = 0; second < 60; second++) {
    Socket.made.at(-1)?.onclose?.({ code: 1006 })
    await clock.pass(1_000)
    // By now second + 1 seconds have passed, so the count is still 0 after 15 seconds and 1 from
    // 16 on.
    expect(onSilence).toHaveBeenCalledTimes(second < 15 ? 0 : 1)
  }
  expect(Socket.made.length).toBeGreaterThan(15)
  // The service is back for a moment, and gone again.
  await clock.pass(3_000)
  // A message ends the first silence, so the next long one is told of again.
  Socket.made.at(-1)?.onmessage?.({ data: '{"type":"pong"}' })
  await clock.pass(30_000)
  expect(onSilence).toHaveBeenCalledTimes(2)
  link.close()
  expect(clock.pendingCount).toBe(0)
})
