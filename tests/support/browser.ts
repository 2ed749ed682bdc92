import { type Browser, type BrowserContext, type BrowserContextOptions, chromium } from 'playwright-core'
import { afterAll } from 'vitest'

let opened: Promise<Browser> | undefined

/** The files that a process runs one after another share its browser. */
async function openBrowser(): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM,
    // Where no language is set, it would find no file in a folder with a Chinese name.
    env: { ...process.env, LC_ALL: 'C.UTF-8' },
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--disable-background-networking',
    ],
  })
  // After a crash the next test has a new one.
  browser.once('disconnected', () => {
    opened = undefined
  })
  return browser
}

/** Call at the top of a file. Gives what opens a new person's browser; all of them close after the file's tests. */
export function useBrowser(): (options?: BrowserContextOptions) => Promise<BrowserContext> {
  afterAll(async () => {
    const contexts = (await opened)?.contexts() ?? []
    await Promise.all(contexts.map((context) => context.close()))
  })
  return async (options) => {
    opened ??= openBrowser()
    const context = await (await opened).newContext(options)
    context.setDefaultTimeout(60_000)
    return context
  }
}

/** Whether a Chromium before that one is at work, for what such a browser does whatever the app tries. */
export const isBefore = (version: number, context: BrowserContext) =>
  Number.parseInt(context.browser()?.version() ?? '', 10) < version
