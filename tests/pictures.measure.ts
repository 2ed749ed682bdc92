import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type * as Feed from './support/picture_feed'
import { useWorkbench } from './support/workbench'

const bench = useWorkbench()

const picture = readFileSync('sandbox/pictures/files/posters/party-night-1.webp')
const headers = {
  'Content-Type': 'image/webp',
  'Cache-Control': 'max-age=600',
  'Access-Control-Allow-Origin': '*',
}
const host = createServer((_, response) => response.writeHead(200, headers).end(picture))
beforeAll(() => new Promise<void>((done) => host.listen(0, done)))
afterAll(() => host.close())

/**
 * What a slow phone does in four seconds of scrolling past pictures that it hasn't seen: the frames on its screen, and
 * the seconds that its page worked for them.
 */
async function scrollPast(kind: Feed.PictureKind, place: string) {
  const window = await bench.open()
  const device = await window.page.context().newCDPSession(window.page)
  await window.page.setViewportSize({ width: 390, height: 844 })
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await device.send('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async () => {
    const { metrics } = await device.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0
  }
  const address = `http://localhost:${(host.address() as AddressInfo).port}/${place}`
  const feed = '/tests/support/picture_feed.tsx'
  await window.use<typeof Feed, void, readonly [string, Feed.PictureKind]>(
    feed,
    ({ show }, about) => show(...about),
    [address, kind],
  )
  const before = await worked()
  const frames = await window.use<typeof Feed, number>(feed, ({ scroll }) => scroll(4000))
  const work = (await worked()) - before
  await window.page.close()
  return { frames, work }
}

test('a feed of new pictures scrolls as it would with the plain ones of the browser', {
  timeout: 300_000,
}, async () => {
  const sum = { app: { frames: 0, work: 0 }, plain: { frames: 0, work: 0 } }
  for (let round = 0; round < 4; round++) {
    for (const kind of ['plain', 'app'] as const) {
      const { frames, work } = await scrollPast(kind, `${kind}-${round}`)
      sum[kind].frames += frames
      sum[kind].work += work
    }
  }
  const frames = sum.app.frames / sum.plain.frames
  const work = sum.app.work / sum.plain.work
  console.log(
    `while new pictures pass, beside plain ones: ${frames.toFixed(2)} of the frames, ${work.toFixed(2)} times the work`,
  )
  // Storing each at once and fading it in would make it 1.8.
  expect(work).toBeLessThan(1.6)
})
