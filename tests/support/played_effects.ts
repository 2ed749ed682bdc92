import type { Page } from 'playwright-core'
import { expect } from 'vitest'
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

    /** Waits until so many have come, and nothing plays any more. One too many is a fault. */
    async play(phone: Page, count: number): Promise<void> {
      const played = () => (window as unknown as { played: Set<Element> }).played.size
      await expect.poll(() => phone.evaluate(played)).toBeGreaterThanOrEqual(count)
      await phone.waitForSelector(overlay, { state: 'detached' })
      expect(await phone.evaluate(played)).toBe(count)
    },
  }
}
