interface Navigation {
  readonly currentEntry: { readonly index: number } | null
  entries(): readonly { readonly key: string }[]
  traverseTo(key: string): { readonly committed: Promise<unknown>; readonly finished: Promise<unknown> }
}

/**
 * Takes the app back in the browser's history. A web page that moves by itself inside a frame adds entries of its
 * own, which counting would stumble over. A reload in the middle of a step can lose an entry, which the browser may
 * still list for a moment: then the app stays where it is, and `onLost` is called.
 */
export function stepBack(history: Pick<History, 'go'>, steps: number, onLost: () => void): void {
  const { navigation } = globalThis as { navigation?: Navigation }
  if (!navigation) {
    history.go(-steps)
    return
  }
  const here = navigation.currentEntry?.index ?? 0
  const target = navigation.entries()[Math.max(0, here - steps)]
  if (here === 0 || !target) {
    onLost()
    return
  }
  const { committed, finished } = navigation.traverseTo(target.key)
  finished.catch(() => {})
  committed.catch((error: unknown) => {
    // Anything else means that a key press has come first, and tells where it led.
    if (error instanceof Error && error.name === 'InvalidStateError') onLost()
  })
}
