/** Small texts that outlive the process. Nothing secret goes in here. */
export interface Preferences {
  get(key: string): string | undefined
  /** Throws when the text can't be stored. */
  set(key: string, value: string): void
  remove(key: string): void
}

export const browserPreferences: Preferences = {
  get: (key) => localStorage.getItem(key) ?? undefined,
  set: (key, value) => localStorage.setItem(key, value),
  remove: (key) => localStorage.removeItem(key),
}

export function memoryPreferences(entries: Readonly<Record<string, string>> = {}): Preferences {
  const map = new Map(Object.entries(entries))
  return {
    get: (key) => map.get(key),
    set: (key, value) => void map.set(key, value),
    remove: (key) => void map.delete(key),
  }
}
