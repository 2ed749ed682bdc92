/** `Promise.all` that lets the others come to their end before it fails. */
export async function allEnded<const Running extends readonly unknown[]>(running: Running) {
  await Promise.allSettled(running)
  return Promise.all(running)
}

/**
 * Does the same with each item, so many at a time, and gives the results in the items' order. When one fails the others
 * are still done.
 */
export async function mapTogether<Item, Result>(
  items: readonly Item[],
  atOnce: number,
  work: (item: Item, index: number) => Promise<Result>,
): Promise<readonly Result[]> {
  const results: Result[] = []
  const rest = items.entries()
  const takeOn = async () => {
    for (const [index, item] of rest) results[index] = await work(item, index)
  }
  await allEnded(Array.from({ length: Math.min(atOnce, items.length) }, takeOn))
  return results
}
