/*
 * Fills one room to 2, 6 and then 12 people, each in a window of their own, and prints how long it
 * takes until all hear each other and how much processor time that costs. People stay from one
 * size to the next.
 */
import { expect, test } from 'vitest'
import { useRtcRooms } from './support/rtc_room'
import type { Window } from './support/workbench'

const { open, use } = useRtcRooms('sandbox')

/** Seconds of processor time that the browser with all its windows has used. */
async function processorTime({ page }: Window): Promise<number> {
  // Process times belong to the whole browser, so this needs a session of the browser and not of a
  // page. They are running totals; callers subtract two readings.
  const session = await page.context().browser()!.newBrowserCDPSession()
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  await session.detach()
  return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
}

test('twelve people share a room, and each hears everyone who speaks', { timeout: 300_000 }, async () => {
  const { enter } = open()
  const listener = await enter('listener', { mayPublish: false })
  const speakers: Window[] = []
  for (const size of [2, 6, 12]) {
    const start = Date.now()
    // The listener counts as one of the size: 6 people are five speakers, four of whom join now.
    while (speakers.length < size - 1) speakers.push(await enter(`speaker-${speakers.length}`))
    for (const window of [listener, ...speakers]) {
      // Nobody waits for their own voice: among 6, the listener must hear 5 and a speaker 4.
      const others = speakers.filter((speaker) => speaker !== window).length
      await expect.poll(() => use(window, (phone) => phone.voices()), { timeout: 100_000 }).toBe(others)
    }
    const readyMs = Date.now() - start
    const [before, since] = [await processorTime(listener), Date.now()]
    await new Promise((wait) => setTimeout(wait, 5_000))
    const cores = ((await processorTime(listener)) - before) / ((Date.now() - since) / 1_000)
    console.log(
      `${size} people, ${size - 1} speaking: ${cores.toFixed(2)} processors in all,`,
      `${(cores / size).toFixed(2)} for each; everyone was heard after ${(readyMs / 1_000).toFixed(1)} s`,
    )
  }
})
