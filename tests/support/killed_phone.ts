import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium, type Page } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { phoneKind } from './town'

/** A phone that ends the app by itself, as phones do, and has at the next start what was on its disk by then. */
export class KilledPhone {
  readonly #folder = mkdtempSync(join(tmpdir(), 'phone-'))
  #context: BrowserContext | undefined

  /** It goes when the test ends. */
  constructor(private readonly address: string) {
    onTestFinished(async () => {
      await this.#context?.close()
      rmSync(this.#folder, { recursive: true, force: true })
    })
  }

  /** Opens the app, in a browser of its own. */
  async start(): Promise<Page> {
    const options = { ...phoneKind, executablePath: process.env.CHROMIUM }
    this.#context = await chromium.launchPersistentContext(this.#folder, options)
    this.#context.setDefaultTimeout(60_000)
    const [page = await this.#context.newPage()] = this.#context.pages()
    await page.goto(this.address)
    return page
  }

  /** Lets the browser write everything first. */
  async close(): Promise<void> {
    await this.#context?.close()
  }

  async kill(): Promise<void> {
    const browser = this.#context?.browser()
    const session = await browser?.newBrowserCDPSession()
    const { processInfo = [] } = (await session?.send('SystemInfo.getProcessInfo')) ?? {}
    const isGone = new Promise((done) => browser?.once('disconnected', done))
    for (const { id } of processInfo) process.kill(id, 'SIGKILL')
    await isGone
  }
}
