/*
 * All windows of the app share these texts, and the app must be right in each of them:
 *
 *   the signed-in user   UserStore writes one at a time (`inTurnWithWindows`); the other windows follow
 *   calls                the window that messages come to passes signals on to the one with the call
 *   messaging            only one window has the connection (ImTurn): the one that its user turned to last
 *   kept pictures        one window at a time looks after them (image_keeper_worker.ts)
 *
 * Everything else is read when it is needed, and the last one to write wins.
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

/** What a browser can't store, because it forbids that or is full, lasts as long as the window. */
function open(): Preferences {
  const unstored = memoryPreferences()
  try {
    const storage = window.localStorage
    return {
      get: (key) => unstored.get(key) ?? storage.getItem(key) ?? undefined,
      set(key, value) {
        unstored.remove(key)
        try {
          storage.setItem(key, value)
        } catch {
          // The next start is better off without it than with an outdated one.
          storage.removeItem(key)
          unstored.set(key, value)
        }
      },
      remove(key) {
        unstored.remove(key)
        storage.removeItem(key)
      },
      onChangeElsewhere: (key, listener) =>
        window.addEventListener('storage', (event) => event.key === key && listener()),
    }
  } catch {
    return unstored
  }
}

export const browserPreferences: Preferences = open()

/** Runs the work while no other window of the app does what has the same name. Over plain http a browser can't tell. */
export const inTurnWithWindows = <T>(name: string, work: () => Promise<T>): Promise<T> => {
  const { locks } = globalThis.navigator ?? {}
  return locks ? locks.request(name, work) : work()
}
