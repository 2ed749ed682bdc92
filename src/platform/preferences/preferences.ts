import { LastingPreferences } from './lasting_preferences'
import { browserChanges } from './latest_changes'

/*
 * All windows of the app share these texts, and the app must be right in each of them:
 *
 *   the signed-in user   UserStore writes one at a time (`inTurnWithWindows`); the other windows follow
 *   calls                the window that messages come to passes signals on to the one with the call
 *   messaging            only one window has the connection (ImTurn): the one that its user turned to last
 *   kept pictures        one window at a time looks after them (image_keeper_worker.ts)
 *
 * Everything else is read when it is needed, and the last one to write wins. `LastingPreferences` sees to it that this
 * is so, too, when the phone ends the app right afterwards.
 */

/** Small texts that outlive the process. Nothing secret goes in here. */
export interface Preferences {
  get(key: string): string | undefined
  /** Throws when the text can't be stored. */
  set(key: string, value: string): void
  remove(key: string): void
  /** Calls it whenever another window of the app has stored or removed that text. */
  onChangeElsewhere(key: string, listener: () => void): void
}

export function memoryPreferences(entries: Readonly<Record<string, string>> = {}): Preferences {
  const map = new Map(Object.entries(entries))
  return {
    get: (key) => map.get(key),
    set: (key, value) => void map.set(key, value),
    remove: (key) => void map.delete(key),
    onChangeElsewhere() {},
  }
}

function open(): LastingPreferences | undefined {
  try {
    return new LastingPreferences(window.localStorage, browserChanges)
  } catch {
    // A browser may forbid storage. The texts then last as long as the window.
    return undefined
  }
}

const lasting = open()

export const browserPreferences: Preferences = lasting ?? memoryPreferences()

/** Brings back what a browser that was killed had not written yet. The start waits for it before it reads any text. */
export const restorePreferences = async (): Promise<void> => lasting?.restore()

/** Runs the work while no other window of the app does what has the same name. Over plain http a browser can't tell. */
export const inTurnWithWindows = <T>(name: string, work: () => Promise<T>): Promise<T> => {
  const { locks } = globalThis.navigator ?? {}
  return locks ? locks.request(name, work) : work()
}
