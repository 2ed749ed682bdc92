import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { beforeAll, expect, test } from 'vitest'
import { buildApp } from '../scripts/build_app.mjs'
import { useTown } from './support/town'

const folder = 'dist/measured'
beforeAll(() => buildApp(folder))
const town = useTown(folder)

test('the first screen needs at most 150 kB of scripts, zipped', async () => {
  const phone = await town.phone()
  const asked: string[] = []
  phone.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await phone.reload()
  await phone.waitForSelector('[data-key=startup_page]')

  const sizes = asked
    .filter((path) => /\.(js|wasm)$/.test(path))
    .map((path) => [path, gzipSync(readFileSync(folder + path)).length] as const)
  expect(sizes.length).toBeGreaterThan(0)
  const total = sizes.reduce((sum, [, size]) => sum + size, 0)
  expect(total, JSON.stringify(sizes, null, 1)).toBeLessThanOrEqual(150_000)
})
