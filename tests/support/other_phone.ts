import { writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { onTestFinished } from 'vitest'
import { atRest } from './at_rest'
import { startFirefox, startWebKit, type WebDriver } from './web_driver'

const starts = { Firefox: startFirefox, WebKit: startWebKit }
type OtherBrowser = keyof typeof starts

/** Somebody's phone in a browser that playwright can't drive as people have it. */
export class OtherPhone {
  readonly #driver: WebDriver

  private constructor(driver: WebDriver) {
    this.#driver = driver
  }

  /** It goes when the test ends. After a failed one a picture shows what it showed. */
  static async open(browser: OtherBrowser, address: string): Promise<OtherPhone> {
    const driver = await starts[browser]()
    onTestFinished(async ({ task }) => {
      if (task.result?.state === 'fail') {
        const picture = `.test/${browser}.png`
        writeFileSync(picture, String(await driver.send('TakeScreenshot')), 'base64')
        console.error(`screenshot: ${picture}`)
      }
      await driver.close()
    })
    await driver.send('SetWindowRect', { x: 0, y: 0, width: 390, height: 900 })
    await driver.send('Navigate', { url: address })
    return new OtherPhone(driver)
  }

  back(): Promise<void> {
    return this.evaluate(() => history.back())
  }

  /** Runs a function in the page, which may take its time. */
  async evaluate<Result, Words extends readonly unknown[]>(
    work: (...words: Words) => Result | Promise<Result>,
    ...words: Words
  ): Promise<Result> {
    const script = `const [words, done] = arguments
      Promise.resolve().then(() => (${work})(...words)).then((value) => done({ value }), (error) => done({ error: String(error) }))`
    const answer = await this.#driver.send('ExecuteAsyncScript', { script, args: [words] })
    const { value, error } = answer as { value: Result; error?: string }
    if (error) throw new Error(error)
    return value
  }

  /** Waits for a view that can be seen and used; with that text, where one is given. */
  see(selector: string, text = ''): Promise<void> {
    return this.#soon(`see ${selector} ${text}`, () => this.#find(selector, text))
  }

  tap(selector: string, text = ''): Promise<void> {
    return this.#soon(`tap ${selector} ${text}`, async () => {
      await this.#driver.send('ElementClick', { id: await this.#find(selector, text) })
    })
  }

  async fill(selector: string, text: string): Promise<void> {
    await this.tap(selector)
    // What is typed takes the place of what stands there.
    await this.evaluate(() => (document.activeElement as HTMLInputElement).select())
    await this.#driver.send('ElementSendKeys', { id: await this.#find(selector), text })
  }

  /** Taps what asks for a photo, and chooses that one. The system's own picker, which no driver can use, stays closed. */
  async choose(opener: string, file: string): Promise<void> {
    await this.evaluate(() => {
      HTMLInputElement.prototype.click = () => {}
    })
    await this.tap(opener)
    await this.#soon('choose a photo', async () => {
      const field = await this.evaluate(() => document.querySelector('input[type=file]'))
      if (!field) throw new Error('nobody asks for one')
      await this.#driver.send('ElementSendKeys', { id: idOf(field), text: resolve(file) })
    })
  }

  async #find(selector: string, text = ''): Promise<string> {
    await atRest(this)
    const view = await this.evaluate(findView, selector, text)
    if (!view) throw new Error('nothing like it is there')
    return idOf(view)
  }

  /** Until it succeeds: pages load and views move meanwhile. */
  async #soon(what: string, work: () => Promise<unknown>): Promise<void> {
    for (const end = Date.now() + 60_000; ; await wait(100)) {
      try {
        await work()
        return
      } catch (error) {
        if (Date.now() > end) throw new Error(`Can't ${what}: ${(error as Error).message}`)
      }
    }
  }
}

/** What stands for a view outside the page is an object with its number. */
const idOf = (view: object): string => Object.values(view)[0]

/** The first one that is where one can see and tap it. Runs in the page. */
const findView = (selector: string, text: string): Element | undefined =>
  [...document.querySelectorAll(selector)].find((view) => {
    const { left, top, width, height } = view.getBoundingClientRect()
    const hit = document.elementFromPoint(left + width / 2, top + height / 2)
    return (
      (view.textContent?.includes(text) || view.getAttribute('title') === text) &&
      view.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
      hit &&
      (view.contains(hit) || hit.contains(view))
    )
  })
