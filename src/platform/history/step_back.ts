interface Navigation {
  readonly currentEntry: { readonly index: number } | null
  entries(): readonly { readonly key: string }[]
  traverseTo(key: string): { readonly committed: Promise<unknown>; readonly finished: Promise<unknown> }
}

/**
 * Takes the app back in the browser's history. A web page that moves by itself inside a frame adds entries of its
 * own, which counting would stumble over.
 */
export function stepBack(history: Pick<History, 'go'>, steps: number): void {
  const { navigation } = globalThis as { navigation?: Navigation }
  const target = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - steps]
  if (!navigation || !target) {
    history.go(-steps)
    return
  }
  const { committed, finished } = navigation.traverseTo(target.key)
  for (const end of [committed, finished]) end.catch(() => {})
}
