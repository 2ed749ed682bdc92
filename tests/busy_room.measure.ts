import { setTimeout as wait } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { RoomTalk } from '../sandbox/rooms/room_talk'
import { Rooms } from '../sandbox/rooms/rooms'
import { Stays } from '../sandbox/rooms/stays'
import { enterRoom } from './support/enter_room'
import { useTown } from './support/town'

const town = useTown()

test('a hundred people say two hundred things a second, and the phone keeps its time', async () => {
  const { sandbox } = town
  const accounts = sandbox.service(Accounts)
  const talk = sandbox.service(RoomTalk)
  const stays = sandbox.service(Stays)
  const roomId = sandbox.service(Rooms).all()[0]!.id
  const phone = await town.resident()
  await enterRoom(phone, roomId)
  const people = sandbox.world.transaction(() =>
    Array.from({ length: 100 }, (_, at) => {
      const account = accounts.create({ nickname: `听众${at}` })
      stays.join(roomId, accounts.signIn(account, `phone-${at}`))
      return account.userId
    }),
  )
  await phone.evaluate(() => {
    const long: number[] = []
    Object.assign(window, { long })
    new PerformanceObserver((list) => long.push(...list.getEntries().map((entry) => entry.duration))).observe(
      {
        entryTypes: ['longtask'],
      },
    )
  })
  const heap = async () => {
    await tools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await tools.send('Runtime.getHeapUsage')
    return usedSize / 2 ** 20
  }
  /** Seconds of processor time that the page's main thread has used. */
  const tools = await phone.context().newCDPSession(phone)
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const processorTime = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value
  }
  const said = async (seconds: number, name: string) => {
    const start = performance.now()
    for (let count = 0; count < seconds * 200; count++) {
      const userId = people[count % people.length]!
      sandbox.world.transaction(() => talk.say({ roomId, userId, body: { content: `${name}${count}` } }))
      await wait(Math.max(0, start + count * 5 - performance.now()))
    }
    await phone.getByText(`${name}${seconds * 200 - 1}`, { exact: true }).waitFor()
  }
  await said(2, '先')
  const before = await heap()
  await phone.evaluate(() => (window as unknown as { long: number[] }).long.splice(0))
  const start = await processorTime()
  await said(10, '话')
  const used = (await processorTime()) - start
  const long = await phone.evaluate(() => (window as unknown as { long: number[] }).long)
  const after = await heap()
  console.log(`processor time: ${used.toFixed(2)} s for ten seconds`)
  console.log(`tasks over 50 ms: ${long.length}, the longest ${Math.round(Math.max(0, ...long))} ms`)
  console.log(`memory: ${before.toFixed(1)} MB before, ${after.toFixed(1)} MB after`)
  expect(after - before).toBeLessThan(5)
})
