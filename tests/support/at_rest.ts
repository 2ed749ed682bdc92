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
    const moves = () =>
      [...document.querySelectorAll('[data-route], [data-moves], [data-moves] > *')]
        .flatMap((view) => view.getAnimations())
        // Older browsers list what has ended below another page for good, and never tell of its end.
        .some(
          ({ effect, playState }) =>
            playState !== 'finished' && effect?.getComputedTiming().endTime !== Infinity,
        )
    // A pager doesn't snap while it goes by itself.
    const turns = () => document.querySelector('[style*="scroll-snap-type: none"]') !== null
    // What follows from an end begins with the next frames.
    for (let still = 0; still < 3; still++) {
      await frame()
      if (moves() || turns()) still = -1
    }
  })
