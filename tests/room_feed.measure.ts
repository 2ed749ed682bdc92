/*
 * Floods a feed in the browser with events, once drawn for each event and once for each frame, and
 * prints both for comparison. Only the second way is held to a limit.
 */
import { expect, test } from 'vitest'
import type * as BusyFeed from './support/busy_feed'
import { useWorkbench } from './support/workbench'

const bench = useWorkbench()

test('two hundred events a second redraw a feed once a frame', async () => {
  const window = await bench.open()
  const flood = (isDrawnEachFrame: boolean) =>
    window.use<typeof BusyFeed, ReturnType<typeof BusyFeed.flood>, boolean>(
      '/tests/support/busy_feed.tsx',
      (feed, isDrawnEachFrame) => feed.flood(4, isDrawnEachFrame),
      isDrawnEachFrame,
    )
  // The result of this run is dropped, so that neither measured run is the first in the window.
  await flood(true)
  const [eachEvent, eachFrame] = [await flood(false), await flood(true)]
  for (const [name, { drawings, frames, framesASecond }] of Object.entries({ eachEvent, eachFrame }))
    console.log(
      `${name}: ${(drawings / frames).toFixed(2)} drawings a frame, ${framesASecond} frames a second`,
    )
  // One drawing more than there are frames is allowed: 60 frames may have 61.
  expect(eachFrame.drawings).toBeLessThanOrEqual(eachFrame.frames + 1)
  expect(eachFrame.newest).toBe(true)
})
