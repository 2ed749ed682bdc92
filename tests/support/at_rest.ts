import type { Page } from 'playwright-core'

/** Waits until pages, dialogs and sheets are in their places. What has just come up takes no touch before that. */
export const atRest = (phone: Page): Promise<void> =>
  phone.evaluate(async () => {
    const frame = () => new Promise((done) => requestAnimationFrame(done))
    const moving = () =>
      [...document.querySelectorAll('[data-route], [data-moves], [data-moves] > *')]
        .flatMap((view) => view.getAnimations())
        .filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    do {
      await Promise.allSettled(moving().map(({ finished }) => finished))
      // What follows from that begins with the next frames.
      await frame()
      await frame()
    } while (moving().length > 0)
  })
