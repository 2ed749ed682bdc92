import type { Lifetime } from './lifetime'
import { type Key, registry } from './registry'

interface Shared {
  readonly isAlive: boolean
}

const holders = new WeakMap<Shared, number>()
let opening = 0
let waiting: (() => void)[] = []

/**
 * The controller that several pages share on purpose: the first to ask makes it, and it closes with the last.
 * The registry finds it meanwhile.
 */
export function share<T extends Shared>(holder: Lifetime, key: Key<T>, create: () => T, tag = ''): T {
  const shared = registry.tryFind(key, tag) ?? registry.put(key, create(), tag)
  holders.set(shared, (holders.get(shared) ?? 0) + 1)
  holder.own(() => {
    const release = () => {
      const left = (holders.get(shared) ?? 0) - 1
      holders.set(shared, left)
      if (left > 0) return
      holders.delete(shared)
      registry.delete(key, tag)
    }
    if (opening === 0) release()
    else waiting.push(release)
  })
  return shared
}

/**
 * Says that a page is on its way in, until the result is called. It may take the place of one that closes now and
 * share its controller, so nothing shared ends meanwhile.
 */
export function pageComesIn(): () => void {
  opening++
  return () => {
    opening--
    if (opening > 0) return
    const ended = waiting
    waiting = []
    for (const release of ended) release()
  }
}
