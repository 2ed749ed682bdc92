import { mkdirSync } from 'node:fs'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, inject } from 'vitest'
import type { Sandbox } from '../../sandbox/core/sandbox'
import { builtApp, serve } from '../../sandbox/serve'

/** A running app with a back end of its own, and phones that open it. */
export interface Town {
  /**
   * A new phone with the app open. The name is whose it is: it becomes the address, such as b.localhost. A phone
   * that a test opened goes when the test ends; one from `beforeAll` stays. The port is that of its own line.
   */
  phone(name?: string, port?: number): Promise<Page>
  readonly port: number
  /** The back end itself, to arrange what a journey starts from: `town.sandbox.service(Accounts)`. */
  readonly sandbox: Sandbox
  /** Waits for a line that the back end prints, such as an SMS code, and gives what the pattern's groups caught. */
  printed(pattern: RegExp): Promise<readonly string[]>
  /** Errors in a page's console fail the test, but for those it expects. */
  expectErrors(pattern: RegExp): void
}

interface Phone {
  readonly name: string
  readonly context: BrowserContext
}

/** Call at the top of a journey's file. The folder is that of the built app. */
export function useTown(folder?: string): Town {
  const lines: string[] = []
  const errors: string[] = []
  let expected: RegExp[] = []
  let phones: Phone[] = []
  let older = 0
  let aheadMs = 0
  let browser: Browser
  let running: Awaited<ReturnType<typeof serve>>

  beforeAll(async () => {
    running = await serve({
      app: builtApp(folder ?? inject('app')),
      print: (line) => lines.push(line),
      now: () => Date.now() + aheadMs,
    })
    browser = await chromium.connect(inject('browser'))
  })
  beforeEach(() => {
    older = phones.length
    expected = []
  })
  afterEach(async ({ task }) => {
    const faults = errors.splice(0).filter((error) => !expected.some((pattern) => pattern.test(error)))
    if (faults.length > 0 || task.result?.state === 'fail') {
      await picture(phones, task.name)
      // A second try may ask for an SMS code again.
      aheadMs += 61_000
    }
    const [kept, gone] = [phones.slice(0, older), phones.slice(older)]
    phones = kept
    await Promise.all(gone.map(({ context }) => context.close()))
    if (faults.length > 0) throw new Error(`The page reported errors:\n${faults.join('\n')}`)
  })
  afterAll(async () => {
    await browser?.close()
    running?.close()
  })

  return {
    get port() {
      return running.port
    },
    get sandbox() {
      return running.sandbox
    },
    async phone(name = 'a', port = running.port) {
      const context = await browser.newContext({
        viewport: { width: 390, height: 844 },
        hasTouch: true,
        isMobile: true,
        deviceScaleFactor: 2,
        locale: 'zh-CN',
        timezoneId: 'Asia/Shanghai',
      })
      phones.push({ name, context })
      context.setDefaultTimeout(60_000)
      context.on('weberror', (error) => errors.push(`${name}: ${error.error().stack}`))
      context.on('console', (message) => {
        if (message.type() === 'error') errors.push(`${name}: ${message.text()} (${message.location().url})`)
      })
      const page = await context.newPage()
      await page.goto(`http://${name === 'a' ? '' : `${name}.`}localhost:${port}/`)
      return page
    },
    async printed(pattern) {
      for (const end = Date.now() + 5_000; Date.now() < end; ) {
        const at = lines.findIndex((line) => pattern.test(line))
        // A line is given once, so that a second code isn't mistaken for the first.
        if (at >= 0) return pattern.exec(lines.splice(at, 1)[0] ?? '')?.slice(1) ?? []
        await new Promise((wait) => setTimeout(wait, 20))
      }
      throw new Error(`The back end printed no line like ${pattern}. It printed:\n${lines.join('\n')}`)
    },
    expectErrors(pattern) {
      expected.push(pattern)
    },
  }
}

/** Shows afterwards what the phones showed when a test failed. */
async function picture(phones: readonly Phone[], test: string): Promise<void> {
  mkdirSync('.test', { recursive: true })
  for (const { name, context } of phones) {
    for (const [at, page] of context.pages().entries()) {
      const path = `.test/${test.replace(/[^\p{L}\p{N}]+/gu, '_')}-${name}${at || ''}.png`
      await page.screenshot({ path, timeout: 5_000 }).then(
        () => console.error(`screenshot: ${path}`),
        () => {},
      )
    }
  }
}
