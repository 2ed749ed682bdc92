import type { Request } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { buildApp } from '../scripts/build_app.mjs'
import { folderBeside } from '../scripts/folder_beside.mjs'
import { useTown } from './support/town'

// Without the tests' own modules, which cut the app's code otherwise.
const folder = folderBeside('dist/started')
beforeAll(() => buildApp(folder))
const town = useTown(folder)

const firstCards = '[data-key="home_recommend_grid_2"] > *'

interface Download {
  readonly from: number
  to: number
}

/** How many downloads stand one after another, each asked for when the one before was there. */
function chainOf(downloads: readonly Download[]): number {
  const lengths = new Map<Download, number>()
  for (const each of [...downloads].sort((a, b) => a.from - b.from)) {
    const before = [...lengths].filter(([{ to }]) => to <= each.from).map(([, length]) => length)
    lengths.set(each, 1 + Math.max(0, ...before))
  }
  return Math.max(0, ...lengths.values())
}

test('the way to the first cards of who is signed in', { timeout: 300_000 }, async () => {
  const phone = await town.resident()
  await phone.waitForSelector(firstCards)
  const device = await phone.context().newCDPSession(phone)
  await device.send('Network.enable')
  await device.send('Network.setCacheDisabled', { cacheDisabled: true })
  const start = async (latency: number, bytesPerSecond: number, slower: number) => {
    const line = { offline: false, latency, downloadThroughput: bytesPerSecond, uploadThroughput: -1 }
    await device.send('Network.emulateNetworkConditions', line)
    await device.send('Emulation.setCPUThrottlingRate', { rate: slower })
    const downloads = new Map<Request, Download>()
    const begin = Date.now()
    const asked = (request: Request) => {
      if (request.url().startsWith('http')) downloads.set(request, { from: Date.now(), to: Infinity })
    }
    const came = (request: Request) => {
      const download = downloads.get(request)
      if (download) download.to = Date.now()
    }
    phone.on('request', asked).on('requestfinished', came)
    await phone.reload({ waitUntil: 'commit' })
    await phone.waitForSelector(firstCards)
    phone.off('request', asked).off('requestfinished', came)
    const needed = [...downloads.values()].filter(({ to }) => to < Infinity)
    return { seconds: (Date.now() - begin) / 1000, count: needed.length, chain: chainOf(needed) }
  }
  const { count, chain } = await start(400, -1, 1)
  const { seconds } = await start(150, 200_000, 4)
  console.log(
    `first cards after ${count} downloads, ${chain} of them one after another;`,
    `${seconds.toFixed(1)} s on a slow phone and line`,
  )
  expect(chain).toBeLessThanOrEqual(5)
})
