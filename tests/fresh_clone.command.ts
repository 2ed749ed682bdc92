import { spawn } from 'node:child_process'
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { chromium } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFailed, test, vi } from 'vitest'
import { findChromium } from '../scripts/chromium.mjs'
import { onTop } from './support/find'
import { signIn } from './support/sign_in'

/** What somebody has who is new here, once the packages are installed. */
const clone = mkdtempSync(join(tmpdir(), 'clone-'))
const ownThings = ['node_modules', 'dist', '.git', '.sandbox', '.test']

beforeAll(() => {
  cpSync('.', clone, { recursive: true, filter: (path) => !ownThings.includes(path) })
  symlinkSync(resolve('node_modules'), join(clone, 'node_modules'), 'junction')
})
afterAll(() => rmSync(clone, { recursive: true, force: true }))

/** Types a command into a terminal of its own. */
function type(command: string, settings: NodeJS.ProcessEnv = {}) {
  const { NODE_ENV: _, ...env } = process.env
  const terminal = spawn('node', ['tests/support/terminal.mjs', ...command.split(' ')], {
    cwd: clone,
    env: { ...env, ...settings },
  })
  let output = ''
  for (const stream of [terminal.stdout, terminal.stderr]) {
    stream.setEncoding('utf8').on('data', (text) => {
      output += text
    })
  }
  onTestFailed(() => console.error(output))
  const ended = new Promise<number | null>((done) => terminal.once('close', done))
  return {
    ended,
    printed: async (pattern: RegExp) =>
      (await vi.waitUntil(() => pattern.exec(output), { timeout: 120_000 })).slice(1),
    /** Tells what is printed after it. */
    async pressCtrlC(): Promise<string> {
      const before = output.length
      terminal.stdin.end()
      await ended
      return output.slice(before)
    },
  }
}

// On Windows no process can press Ctrl-C for another.
const testCtrlC = test.skipIf(process.platform === 'win32')

testCtrlC.concurrent('npm start lets a person in with the code from the terminal, until Ctrl-C', async () => {
  const terminal = type('npm start', { PORT: '18080', TOWN: 'quiet' })
  const [address = ''] = await terminal.printed(/第一个人 +(\S+)/)
  const browser = await chromium.launch({ executablePath: await findChromium() })
  try {
    const phone = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true })
    phone.setDefaultTimeout(60_000)
    await phone.goto(address)
    await signIn(terminal, phone, '13800000001')
    await phone.waitForSelector(onTop('/home'))
    expect((await terminal.pressCtrlC()).trim()).toBe('')
  } finally {
    await browser.close()
  }
  await expect(fetch(address)).rejects.toThrow()
  // What it was about to write is written.
  expect(readdirSync(join(clone, '.sandbox'))).not.toContain('world.db-wal')
})

test.concurrent('npm run build leaves an app for the given back end', async () => {
  const origin = 'https://api.example.com'
  expect(await type(`npm run build -- ${origin}`).ended).toBe(0)
  const app = join(clone, 'dist/app')
  const scripts = readdirSync(join(app, 'assets')).filter((name) => name.endsWith('.js'))
  expect(readdirSync(app)).toContain('index.html')
  expect(readFileSync(join(app, 'licences.md'), 'utf8')).toMatch(/preact.*Permission is hereby granted/s)
  expect(scripts.some((name) => readFileSync(join(app, 'assets', name), 'utf8').includes(origin))).toBe(true)
})
