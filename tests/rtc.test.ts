/*
 * Runs the same voice and video scenarios over two services and checks what really arrives in
 * other browser windows: sound, frames, events and the lights of devices in use. Each test opens a
 * room or a call and works inside a window through use, whose callback receives that window's
 * phone. Rights, mutes and removals are changed from the server's side through channels. Whatever
 * has to travel between windows is polled, not read once.
 */
import { describe, expect, test } from 'vitest'
import { useRtcRooms } from './support/rtc_room'
import type { Window } from './support/workbench'

/** The official service never tells a client that it may not speak: the app has to know. */
const services = [
  { service: 'sandbox', tellsRights: true },
  { service: 'agora', tellsRights: false },
] as const

describe.each(services)('over $service', ({ service, tellsRights }) => {
  const { open: room, call, use } = useRtcRooms(service)

  // The duration goes in as the third argument of use and comes back as the callback's own
  // parameter, as other values do in this suite.
  const listen = (window: Window, ms = 1_500) => use(window, (phone, ms) => phone.listen(ms), ms)
  const lights = (window: Window) => use(window, (phone) => phone.lights())
  const untilHeard = (window: Window) => use(window, (phone) => phone.untilHeard())
  // Events keep the order in which they were recorded, even when several names are asked for, and
  // lose their time so that they can be compared whole.
  const eventsOf = async (window: Window, ...names: string[]) =>
    (await use(window, (phone) => phone.events))
      .filter(({ name }) => names.includes(name))
      .map(({ name, uid, value }) => [name, uid, value])

  test('two windows hear each other, and a third that may not speak only listens', async () => {
    const { enter, uidOf } = room()
    // The awaits run one after the other, so ben enters when anna is already in.
    const [anna, ben] = [await enter('anna'), await enter('ben')]
    await Promise.all([untilHeard(anna), untilHeard(ben)])
    // Carla's client is told to publish although she has no right to. No device may be in use, and
    // where the service tells rights there is not even a track.
    const carla = await enter('carla', { mayPublish: false, publishes: true })
    await untilHeard(carla)
    await expect.poll(() => lights(carla)).toBe(0)
    if (tellsRights) expect(await use(carla, (phone) => phone.tracks.length)).toBe(0)

    // Emptied in place, so that only volumes reported from here on are counted.
    await use(anna, (phone) => void phone.events.splice(0))
    await new Promise((wait) => setTimeout(wait, 3_100))
    const all = (await use(anna, (phone) => phone.events)).filter(({ name }) => name === 'volume')
    // The three seconds run from the first report, not from the emptying. Without any report the
    // callback is never called, and the count below fails instead.
    const reports = all.filter(({ at }) => at < all[0]!.at + 3_000)
    // Uid 0 is the window's own user.
    for (const uid of [0, uidOf('ben')]) {
      const volumes = reports.filter((report) => report.uid === uid).map(({ value }) => Number(value))
      // Eight to eleven reports in three seconds, which fits one about every 300 ms.
      expect(volumes.length).toBeGreaterThan(7)
      expect(volumes.length).toBeLessThan(12)
      // The loudest value must be clearly above silence and stay within 0 to 255.
      expect(Math.max(...volumes)).toBeGreaterThan(12)
      expect(Math.max(...volumes)).toBeLessThan(256)
    }
    expect(reports.some(({ uid }) => uid === uidOf('carla'))).toBe(false)
  })

  test('who loses the right to speak is silent for everybody at once, even if the client goes on', async () => {
    const { enter, channels, channelId, uidOf } = room()
    const [anna, ben, carla] = [
      await enter('anna'),
      await enter('ben'),
      await enter('carla', { mayPublish: false }),
    ]
    await use(anna, (phone) => phone.disobey())
    // With ben muted and carla only listening, anna is the one voice that either of them can hear.
    await use(ben, (phone) => phone.engine.muteLocalAudioStream(true))
    await Promise.all([untilHeard(ben), untilHeard(carla)])

    channels.endPublishing(channelId, 'anna')
    // The reason says that anna became a listener: she has lost her right but has not left the
    // channel.
    const gone = ['offline', uidOf('anna'), 'userOfflineBecomeAudience']
    for (const window of [ben, carla]) await expect.poll(() => eventsOf(window, 'offline')).toEqual([gone])
    // Read before the listening, so the second and a half spent there counts towards the growth
    // expected below.
    const before = await use(ben, (phone) => phone.bytesReceived())
    expect(await Promise.all([listen(ben), listen(carla)])).toEqual([0, 0])
    // It still sends, and ben still has a line to it, over which it hears ben.
    await expect.poll(() => use(ben, (phone) => phone.bytesReceived())).toBeGreaterThan(before + 1_000)

    // The room's moderators can also silence someone for a while.
    await use(ben, (phone) => phone.engine.muteLocalAudioStream(false))
    await untilHeard(carla)
    channels.setMuted(channelId, 'ben', true)
    await expect.poll(() => listen(carla)).toBe(0)
    // Where the client is told of the mute it lets go of the microphone; over the other service
    // only the silence at carla's end is checked.
    if (tellsRights) await expect.poll(() => lights(ben)).toBe(0)
    channels.setMuted(channelId, 'ben', false)
    await untilHeard(carla)
  })

  test('a broken line and a lost connection heal by themselves', async () => {
    const { enter } = room()
    const [anna, ben] = [await enter('anna'), await enter('ben')]
    await Promise.all([untilHeard(anna), untilHeard(ben)])
    const network = await ben.page.context().newCDPSession(ben.page)
    // A throughput of -1 means no throttling, so only the offline flag changes between the two
    // calls.
    const conditions = { latency: 0, downloadThroughput: -1, uploadThroughput: -1 }
    await network.send('Network.emulateNetworkConditions', { offline: true, ...conditions })
    // The newest connection is closed while the page is offline, so both the line and the way to a
    // new one are gone.
    await use(ben, (phone) => phone.connections.at(-1)?.close())
    await expect.poll(() => Promise.all([listen(anna), listen(ben)])).toEqual([0, 0])
    await network.send('Network.emulateNetworkConditions', { offline: false, ...conditions })
    // Nothing here joins again or renews anything; going online has to be enough.
    await Promise.all([untilHeard(anna), untilHeard(ben)])
    // Nobody was taken for gone.
    expect([...(await eventsOf(anna, 'offline')), ...(await eventsOf(ben, 'offline', 'left'))]).toEqual([])
  })

  test('when its token runs out a member is cut off, and a new one brings it back', async () => {
    const { enter, issue, channelId, channels, uidOf } = room()
    // Ben only listens, so everything he hears comes from zoe.
    const [ben, zoe] = [await enter('ben', { mayPublish: false }), await enter('zoe')]
    // The default is evaluated at each call without an argument, so renew() fetches a fresh token
    // at that moment.
    const renew = ({ token } = issue('zoe')) =>
      use(zoe, (phone, token) => phone.engine.renewToken(token), token)
    await untilHeard(ben)
    await renew(issue('zoe', { ttlMs: 5_000 }))
    // One event warns that the token will expire and one asks for a new token, each exactly once.
    await expect.poll(() => eventsOf(zoe, 'tokenWillExpire', 'tokenRequested')).toHaveLength(2)
    await expect.poll(async () => [await listen(ben), await lights(zoe)]).toEqual([0, 0])
    await renew()
    await untilHeard(ben)
    channels.remove(channelId, 'zoe')
    await expect.poll(() => eventsOf(zoe, 'left')).toHaveLength(1)
    await expect.poll(() => lights(zoe)).toBe(0)
    // Ben's list covers the whole test: zoe dropped when her token ran out, and quit when she was
    // removed after coming back.
    await expect
      .poll(() => eventsOf(ben, 'offline'))
      .toEqual([
        ['offline', uidOf('zoe'), 'userOfflineDropped'],
        ['offline', uidOf('zoe'), 'userOfflineQuit'],
      ])
  })

  test('the two of a call see each other, as long as their cameras are on, and whichever they turn to', async () => {
    const [anna, ben] = await call()
    // Also tells the type checker that both are there from here on.
    if (!anna || !ben) return expect.unreachable()
    const frames = (window: Window, uid: number) => use(window, (phone, uid) => phone.framesOf(uid), uid)
    const seesAnna = () => frames(ben.window, anna.uid)
    await expect.poll(() => frames(anna.window, ben.uid)).toBeGreaterThan(5)
    await expect.poll(seesAnna).toBeGreaterThan(5)
    await expect.poll(() => frames(anna.window, 0)).toBeGreaterThan(5)
    await untilHeard(ben.window)

    // Both the preview and the sending have to stop before the camera is free. The lights then
    // fall to one, the microphone.
    await use(anna.window, ({ engine }) =>
      Promise.all([engine.stopPreview(), engine.muteLocalVideoStream(true)]),
    )
    await expect.poll(() => eventsOf(ben.window, 'videoMuted')).toContainEqual(['videoMuted', anna.uid, true])
    await expect.poll(async () => [await seesAnna(), await lights(anna.window)]).toEqual([0, 1])
    await use(anna.window, ({ engine }) =>
      Promise.all([engine.startPreview(), engine.muteLocalVideoStream(false)]),
    )
    await expect.poll(seesAnna).toBeGreaterThan(5)

    // Drops the videoMuted events of the step before, since none may appear while the camera is
    // switched.
    await use(ben.window, (phone) => void phone.events.splice(0))
    // Looks at the element afresh on each poll. The own picture is mirrored with the front camera
    // and must not be with the one facing away.
    const isMirrored = () =>
      anna.window.page.evaluate(() => document.querySelector<HTMLElement>('#user0')?.style.scale !== '')
    expect(await isMirrored()).toBe(true)
    await use(anna.window, ({ engine }) => engine.setCamera('environment'))
    await expect.poll(isMirrored).toBe(false)
    await expect.poll(seesAnna).toBeGreaterThan(5)
    // To the other one it was the same picture all the time.
    expect(await eventsOf(ben.window, 'videoMuted')).toEqual([])
    expect(await lights(anna.window)).toBe(2)

    // A reload gives the page no chance to hang up in order, yet anna must hear of it once, as a
    // quit.
    await ben.window.page.reload()
    await expect
      .poll(() => eventsOf(anna.window, 'offline'))
      .toEqual([['offline', ben.uid, 'userOfflineQuit']])
  })

  test('ten times in and out leaves no device, line or player behind', async () => {
    const { enter, issue, channels, channelId, uidOf } = room()
    const anna = await enter('anna')
    const ben = await enter('ben')
    await untilHeard(ben)
    // The whole sequence runs within one call of use, so the short pauses below are not stretched
    // by trips between test and page.
    const left = await use(ben, async (phone) => {
      for (let time = 0; time < 10; time++) {
        await phone.engine.release()
        await phone.join(phone.ticket)
        await new Promise((wait) => setTimeout(wait, 100))
      }
      await phone.untilHeard()
      await phone.engine.release()
      // Some joins are given up at different moments of their way in.
      for (const ms of [0, 5, 20, 60, 150]) {
        const { engine } = phone
        // Not awaited, since it is to be interrupted. The empty catch takes the rejection that
        // giving up may cause.
        void phone.join({ ...phone.ticket, withVideo: true }).catch(() => {})
        // Waits until join has put a new engine in place; releasing earlier would only hit the old
        // one again. Each turn yields, so that join can go on.
        while (phone.engine === engine) await new Promise((wait) => setTimeout(wait))
        await new Promise((wait) => setTimeout(wait, ms))
        await phone.engine.release()
      }
      // Leaves time for anything that still arrives late from an abandoned join, so that it is
      // counted too.
      await new Promise((wait) => setTimeout(wait, 500))
      return {
        lights: phone.lights(),
        open: phone.connections.filter(({ connectionState }) => connectionState !== 'closed').length,
        playing: await phone.listen(300),
      }
    })
    expect(left).toEqual({ lights: 0, open: 0, playing: 0 })
    await expect.poll(() => channels.uidsIn(channelId)).toEqual([uidOf('anna')])
    // Anna hears of whoever comes next when she has heard of all before. Some may have been back sooner than gone.
    await use(ben, (phone, next) => phone.join({ ...phone.ticket, ...next }), issue('carla'))
    const heardOf = async (name: string, userId: string) =>
      (await eventsOf(anna, name)).filter(([, uid]) => uid === uidOf(userId)).length
    await expect.poll(() => heardOf('joined', 'carla')).toBe(1)
    const came = await heardOf('joined', 'ben')
    expect(came).toBeGreaterThan(0)
    // How often ben was seen is not fixed, but each arrival needs its departure.
    expect(await heardOf('offline', 'ben')).toBe(came)
  })
})
