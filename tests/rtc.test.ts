import { expect, test } from 'vitest'
import { useRtcRooms } from './support/rtc_room'
import type { Window } from './support/workbench'

const { open: room, use } = useRtcRooms()

const listen = (window: Window, ms = 1_500) => use(window, (phone, ms) => phone.listen(ms), ms)
const untilHeard = (window: Window) => use(window, (phone) => phone.untilHeard())
const eventsOf = async (window: Window, ...names: string[]) =>
  (await use(window, (phone) => phone.events))
    .filter(({ name }) => names.includes(name))
    .map(({ name, uid, value }) => [name, uid, value])

test('two windows hear each other, and a third that may not speak only listens', async () => {
  const { enter, uidOf } = room()
  const [anna, ben] = [await enter('anna'), await enter('ben')]
  await Promise.all([untilHeard(anna), untilHeard(ben)])
  const carla = await enter('carla', { mayPublish: false, publishes: true })
  await untilHeard(carla)
  expect(await use(carla, (phone) => phone.tracks.length)).toBe(0)

  await use(anna, (phone) => void phone.events.splice(0))
  await new Promise((wait) => setTimeout(wait, 3_100))
  const reports = (await use(anna, (phone) => phone.events)).filter(({ name }) => name === 'volume')
  for (const uid of [0, uidOf('ben')]) {
    const volumes = reports.filter((report) => report.uid === uid).map(({ value }) => Number(value))
    expect(volumes.length).toBeGreaterThan(7)
    expect(volumes.length).toBeLessThan(12)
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
  await use(ben, (phone) => phone.engine.muteLocalAudioStream(true))
  await Promise.all([untilHeard(ben), untilHeard(carla)])

  channels.endPublishing(channelId, 'anna')
  await new Promise((wait) => setTimeout(wait, 200))
  const before = await use(ben, (phone) => phone.bytesReceived())
  expect(await Promise.all([listen(ben), listen(carla)])).toEqual([0, 0])
  // It still sends, and ben still has a line to it, over which it hears ben.
  expect(await use(ben, (phone) => phone.bytesReceived())).toBeGreaterThan(before + 1_000)
  const gone = ['offline', uidOf('anna'), 'userOfflineBecomeAudience']
  expect(await eventsOf(ben, 'offline')).toEqual([gone])
  expect(await eventsOf(carla, 'offline')).toEqual([gone])

  // The room's moderators can also silence someone for a while.
  await use(ben, (phone) => phone.engine.muteLocalAudioStream(false))
  await untilHeard(carla)
  channels.setMuted(channelId, 'ben', true)
  await new Promise((wait) => setTimeout(wait, 200))
  expect(await listen(carla)).toBe(0)
  expect(await use(ben, (phone) => phone.lights())).toBe(0)
  channels.setMuted(channelId, 'ben', false)
  await untilHeard(carla)
})

test('a broken line and a lost connection heal by themselves', async () => {
  const { enter } = room()
  const [anna, ben] = [await enter('anna'), await enter('ben')]
  await Promise.all([untilHeard(anna), untilHeard(ben)])
  const network = await ben.page.context().newCDPSession(ben.page)
  const conditions = { latency: 0, downloadThroughput: -1, uploadThroughput: -1 }
  await network.send('Network.emulateNetworkConditions', { offline: true, ...conditions })
  await use(ben, (phone) => phone.connections.at(-1)?.close())
  await new Promise((wait) => setTimeout(wait, 1_000))
  expect(await Promise.all([listen(anna), listen(ben)])).toEqual([0, 0])
  await network.send('Network.emulateNetworkConditions', { offline: false, ...conditions })
  await Promise.all([untilHeard(anna), untilHeard(ben)])
  // Nobody was taken for gone.
  expect([...(await eventsOf(anna, 'offline')), ...(await eventsOf(ben, 'offline', 'left'))]).toEqual([])
})

test('when its token runs out a member is cut off, and a new one brings it back', async () => {
  const { enter, issue, channelId, channels, uidOf } = room()
  const [ben, zoe] = [await enter('ben', { mayPublish: false }), await enter('zoe', { ttlMs: 10_000 })]
  await untilHeard(ben)
  await expect.poll(() => eventsOf(zoe, 'tokenWillExpire', 'tokenRequested')).toHaveLength(2)
  await new Promise((wait) => setTimeout(wait, 200))
  expect([await listen(ben), await use(zoe, (phone) => phone.lights())]).toEqual([0, 0])
  const { token } = issue('zoe')
  await use(zoe, (phone, token) => phone.engine.renewToken(token), token)
  await untilHeard(ben)
  channels.remove(channelId, 'zoe')
  await expect.poll(() => eventsOf(zoe, 'left')).toHaveLength(1)
  expect(await use(zoe, (phone) => phone.lights())).toBe(0)
  expect(await eventsOf(ben, 'offline')).toEqual([
    ['offline', uidOf('zoe'), 'userOfflineDropped'],
    ['offline', uidOf('zoe'), 'userOfflineQuit'],
  ])
})

test('a call shows both pictures, and turning the camera off takes the picture away', async () => {
  const { enter, uidOf } = room()
  const [anna, ben] = [await enter('anna', { withVideo: true }), await enter('ben', { withVideo: true })]
  const show = (window: Window, uid: number) =>
    use(
      window,
      async ({ engine }, uid) => {
        const element = document.body.appendChild(document.createElement('video'))
        engine.showVideo(uid, element)
        if (element.readyState < 2)
          await new Promise((shown) => element.addEventListener('loadeddata', shown))
        return element.videoWidth
      },
      uid,
    )
  expect(await show(anna, 0)).toBe(640)
  expect(await show(anna, uidOf('ben'))).toBeGreaterThan(100)
  expect(await show(ben, uidOf('anna'))).toBeGreaterThan(100)
  await untilHeard(ben)
  await use(anna, async ({ engine }) => {
    await engine.stopPreview()
    await engine.muteLocalVideoStream(true)
  })
  await expect.poll(() => eventsOf(ben, 'videoMuted')).toContainEqual(['videoMuted', uidOf('anna'), true])
  const hasPicture = () => ben.page.evaluate(() => document.querySelector('video')?.srcObject !== null)
  expect(await hasPicture()).toBe(false)
  expect(
    await use(anna, ({ tracks }) => tracks.filter(({ readyState }) => readyState === 'live').length),
  ).toBe(1)
})

test('ten times in and out leaves no device, line or player behind', async () => {
  const { enter } = room()
  const anna = await enter('anna')
  const ben = await enter('ben')
  await untilHeard(ben)
  const left = await use(ben, async (phone) => {
    for (let time = 0; time < 10; time++) {
      await phone.engine.release()
      await phone.join(phone.ticket)
      await new Promise((wait) => setTimeout(wait, 100))
    }
    await phone.untilHeard()
    await phone.engine.release()
    return {
      lights: phone.lights(),
      open: phone.connections.filter(({ connectionState }) => connectionState !== 'closed').length,
      playing: await phone.listen(300),
    }
  })
  expect(left).toEqual({ lights: 0, open: 0, playing: 0 })
  expect((await eventsOf(anna, 'offline')).length).toBe(11)
})
