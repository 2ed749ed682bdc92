import { Turns } from '../../../src/lib_base/util/turns'
import { here, type NearPage } from './near_page'

/** In a browser each page has the app's modules for itself. So nobody waits for a turn behind another page's work. */
export function useNearTurns(): void {
  const { run } = Turns.prototype
  const ofPages = new WeakMap<NearPage, WeakMap<Turns, Turns>>()
  Turns.prototype.run = function <T>(this: Turns, work: () => T | Promise<T>): Promise<T> {
    const page = here.getStore()
    if (!page) return run.call(this, work) as Promise<T>
    const own = ofPages.get(page) ?? new WeakMap<Turns, Turns>()
    ofPages.set(page, own)
    const turns = own.get(this) ?? new Turns()
    own.set(this, turns)
    return run.call(turns, work) as Promise<T>
  }
}
