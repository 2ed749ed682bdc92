import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll } from 'vitest'

/** A running app with a back end of its own, and phones that open it. */
export interface Town {
  /** Another person's phone: 'a' opens localhost, any other name its own address with a sign-in of its own. */
  phone(name?: string): Promise<Page>
  readonly port: number
  /** What the back end printed, such as SMS codes. */
  readonly printed: readonly string[]
  // biome-ignore lint/suspicious/noExplicitAny: the built back end has no types
  readonly sandbox: any
}

let nextPort = 20_000 + (process.pid % 10_000) * 4

/** Call at the top of a journey's file. */
export function useTown(): Town {
  const printed: string[] = []
  const contexts: BrowserContext[] = []
  let browser: Browser
  let running: { sandbox: unknown; close(): void }
  const port = nextPort
  nextPort += 2
  beforeAll(async () => {
    // The path is computed, so that the bundler leaves the built file alone.
    const built = new URL('../../dist/sandbox/serve.mjs', import.meta.url).href
    const { serve } = await import(/* @vite-ignore */ built)
    running = await serve({ appFolder: 'dist/app', port, print: (line: string) => printed.push(line) })
    browser = await chromium.launch({
      executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
      args: [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        '--disable-background-networking',
      ],
    })
  })
  afterAll(async () => {
    for (const context of contexts) await context.close()
    await browser?.close()
    running?.close()
  })
  return {
    port,
    printed,
    get sandbox() {
      return running.sandbox
    },
    async phone(name = 'a') {
      const context = await browser.newContext({
        viewport: { width: 390, height: 844 },
        hasTouch: true,
        isMobile: true,
        deviceScaleFactor: 2,
        locale: 'zh-CN',
        timezoneId: 'Asia/Shanghai',
      })
      contexts.push(context)
      const page = await context.newPage()
      await page.goto(`http://${name === 'a' ? '' : `${name}.`}localhost:${port}/`)
      return page
    },
  }
}
