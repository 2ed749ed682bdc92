/*
 * Fills a room with a hundred people and measures how a phone copes with what they say. The setup
 * seats them, lets the welcomes pass and then brings the phone in; both tests go on with this one
 * phone and room. Lines are said straight in the sandbox by `talk`, which ends when the last of
 * them is on the phone. The first test prints frame rates without judging them, while the second
 * also sets a limit to the memory that may be gained.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { beforeAll, expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { RoomTalk } from '../sandbox/rooms/room_talk'
import { Rooms } from '../sandbox/rooms/rooms'
import { Stays } from '../sandbox/rooms/stays'
import { enterRoom } from './support/enter_room'
import { type Resident, useTown } from './support/town'

const town = useTown()
let phone: Resident
let roomId: string
let people: readonly string[]

beforeAll(async () => {
  const { sandbox } = town
  const accounts = sandbox.service(Accounts)
  roomId = sandbox.service(Rooms).all()[0]!.id
  // One transaction for the hundred. The faces run from 1 to 20 and begin again, so person 20 has
  // the same as person 0; a device name of their own goes with every sign-in.
  people = sandbox.world.transaction(() =>
    Array.from({ length: 100 }, (_, at) => {
      const avatar = `/media/faces/${1 + (at % 20)}.webp`
      const account = accounts.create({ nickname: `听众${at}`, avatar })
      sandbox.service(Stays).join(roomId, accounts.signIn(account, `phone-${at}`))
      return account.userId
    }),
  )
  // Waits until each of them has been welcomed: otherwise that would come in the midst of a measure.
  await wait(4_000)
  phone = await town.resident()
  await enterRoom(phone, roomId)
})

/** The hundred say so many things a second, until the last one is on the phone. */
async function talk(seconds: number, linesASecond: number, word: string): Promise<void> {
  const { sandbox } = town
  const room = sandbox.service(RoomTalk)
  const start = performance.now()
  const count = seconds * linesASecond
  for (let line = 0; line < count; line++) {
    const userId = people[line % people.length]!
    sandbox.world.transaction(() => room.say({ roomId, userId, body: { content: `${word}${line}` } }))
    await wait(Math.max(0, start + (line * 1000) / linesASecond - performance.now()))
  }
  // Looks for the exact text, so every call needs a word of its own. With one used before, an old
  // line could end the wait too early.
  await phone.getByText(`${word}${count - 1}`, { exact: true }).waitFor()
}

/** When each frame was drawn until `until`, in milliseconds. */
async function framesWhile(until: () => Promise<void>): Promise<readonly number[]> {
  // The list stays in the page and is reached through a handle; it is fetched once, at the end,
  // and so the measuring itself costs no round trips.
  const counting = await phone.evaluateHandle(() => {
    const frames: number[] = []
    const count = (now: number) => {
      frames.push(now)
      requestAnimationFrame(count)
    }
    requestAnimationFrame(count)
    return frames
  })
  await until()
  return counting.evaluate((frames) => [...frames])
}

test('a slow phone in a busy room', async () => {
  const tools = await phone.context().newCDPSession(phone)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  for (const linesASecond of [20, 200]) {
    // A second of talk ahead of the measure, so the start of the load isn't part of it.
    await talk(1, linesASecond, '先')
    const frames = await framesWhile(() => talk(5, linesASecond, `每秒${linesASecond}句，第`))
    // `slice(1)` shifts the list by one, so the index points at the frame before: frames at 0, 16
    // and 50 ms give gaps of 16 and 34. That makes two gaps in 50 ms, or 40 frames a second.
    const gaps = frames.slice(1).map((at, before) => at - frames[before]!)
    const aSecond = (gaps.length * 1000) / (frames.at(-1)! - frames[0]!)
    console.log(
      `${linesASecond} lines a second on a processor slowed down four times:`,
      `${Math.round(aSecond)} frames a second, the longest ${Math.round(Math.max(...gaps))} ms`,
    )
  }
  // The next test uses the same phone and expects it at full speed.
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
})

test('a hundred people say two hundred things a second, and the phone keeps its time', async () => {
  const tools = await phone.context().newCDPSession(phone)
  // Collects garbage first, so that what is counted is still held by something. The result is in
  // units of 2^20 bytes.
  const heap = async () => {
    await tools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await tools.send('Runtime.getHeapUsage')
    return usedSize / 2 ** 20
  }
  /** Seconds of processor time that the page's main thread has used. */
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
  // The value grows from the moment of measuring on, so two readings are subtracted.
  const processorTime = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value
  }
  // 400 lines go ahead, so that what the page sets up for a busy room is there before the first
  // reading.
  await talk(2, 200, '又')
  const before = await heap()
  const start = await processorTime()
  await talk(10, 200, '话')
  const used = (await processorTime()) - start
  const after = await heap()
  console.log(`processor time: ${used.toFixed(2)} s for ten seconds`)
  console.log(`memory: ${before.toFixed(1)} MB before, ${after.toFixed(1)} MB after`)
  // 2,000 lines lie between the two readings; together they may leave less than 5 MB behind.
  expect(after - before).toBeLessThan(5)
})
