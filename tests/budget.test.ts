/*
 * Builds the app into a folder of its own and measures, zipped, how much code two starts need. The
 * first test adds up the scripts that were asked for; the second cuts the supply off at a limit
 * and sees whether the first cards still appear. Both begin with openAnew and set up their
 * listening or routing in its callback.
 */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { beforeAll, expect, test } from 'vitest'
import { buildApp } from '../scripts/build_app.mjs'
import { folderBeside } from '../scripts/folder_beside.mjs'
import { at } from './support/find'
import { openAnew } from './support/open_anew'
import { useTown } from './support/town'

const folder = folderBeside('dist/measured')
// Registered ahead of useTown, which is given the same folder, so the build comes before anything
// that the town sets up.
beforeAll(() => buildApp(folder))
const town = useTown(folder)

const sizeOf = (path: string) => gzipSync(readFileSync(folder + path)).length

test('the first screen needs at most 150 kB of scripts, zipped, the form that signs in 190 kB', async () => {
  const phone = await town.phone()
  // Older browsers take some files a second time, from their cache.
  const asked = new Set<string>()
  // Counts everything asked for so far, so the 190 kB for the form include those of the first
  // screen.
  const expectAtMost = (most: number) => {
    const sizes = [...asked]
      .filter((path) => /\.(js|wasm)$/.test(path))
      .map((path) => [path, sizeOf(path)] as const)
    // An empty list would stay below any limit and prove nothing.
    expect(sizes.length).toBeGreaterThan(0)
    const total = sizes.reduce((sum, [, size]) => sum + size, 0)
    expect(total, JSON.stringify(sizes, null, 1)).toBeLessThanOrEqual(most)
  }
  await openAnew(phone, () => phone.on('request', (request) => asked.add(new URL(request.url()).pathname)))
  await phone.waitForSelector(at('startup_page'))
  expectAtMost(150_000)

  await phone.getByRole('button', { name: '同意', exact: true }).tap()
  await phone.tap(at('auth_mobile_login_button'))
  await phone.tap(at('auth_agreement_confirm'))
  await phone.waitForSelector(at('mobile_login_mobile_input'))
  expectAtMost(190_000)
})

test('the first cards of who is signed in need at most 180 kB of code, zipped', async () => {
  const phone = await town.resident()
  let left = 180_000
  const withinLimit = new Set<string>()
  await openAnew(phone, () =>
    // Code beyond the limit never arrives. Older browsers take the rest a second time, from their cache.
    phone.route(/\.(js|css)$/, async (route) => {
      const { pathname } = new URL(route.request().url())
      // A file is paid for once. The one that goes over the limit leaves the rest below zero, and
      // nothing new gets in after it: with 10,000 left, a file of 12,000 makes it -2,000, and even
      // a tiny one is then held back.
      if (!withinLimit.has(pathname)) left -= sizeOf(pathname)
      if (left >= 0) withinLimit.add(pathname)
      if (withinLimit.has(pathname)) await route.continue()
    }),
  )
  // Files held back are never answered, so this wait succeeds only if the cards can do without
  // them.
  await phone.waitForSelector(`${at('home_recommend_grid_2')} > *`)
})
