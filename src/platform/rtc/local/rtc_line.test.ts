/*
 * Counts how often an RtcLine makes a peer connection when a stub keeps every one in the state
 * 'new' and a fake clock moves on.
 */
import { expect, test, vi } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { RtcLine } from './rtc_line'

test('a line that does not come up is dialled again, and never after its end', async () => {
  let dialled = 0
  const { prototype } = class {
    connectionState = 'new'
    addTransceiver() {}
    getTransceivers = () => []
    async setLocalDescription() {}
    close() {}
  }
  vi.stubGlobal('RTCPeerConnection', function dial() {
    dialled++
    return Object.create(prototype)
  })
  const clock = new FakeClock()
  const line = new RtcLine(
    { calls: true, withVideo: false, packetMs: 20, send: () => {}, onTrack: () => {} },
    clock,
  )
  // One dial comes from the constructor, the second when 20 seconds pass without a connection.
  await clock.pass(20_000)
  expect(dialled).toBe(2)
  line.close()
  // An open line would answer this by calling at once.
  line.receive({ attempt: 1, retry: true })
  await clock.pass(60_000)
  expect([dialled, clock.pendingCount]).toEqual([2, 0])
})
