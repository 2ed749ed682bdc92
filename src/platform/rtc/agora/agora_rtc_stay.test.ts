/*
 * Runs the stays of agora_rtc_stay.ts against a sandbox service, over lines that can be slowed,
 * cut or dead, and checks what members are told and whom they hear. A Member has a page, a line
 * and a kit of its own; its stays write to told, and their loudspeakers fill the map that heard
 * reads. The tests move the fake clock with clock.pass, so the length of a wait decides at which
 * moment of the exchange between kit and service the next step falls.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Dice } from '../../../../sandbox/core/dice'
import { RtcTokens } from '../../../../sandbox/rtc/rtc_tokens'
import { AgoraService } from '../../../../tests/support/agora/agora_service'
import { BadLine } from '../../../../tests/support/bad_line'
import { NearAgora } from '../../../../tests/support/near/near_agora'
import { NearBackEnd } from '../../../../tests/support/near/near_back_end'
import { NearPhone } from '../../../../tests/support/near/near_page'
import { SilentTrack } from '../../../../tests/support/near/near_sound'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import type { RtcStay } from '../rtc_stay'
import { agoraRtcStays } from './agora_rtc_stay'

let clock: FakeClock
let backEnd: NearBackEnd
let agora: NearAgora
let stays: RtcStay[]
beforeEach(() => {
  clock = new FakeClock()
  backEnd = new NearBackEnd(clock)
  backEnd.sandbox.service(AgoraService)
  agora = new NearAgora()
  stays = []
})
afterEach(async () => {
  // Stays that a test has closed are closed once more here. The ten seconds let the leaving finish
  // before the sandbox goes.
  for (const stay of stays) stay.close()
  await clock.pass(10_000)
  backEnd.sandbox.close()
})

/** Everything takes as long as the line says. */
const steady = { roll: (_: number, most: number) => most } as Dice

class Member {
  readonly page
  readonly line
  readonly #openStay
  /**
   * All stays of the member add to this one array, which join holds on to. Empty it in place, with
   * length or splice: a new array would get nothing from stays already open.
   */
  told: string[] = []
  readonly #played = new Map<number, SilentTrack>()
  stay!: RtcStay

  constructor(readonly userId: string) {
    this.page = new NearPhone(userId, clock).openPage()
    this.line = new BadLine(backEnd, steady, clock)
    // Called once per member, because stays from the same call share the record of who is still
    // leaving a channel.
    this.#openStay = agoraRtcStays(agora.kit(this.line, clock), clock)
  }

  token({ channelId = 'room', mayPublish = true } = {}) {
    return backEnd.sandbox.service(RtcTokens).issue({ channelId, userId: this.userId, mayPublish })
  }

  /**
   * mayPublish goes into the token alone, so the stay learns of a missing right only when the
   * service refuses something. A given token takes the place of the issued one.
   */
  join(
    options: { readonly channelId?: string; readonly mayPublish?: boolean; readonly token?: string } = {},
  ) {
    const { channelId = 'room' } = options
    const { told } = this
    const stay: RtcStay = this.#openStay({
      appId: 'app',
      profile: 'channelProfileLiveBroadcasting',
      request: {
        ...this.token(options),
        ...(options.token && { token: options.token }),
        channelId,
        options: {
          publishCameraTrack: false,
          publishMicrophoneTrack: true,
          autoSubscribeAudio: true,
          autoSubscribeVideo: false,
          clientRoleType: 'clientRoleBroadcaster',
          channelProfile: 'channelProfileLiveBroadcasting',
        },
      },
      withVideo: false,
      handler: () => ({
        onJoinChannelSuccess: () => told.push(`joined ${channelId}`),
        onLeaveChannel: () => told.push('left'),
        onError: ({ kind }) => told.push(kind),
        onRequestToken: () => told.push('token is over'),
      }),
      loudspeaker: {
        play: (uid, track) => this.#played.set(uid, track as unknown as SilentTrack),
        stop: (uid) => this.#played.delete(uid),
      },
      views: { set: () => {} },
      // Reads stay, which has no value until the constructor has returned. This works because
      // #join awaits before it first changes the rights.
      onRightsChanged: () => told.push(stay.mayPublish ? 'may speak' : 'may not speak'),
    })
    stays.push(stay)
    this.stay = stay
    return stay
  }

  /**
   * A muted member still publishes with speaks true, so it stays a host and only the track is
   * taken back. Speaking again makes a new track, which the sender publishes afresh.
   */
  speak(isMuted = false): void {
    const audio = isMuted ? undefined : (new SilentTrack(this.page) as unknown as MediaStreamTrack)
    this.stay.publish(true, { audio, video: undefined })
  }

  /** Whose sound comes out of the loudspeaker. */
  get heard(): readonly string[] {
    return [...this.#played.values()].flatMap(({ speaker }) => speaker?.phone.name ?? []).sort()
  }
}

