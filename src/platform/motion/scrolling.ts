/** A pause this long ends a scroll. */
const pauseMs = 200

let scrolledAt: number | undefined

/** Whether something on the screen moves under a finger. Then every frame counts. */
export function isScrolling(): boolean {
  if (scrolledAt === undefined) {
    scrolledAt = Number.NEGATIVE_INFINITY
    const follow = () => {
      scrolledAt = performance.now()
    }
    addEventListener('scroll', follow, { capture: true, passive: true })
  }
  return performance.now() - scrolledAt < pauseMs
}

export async function scrollingEnded(): Promise<void> {
  while (isScrolling()) await new Promise((wait) => setTimeout(wait, pauseMs))
}
