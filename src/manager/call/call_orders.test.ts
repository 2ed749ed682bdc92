import { beforeEach, expect, test, vi } from 'vitest'
import { type CallPhone, CallTown } from './fake_call_town'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
})

/** The same numbers for the same seed. */
function dice(seed: number): () => number {
  let state = seed
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648
    return state / 2_147_483_648
  }
}

/** What can happen at any moment, to a phone and another one. */
const events: Readonly<Record<string, (phone: CallPhone, other: CallPhone, roll: () => number) => unknown>> =
  {
    call: ({ manager }, { userId: targetUserId }, roll) =>
      manager.startOutgoingCall({ targetUserId, mediaMode: roll() < 0.5 ? 'audio' : 'video' }),
    answer: ({ call }) => call?.answer(),
    hangUp: ({ call }) => call?.hangUp(),
    minimise: ({ call }) => call?.phase !== 'incoming' && call?.window.minimize(),
    restore: ({ call }) => call?.window.restore(),
    mute: ({ call }) => call?.phase === 'connected' && call.media.toggleMicrophone(),
    camera: ({ call }) =>
      call?.phase === 'connected' && call.mediaMode === 'video' && call.media.toggleCamera(),
    reload: (phone, _, roll) => phone.reload(roll() < 0.7),
    signOut: (phone) => phone.signOut(),
    cut: (phone) => phone.setOnline(false),
    mend: (phone) => phone.setOnline(true),
    openHome: ({ navigator }) => void navigator.replaceAll('/home'),
  }
const names = Object.keys(events)

const counterparts = {
  outgoing: 'incoming',
  incoming: 'outgoing',
  connected: 'connected',
  connecting: undefined,
  disconnecting: undefined,
}

/** Compares by hand: with `expect`, most of the test's time would go into putting the story into words. */
function expectSound({ userId, busy, call }: CallPhone, story: readonly string[]): void {
  if (call ? busy.includes('claim') : busy.length === 0) return
  expect.fail(`${userId} ${call ? 'in a call' : 'without a call'} has [${busy}] after ${story.join(', ')}`)
}

test('whatever people, phones and lines do, and in whatever order, nobody is left in a call', async () => {
  for (let seed = 1; seed <= 150; seed++) {
    const roll = dice(seed)
    const town = new CallTown()
    town.delayMs = () => (roll() < 0.3 ? 0 : roll() < 0.9 ? roll() * 400 : roll() * 15_000)
    town.isPermitted = () => roll() < 0.9
    town.refusal = () => (roll() < 0.1 ? new Error('不能通话') : undefined)
    const phones = ['ann', 'bo', 'cem'].map((userId) => town.add(userId))
    const story = [`seed ${seed}`]
    for (let step = 0; step < 30; step++) {
      const phone = phones[Math.floor(roll() * 3)]!
      const other = phones.filter((each) => each !== phone)[Math.floor(roll() * 2)]!
      const name =
        roll() < 0.25 ? 'call' : roll() < 0.25 ? 'answer' : names[Math.floor(roll() * names.length)]!
      story.push(`${phone.userId} ${name} ${name === 'call' ? other.userId : ''}`)
      if (phone.isOpen) void events[name]?.(phone, other, roll)
      for (const each of phones) expectSound(each, story)
      await town.clock.pass(roll() < 0.4 ? 0 : roll() * 1_500)
      for (const each of phones) expectSound(each, story)
    }
    for (const phone of phones) phone.setOnline(true)
    await town.clock.pass(90_000)
    // Nobody talks to nobody, or rings for nobody, also when the other one's last word was lost.
    for (const { call } of phones) {
      if (!call) continue
      const peer = town.phones.get(call.peerUserId)?.call
      expect([call.phase, peer?.phase], story.join(', ')).toEqual([call.phase, counterparts[call.phase]])
      expect(peer?.callId, story.join(', ')).toBe(call.callId)
    }
    // Whoever still sees a call can end it.
    for (const { call } of phones) call?.hangUp()
    await town.clock.pass(60_000)
    for (const phone of phones) expect([phone.busy, phone.call], story.join(', ')).toEqual([[], undefined])
    expect(town.clock.pendingCount, story.join(', ')).toBe(0)
  }
})