const inChannel = (channelId = 'room') => backEnd.sandbox.service(AgoraService).uidsIn(channelId).length

test('a service that can’t be reached is told of once, and nothing after leaving', async () => {
  const [newcomer, member] = [new Member('newcomer'), new Member('member')]
  const idle = clock.pendingCount
  newcomer.line.set('dead')
  newcomer.join()
  member.join()
  await clock.pass(1_000)
  member.line.set('cut')
  // The wait of 16 seconds isn't started again while there is no connection, so 60 seconds bring
  // one message. The member's two earlier ones are 'joined room' and 'may speak'.
  await clock.pass(60_000)
  expect(newcomer.told).toEqual(['serviceUnreachable'])
  expect(member.told.slice(2)).toEqual(['serviceUnreachable'])
  for (const { stay } of [newcomer, member]) stay.close()
  await clock.pass(60_000)
  expect([newcomer.told.length, member.told.length, inChannel(), clock.pendingCount]).toEqual([1, 3, 0, idle])
})

test('who leaves while the service lets them in is out again as soon as they are in', async () => {
  const ann = new Member('ann')
  ann.line.faults = { ...ann.line.faults, delayMs: 500 }
  const stay = ann.join()
  await clock.pass(1_600)
  // The service already counts ann in, but its answer is still on the way, so the stay has to
  // leave by itself once the kit's join returns.
  expect(inChannel()).toBe(1)
  stay.close()
  await clock.pass(15_000)
  expect([inChannel(), ann.told]).toEqual([0, []])
})

test('who leaves a channel on a bad line is let into another one at once, and into the same one afterwards', async () => {
  const ann = new Member('ann')
  ann.join()
  await clock.pass(1_000)
  ann.told.length = 0
  // The way back is slow: what is asked now is answered later than the kit waits.
  ann.line.faults = { ...ann.line.faults, delayMs: 600 }
  ann.stay.close()
  // Waits for the leave that close has just recorded for room. The next join finds no such entry
  // for its channel and goes ahead at once.
  ann.join()
  ann.join({ channelId: 'elsewhere' })
  await clock.pass(2_500)
  expect(ann.told.splice(0)).toEqual(['joined elsewhere', 'may speak'])
  await clock.pass(2_500)
  expect(ann.told).toEqual(['joined room', 'may speak'])
})

test('who is refused, put out or not let through hears so, and no device stays on', async () => {
  const [refused, silenced] = [new Member('refused'), new Member('silenced')]
  refused.join({ token: 'forged' })
  silenced.join({ mayPublish: false })
  await clock.pass(1_000)
  expect(refused.told).toEqual(['tokenRefused'])
  silenced.speak()
  await clock.pass(1_000)
  expect(silenced.told).toEqual(['joined room', 'may speak', 'may not speak', 'notPublished'])
  backEnd.sandbox.service(AgoraService).remove('room', 'silenced')
  await clock.pass(1_000)
  // Being put out closes the stay, which clears mayPublish before the rights are told. 'left'
  // still comes, although a closed stay has an empty handler, as onLeaveChannel is picked up
  // before closing.
  expect(silenced.told.slice(4)).toEqual(['may not speak', 'left'])
  expect(silenced.page.microphone.size).toBe(0)
})

