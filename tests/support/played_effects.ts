import type { Page } from 'playwright-core'
import { at } from './find'

/** Counts the effects that play in an overlay, from the moment on at which a phone is noted. */
export function playedEffects(overlayKey: string) {
  const overlay = at(overlayKey)
  const effect = `${overlay} :is(canvas, video)`
  return {
    note: (phone: Page) =>
      phone.evaluate((effect) => {
        const played = new Set<Element>()
        const note = () => {
          for (const picture of document.querySelectorAll(effect)) played.add(picture)
        }
        new MutationObserver(note).observe(document.body, { childList: true, subtree: true })
        Object.assign(window, { played })
      }, effect),

    /** How many there were, once one has come and nothing plays any more. */
    async count(phone: Page): Promise<number> {
      await phone.waitForSelector(effect)
      await phone.waitForSelector(overlay, { state: 'detached' })
      return phone.evaluate(() => (window as unknown as { played: Set<Element> }).played.size)
    },
  }
}
