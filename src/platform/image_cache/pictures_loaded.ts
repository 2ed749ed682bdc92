const pauseMs = 200
const patienceMs = 10_000

/**
 * Settles when every picture that the page has asked for is there or has failed. What nobody sees yet waits for that, so
 * that it doesn't share a slow line with them.
 */
export async function picturesLoaded(): Promise<void> {
  const end = performance.now() + patienceMs
  // The first pause is for those that are drawn in this moment.
  do await new Promise((wait) => setTimeout(wait, pauseMs))
  while (performance.now() < end && [...document.images].some(isAwaited))
}

/** One without an address is still being looked for on the device. */
const isAwaited = (image: HTMLImageElement) => !image.complete || !image.hasAttribute('src')
