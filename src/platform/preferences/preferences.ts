/** Small texts that outlive the process. Nothing secret goes in here. */
export interface Preferences {
  get(key: string): string | undefined
  /** Throws when the text can't be stored. */
  set(key: string, value: string): void
  remove(key: string): void
}

export function memoryPreferences(entries: Readonly<Record<string, string>> = {}): Preferences {
  const map = new Map(Object.entries(entries))
  return {
    get: (key) => map.get(key),
    set: (key, value) => void map.set(key, value),
    remove: (key) => void map.delete(key),
  }
}

/** A browser may forbid storage altogether; the texts then last as long as the window. */
function open(): Preferences {
  try {
    const storage = window.localStorage
    return {
      get: (key) => storage.getItem(key) ?? undefined,
      set: (key, value) => storage.setItem(key, value),
      remove: (key) => storage.removeItem(key),
    }
  } catch {
    return memoryPreferences()
  }
}

export const browserPreferences: Preferences = open()
