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

/** The frames that a slow phone gets in four seconds of scrolling past pictures that it hasn't seen. */
async function framesOf(kind: Feed.PictureKind, place: string): Promise<number> {
  const window = await bench.open()
  const device = await window.page.context().newCDPSession(window.page)
  await window.page.setViewportSize({ width: 390, height: 844 })
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const address = `http://localhost:${(host.address() as AddressInfo).port}/${place}`
  const frames = await window.use<typeof Feed, number, readonly [string, Feed.PictureKind]>(
    '/tests/support/picture_feed.tsx',
    async (feed, about) => {
      feed.show(...about)
      return feed.scroll(4000)
    },
    [address, kind],
  )
  await window.page.close()
  return frames
}

test('a feed of new pictures scrolls as it would with the plain ones of the browser', {
  timeout: 300_000,
}, async () => {
  const frames = { app: 0, plain: 0 }
  for (let round = 0; round < 4; round++) {
    frames.plain += await framesOf('plain', `plain-${round}`)
    frames.app += await framesOf('app', `app-${round}`)
  }
  const share = frames.app / frames.plain
  console.log(`frames while new pictures pass, beside plain ones: ${share.toFixed(2)}`)
  expect(share).toBeGreaterThan(0.6)
})