test('who switches off and on while somebody else is still on their way is heard again', async () => {
  const [ann, bo, listener] = ['ann', 'bo', 'listener'].map((name) => new Member(name)) as [
    Member,
    Member,
    Member,
  ]
  for (const member of [ann, bo, listener]) member.join()
  await clock.pass(1_000)
  ann.speak()
  await clock.pass(1_000)
  expect(listener.heard).toEqual(['ann'])
  listener.line.faults = { ...listener.line.faults, delayMs: 500 }
  bo.speak()
  await clock.pass(600)
  // Ann goes off 600 ms and on 700 ms after bo begins, so that both reach the listener, on its
  // slow line, while bo's sound is being fetched.
  ann.speak(true)
  await clock.pass(100)
  ann.speak()
  await clock.pass(5_000)
  expect(listener.heard).toEqual(['ann', 'bo'])
})

test('whoever loses the connection for a moment hears all and is heard, whenever that happens', async () => {
  const speakers = ['ann', 'bo', 'cy'].map((name) => new Member(name))
  for (const speaker of speakers) speaker.join()
  await clock.pass(1_000)
  for (const speaker of speakers) speaker.speak()
  await clock.pass(1_000)
  // Twenty comers, from 0 to 1,900 ms: ms moves the first cut through the joining, and the start
  // of speaking away from the second cut. It stands in the expected list so that a failure shows
  // its round.
  for (let ms = 0; ms < 2_000; ms += 100) {
    const comer = new Member(`comer ${ms}`)
    comer.line.faults = { ...comer.line.faults, delayMs: 150 }
    const blink = async () => {
      comer.line.set('cut')
      await clock.pass(300)
      comer.line.set('open')
    }
    comer.join()
    await clock.pass(ms)
    await blink()
    await clock.pass(10_000)
    expect([ms, ...comer.heard]).toEqual([ms, 'ann', 'bo', 'cy'])
    await blink()
    await clock.pass(ms)
    comer.speak()
    await clock.pass(10_000)
    for (const { heard } of speakers) expect(heard).toContain(comer.userId)
    comer.stay.close()
  }
})

test('who is cut off while the others come back hears all of them with the new token', async () => {
  const speakers = ['ann', 'bo', 'cy'].map((name) => new Member(name))
  for (const speaker of speakers) speaker.join()
  await clock.pass(1_000)
  for (const speaker of speakers) speaker.speak()
  await clock.pass(1_000)
  for (let ms = 2_000; ms < 6_000; ms += 250) {
    const comer = new Member(`comer ${ms}`)
    comer.join()
    await clock.pass(3_000)
    comer.line.faults = { ...comer.line.faults, delayMs: 400 }
    comer.line.set('cut')
    await clock.pass(300)
    comer.line.set('open')
    await clock.pass(ms)
    for (const isMuted of [true, false]) speakers[0]!.speak(isMuted)
    await clock.pass(500)
    backEnd.sandbox.service(AgoraService).expire(comer.userId, 0)
    while (!comer.told.includes('token is over')) await clock.pass(10)
    comer.line.faults = { ...comer.line.faults, delayMs: 5 }
    // The token has run out, so renew leaves and joins anew instead of handing the token to the
    // kit.
    comer.stay.renew(comer.token().token)
    await clock.pass(10_000)
    expect([ms, ...comer.heard]).toEqual([ms, 'ann', 'bo', 'cy'])
    comer.stay.close()
  }
})

test('a new token is asked for until it comes', async () => {
  const ann = new Member('ann')
  ann.join()
  await clock.pass(1_000)
  ann.told.length = 0
  backEnd.sandbox.service(AgoraService).expire('ann', 0)
  await clock.pass(32_000)
  // Asked for at about 0, 15 and 30 seconds, which makes three within 32. Joining after renew
  // stops the asking, and 'joined room' isn't told again, as this stay has joined before.
  expect(ann.told).toEqual(['may not speak', ...Array.from({ length: 3 }, () => 'token is over')])
  ann.stay.renew(ann.token().token)
  await clock.pass(60_000)
  expect(ann.told.slice(4)).toEqual(['may speak'])
})
