import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { setTimeout as wait } from 'node:timers/promises'
import { freePort } from '../../scripts/free_port.mjs'
import { Marionette } from './marionette'

type Values = Readonly<Record<string, unknown>>

/** The commands in use, by their names in Firefox, with their paths over HTTP. */
const paths = {
  SetWindowRect: () => 'window/rect',
  Navigate: () => 'url',
  ExecuteAsyncScript: () => 'execute/async',
  ElementClick: ({ id }: Values) => `element/${id}/click`,
  ElementSendKeys: ({ id }: Values) => `element/${id}/value`,
  TakeScreenshot: () => 'screenshot',
}

/** A browser that does what the W3C's WebDriver lays down. */
export interface WebDriver {
  send(command: keyof typeof paths, values?: Values): Promise<unknown>
  close(): Promise<void>
}

export async function startFirefox(): Promise<WebDriver> {
  const profile = mkdtempSync(join(tmpdir(), 'firefox-'))
  const settings = {
    'marionette.port': 0,
    'media.autoplay.default': 0,
    'media.navigator.permission.disabled': true,
    'media.navigator.streams.fake': true,
  }
  const lines = Object.entries(settings).map(([name, value]) => `user_pref("${name}", ${value});`)
  writeFileSync(join(profile, 'user.js'), lines.join('\n'))
  const browser = start('firefox-esr', ['--headless', '--marionette', '--no-remote', '--profile', profile])
  const portFile = join(profile, 'MarionetteActivePort')
  const port = await soon(() => existsSync(portFile) && Number(readFileSync(portFile, 'utf8')))
  const marionette = new Marionette(port)
  await marionette.send('WebDriver:NewSession', {})
  return {
    send: async (command, values = {}) =>
      ((await marionette.send(`WebDriver:${command}`, values)) as Values | undefined)?.value,
    async close() {
      await browser.end()
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
    },
  }
}

/** On a screen that nobody sees: it can't do without one. */
export async function startWebKit(): Promise<WebDriver> {
  const screen = start('Xvfb', ['-displayfd', '3', '-screen', '0', '800x1000x24'])
  const [display] = await once(screen.child.stdio[3] as Readable, 'data')
  const port = await freePort()
  const driver = start('WebKitWebDriver', [`--port=${port}`], {
    DISPLAY: `:${String(display).trim()}`,
    LIBGL_ALWAYS_SOFTWARE: '1',
  })
  const ask = async (method: string, path: string, values?: Values) => {
    const response = await fetch(`http://127.0.0.1:${port}/${path}`, {
      method,
      body: values && JSON.stringify(values),
    })
    const { value } = (await response.json()) as { value: Values }
    if (!response.ok) throw new Error(`${value.error}: ${value.message}`)
    return value
  }
  await soon(() => ask('GET', 'status'))
  const args = ['--automation', '--enable-media-stream=true', '--enable-mock-capture-devices=true']
  const options = { 'webkitgtk:browserOptions': { args } }
  const { sessionId } = await ask('POST', 'session', { capabilities: { alwaysMatch: options } })
  return {
    send: (command, values = {}) => {
      const path = `session/${sessionId}/${paths[command](values)}`
      return command === 'TakeScreenshot' ? ask('GET', path) : ask('POST', path, values)
    },
    async close() {
      await ask('DELETE', `session/${sessionId}`)
      await driver.end()
      await screen.end()
    },
  }
}

/** Starts a program that goes with this process at the latest. */
function start(program: string, words: readonly string[], env = {}) {
  const child = spawn(program, words, {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    env: { ...process.env, ...env },
  })
  const kill = () => child.kill()
  process.once('exit', kill)
  const ended = once(child, 'exit')
  return {
    child,
    async end() {
      kill()
      await ended
      process.off('exit', kill)
    },
  }
}

/** What a program gives as soon as it has started. */
async function soon<Result>(get: () => Result | Promise<Result>): Promise<Exclude<Awaited<Result>, false>> {
  for (const end = Date.now() + 60_000; ; await wait(50)) {
    const result = await Promise.resolve()
      .then(get)
      .catch((error) => {
        if (Date.now() > end) throw error
      })
    if (result) return result as Exclude<Awaited<Result>, false>
  }
}
