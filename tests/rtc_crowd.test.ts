/*
 * Fills one room step by step with two, six and twelve windows and logs how much processor time
 * the browser needs at each size. The only expectation is the number of voices in each window; the
 * measured load is printed, not judged.
 */
import { expect, test } from 'vitest'
import { useRtcRooms } from './support/rtc_room'

const rooms = useRtcRooms()

/** Seconds of processor time that the browser with all its windows has used. */
async function processorTime(window: { page: import('playwright-core').Page }): Promise<number> {
  // The figures are running totals over the browser's processes, so a caller needs two readings
  // and their difference.
  const session = await window.page.context().browser()!.newBrowserCDPSession()
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  await session.detach()
  return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
}

test('twelve people share a room, and everybody hears the eleven who speak', {
  timeout: 240_000,
}, async () => {
  const room = rooms.open()
  const windows = [await room.enter('listener', { mayPublish: false })]
  for (const size of [2, 6, 12]) {
    while (windows.length < size) windows.push(await room.enter(`speaker-${windows.length}`))
    for (const window of windows) {
      // The first window only listens and hears all speakers, a speaker all but itself: with
      // twelve people that is 11 and 10.
      const others = size - (window === windows[0] ? 1 : 2)
      await expect.poll(() => rooms.use(window, (phone) => phone.voices()), { timeout: 60_000 }).toBe(others)
    }
    const [before, start] = [await processorTime(windows[0]!), Date.now()]
    await new Promise((wait) => setTimeout(wait, 5_000))
    const cores = ((await processorTime(windows[0]!)) - before) / ((Date.now() - start) / 1_000)
    console.log(
      `${size} people, ${size - 1} speaking: ${cores.toFixed(2)} cores, ${(cores / size).toFixed(2)} each`,
    )
  }
})
