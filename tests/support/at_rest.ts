interface Phone {
  evaluate(work: () => Promise<void>): Promise<void>
}

/**
 * Waits until pages, dialogs, sheets and what turns at a tap are in their places. What has just come up takes no touch
 * before that, and playwright, which scrolls to what it taps, would turn the rest back.
 */
export const atRest = (phone: Phone): Promise<void> =>
  phone.evaluate(async () => {
    const frame = () => new Promise((done) => requestAnimationFrame(done))
    const moving = () =>
      [...document.querySelectorAll('[data-route], [data-moves], [data-moves] > *')]
        .flatMap((view) => view.getAnimations())
        .filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    // A pager doesn't snap while it goes by itself.
    const turns = () => document.querySelector('[style*="scroll-snap-type: none"]') !== null
    do {
      await Promise.allSettled(moving().map(({ finished }) => finished))
      // What follows from that begins with the next frames.
      await frame()
      await frame()
    } while (moving().length > 0 || turns())
  })
