/*
 * Plays RTC members over real sockets against the back end, to check who is admitted, who is put
 * out and who hears whom. Tokens come straight from RtcTokens, while answers are gathered from the
 * socket, so the tests poll for news and await close codes. All of them use channel c.
 */
import { expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { type FromRtcService, RtcClose, type RtcPresence } from '../../src/platform/rtc/local/rtc_signals'
import { useBackEnd } from '../../tests/support/back_end'
import { RtcChannels } from './rtc_channels'
import { RtcTokens } from './rtc_tokens'

/**
 * The back end reads this clock through a function, so a test can let a token expire without
 * waiting.
 */
let now = Date.now()
const backEnd = useBackEnd({ now: () => now })
const tokens = () => backEnd.sandbox.service(RtcTokens)
const presence: RtcPresence = { speaks: true, audio: true, video: false }

/** A member that speaks the protocol by hand. */
async function connect() {
  const socket = new WebSocket(`${backEnd.origin.replace('http', 'ws')}/rtc`)
  const received: FromRtcService[] = []
  socket.on('message', (data) => received.push(JSON.parse(String(data))))
  const closed = new Promise<number>((done) => socket.on('close', done))
  await new Promise((done) => socket.once('open', done))
  return {
    closed,
    // Strings go out as they are, so that a test can send broken JSON.
    say: (message: unknown) => socket.send(typeof message === 'string' ? message : JSON.stringify(message)),
    // With this code the service forgets the member at once, instead of keeping its place for a
    // return.
    close: () => socket.close(RtcClose.left),
    signals: () => received.filter(({ type }) => type === 'signal'),
    /** The others, as this member last heard of them. */
    others: () => received.findLast((message) => message.type === 'channel')?.members,
  }
}

async function enter(userId: string, mayPublish: boolean) {
  const member = await connect()
  const { uid, token } = tokens().issue({ channelId: 'c', userId, mayPublish })
  member.say({ type: 'join', token, channelId: 'c', uid, visit: userId, presence })
  // The first channel message proves that the member was admitted; even someone alone gets one,
  // with an empty list.
  await expect.poll(member.others).toBeDefined()
  return { ...member, uid, token }
}

test('only a signed token for this channel and user, neither old nor taken back, lets anyone in', async () => {
  const { uid, token } = tokens().issue({ channelId: 'c', userId: 'anna', mayPublish: true })
  const [content = '', signature] = token.split('.')
  const claims = JSON.parse(Buffer.from(content, 'base64url').toString())
  // Only the content changes. Joined to the old signature it names channel d consistently, so the
  // signature alone can give it away.
  const forged = Buffer.from(JSON.stringify({ ...claims, channelId: 'd' })).toString('base64url')
  const join = async (message: object) => {
    const member = await connect()
    // The fields of the message come last and replace the valid ones, so each case differs from a
    // good join only in what it names.
    member.say({ type: 'join', token, channelId: 'c', uid, visit: 'v', presence, ...message })
    return member
  }
  const wrong = [
    { channelId: 'd' },
    { uid: uid + 1 },
    { token: `${forged}.${signature}`, channelId: 'd' },
    { token: '' },
  ]
  for (const message of wrong) expect(await (await join(message)).closed).toBe(RtcClose.tokenRefused)

  const anna = await join({})
  await expect.poll(anna.others).toEqual([])
  // Removal bars every serial up to the newest one issued. Anna's token is among those, so it
  // fails on the second join although it is signed and hasn't expired.
  backEnd.sandbox.service(RtcChannels).remove('c', 'anna')
  expect([await anna.closed, await (await join({})).closed]).toEqual([
    RtcClose.removed,
    RtcClose.tokenRefused,
  ])
  // A new token has a higher serial than the removal recorded, so it admits her again.
  const newer = tokens().issue({ channelId: 'c', userId: 'anna', mayPublish: true, ttlMs: 1_000 })
  const back = await join(newer)
  await expect.poll(back.others).toEqual([])
  back.close()
  await back.closed
  // The clock now stands exactly at the expiry time, which already counts as expired: a token must
  // end later than now.
  now += 1_000
  expect(await (await join(newer)).closed).toBe(RtcClose.tokenRefused)
})

test('an engine that comes late doesn’t put out the one that has taken its place', async () => {
  const issue = () => tokens().issue({ channelId: 'c', userId: 'ben', mayPublish: true })
  // Both tokens carry the same uid, but the first has the lower serial.
  const [early, late] = [issue(), issue()]
  const join = async ({ uid, token }: ReturnType<typeof issue>, visit: string) => {
    const member = await connect()
    member.say({ type: 'join', token, channelId: 'c', uid, visit, presence })
    return member
  }
  const present = await join(late, 'second')
  await expect.poll(present.others).toEqual([])
  // Another visit with an older serial is refused before the present member is touched. With the
  // same visit it would have replaced the connection.
  expect(await (await join(early, 'first')).closed).toBe(RtcClose.tokenRefused)
  expect(backEnd.sandbox.service(RtcChannels).uidsIn('c')).toEqual([late.uid])
  present.close()
  await present.closed
})

test('signals pass only where there is someone to hear, and nonsense ends nobody else', async () => {
  const [speaker, one, other] = [await enter('s', true), await enter('l1', false), await enter('l2', false)]
  // Whatever a listener claims to do, others take it for silent.
  const silent = { speaks: false, audio: false, video: false }
  // The speaker has a line to both listeners, in the order they came, whereas a listener has one
  // to the speaker only.
  await expect.poll(() => speaker.others()?.length).toBe(2)
  expect(speaker.others()?.[0]).toMatchObject({ uid: one.uid, ...silent })
  expect(one.others()).toEqual([{ uid: speaker.uid, visit: 's', ...presence }])

  // Two listeners have no line, so this is dropped. It goes first on the same socket, so it has
  // been dealt with by the time the speaker gets the hello.
  one.say({ type: 'signal', to: other.uid, signal: 'hidden' })
  one.say({ type: 'signal', to: speaker.uid, signal: 'hello' })
  await expect.poll(speaker.signals).toEqual([{ type: 'signal', from: one.uid, signal: 'hello' }])
  expect(other.signals()).toEqual([])

  // Broken JSON, a message without fields, a presence without its content and a token that is no
  // string. Each costs its sender the connection, so each needs a member of its own.
  for (const nonsense of ['{', 'null', { type: 'presence' }, { type: 'renew', token: 7 }]) {
    const member = await enter('x', false)
    member.say(nonsense)
    await member.closed
  }
  one.say({ type: 'signal', to: speaker.uid, signal: 'still here' })
  // Two signals, counting the earlier hello: the listener's line has outlived the others'
  // nonsense.
  await expect.poll(() => speaker.signals().length).toBe(2)
  for (const member of [speaker, one, other]) member.close()
})
