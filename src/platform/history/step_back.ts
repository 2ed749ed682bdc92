interface Navigation {
  readonly currentEntry: { readonly index: number } | null
  entries(): readonly { readonly key: string }[]
  traverseTo(key: string): { readonly committed: Promise<unknown>; readonly finished: Promise<unknown> }
}

/**
 * Takes the app back in the browser's history. A web page that moves by itself inside a frame adds entries of its
 * own, which counting would stumble over. False when no entry of the app lies behind: a reload in the middle of a
 * step can lose one, and counting on would leave the app.
 */
export function stepBack(history: Pick<History, 'go'>, steps: number): boolean {
  const { navigation } = globalThis as { navigation?: Navigation }
  if (!navigation) {
    history.go(-steps)
    return true
  }
  const here = navigation.currentEntry?.index ?? 0
  const target = navigation.entries()[Math.max(0, here - steps)]
  if (here === 0 || !target) return false
  const { committed, finished } = navigation.traverseTo(target.key)
  for (const end of [committed, finished]) end.catch(() => {})
  return true
}
