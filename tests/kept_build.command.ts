/*
 * Checks when `keepBuild` runs its callback and when it hands out a folder that is there already.
 * Each test moves the process into a temporary directory of its own, laid out like a small
 * project, because the paths are relative. `isBuilt` turns a call into yes or no, and its argument
 * lets a test fail or change files in the middle of a build.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { keepBuild } from '../scripts/kept_build.mjs'

const here = process.cwd()
beforeEach(() => {
  process.chdir(mkdtempSync(`${tmpdir()}/kept-`))
  for (const folder of ['dist', 'node_modules', 'sandbox', 'src/page']) mkdirSync(folder, { recursive: true })
  writeFileSync('src/page/home.tsx', 'one')
})
afterEach(() => {
  vi.unstubAllEnvs()
  const folder = process.cwd()
  // The process leaves the folder before it is removed, as some systems refuse to delete a current
  // directory.
  process.chdir(here)
  rmSync(folder, { recursive: true })
})

/** Whether it was built anew; what happens meanwhile may end it. */
async function isBuilt(meanwhile = async () => {}): Promise<boolean> {
  let isBuilt = false
  await keepBuild('dist/app', async (folder) => {
    isBuilt = true
    mkdirSync(folder, { recursive: true })
    await meanwhile()
  })
  return isBuilt
}

test('a build stays until something that it is made from changes', async () => {
  expect(await isBuilt()).toBe(true)
  expect(await isBuilt()).toBe(false)
  writeFileSync('sandbox/serve.ts', 'not of the app')
  writeFileSync('start.log', 'nor this')
  expect(await isBuilt()).toBe(false)
  // The changes add up, and after each one the first call has to build and the second must not.
  const changes = [
    () => writeFileSync('src/page/home.tsx', 'two'),
    () => writeFileSync('src/page/new.tsx', ''),
    () => writeFileSync('.env.local', 'VITE_SERVICES=real'),
    () => writeFileSync('node_modules/.package-lock.json', '{}'),
    () => vi.stubEnv('VITE_SERVICES', 'real'),
  ]
  for (const change of changes) {
    change()
    expect([await isBuilt(), await isBuilt()], String(change)).toEqual([true, false])
  }
  vi.unstubAllEnvs()
  // Without the variable everything is as it was after the fourth change, and that build is still
  // there. Removing `new.tsx` next gives a combination that was never built.
  expect(await isBuilt()).toBe(false)
  rmSync('src/page/new.tsx')
  expect(await isBuilt()).toBe(true)
})

test('who uses an older build keeps it, and nobody gets half of one', async () => {
  const fill = async (folder: string) => writeFileSync(`${folder}/index.html`, '')
  const old = await keepBuild('dist/app', fill)
  writeFileSync('src/page/home.tsx', 'two')
  // Two calls at once have to end in the same folder, while the old one keeps its content.
  const [one, other] = await Promise.all([keepBuild('dist/app', fill), keepBuild('dist/app', fill)])
  expect(other).toBe(one)
  for (const folder of [old, one]) expect(readdirSync(folder)).toEqual(['index.html'])
})

test('what was cut off, or overtaken by a change, is built again', async () => {
  await isBuilt()
  writeFileSync('src/page/home.tsx', 'two')
  const cutOff = isBuilt(async () => {
    throw new Error('killed')
  })
  await expect(cutOff).rejects.toThrow('killed')
  let builds = 0
  const changeAndBack = async () => {
    // Only the first run touches the source, and it ends with the same text as before. The change
    // still counts, so one call runs the callback twice, and the next call finds a finished build:
    // `builds` is 2.
    if (++builds > 1) return
    // Files tell their time in steps of a few milliseconds.
    await new Promise((wait) => setTimeout(wait, 20))
    writeFileSync('src/page/home.tsx', 'three')
    writeFileSync('src/page/home.tsx', 'two')
  }
  expect([await isBuilt(changeAndBack), await isBuilt(), builds]).toEqual([true, false, 2])
})
