import { mkdirSync } from 'node:fs'
import type { Page } from 'playwright-core'

/** Takes a picture of what a phone shows, at each of the widths, and prints where it lies. */
export async function look(phone: Page, name: string, widths: readonly number[] = [390]): Promise<void> {
  mkdirSync('.test', { recursive: true })
  for (const width of widths) {
    await phone.setViewportSize({ width, height: 844 })
    // What moves in has arrived by then.
    await phone.waitForTimeout(500)
    await phone.waitForFunction(() => [...document.images].every((image) => image.complete))
    const path = `.test/${name}-${width}.png`
    await phone.screenshot({ path })
    process.stdout.write(`${path}\n`)
  }
}
