import { beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { CallSignalContent } from '../../model/call/call_signal_content'
import { CallSignals } from './call_signals'

let clock: FakeClock
let userId: string
let code: number
const heard: unknown[] = []
let signals: CallSignals
beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  clock = new FakeClock()
  userId = 'ann'
  heard.length = 0
  const im = {
    sendNativeCustomMessage: async (_: unknown, __: string, { type }: Readonly<Record<string, unknown>>) => {
      if (code === 0) heard.push(type)
      return code
    },
  }
  signals = new CallSignals(im as never, () => userId, clock)
})

test.each<[string, () => void, readonly string[]]>([
  ['once, when there is a connection', () => {}, ['cancel']],
  ['not by who has signed in since', () => (userId = 'cem'), []],
  ['not when no phone can ring any more', () => clock.leap(601_000), []],
])('a last word that was lost is said again: %s', async (_, happens, said) => {
  const invitation = { callId: 'call', callerUserId: 'ann', calleeUserId: 'bo', sentAtMillis: clock.now() }
  code = -1
  await signals.tell(CallSignalContent.fromJson({ ...invitation, type: 'cancel' }))
  signals.tellLate()
  happens()
  await clock.pass(0)
  code = 0
  signals.tellLate()
  await clock.pass(0)
  signals.tellLate()
  expect(heard).toEqual(said)
})
