/**
 * How often a room has changed. Undefined for what the back end hasn't counted, such as a change that so far only
 * this phone shows.
 */
export function readSessionRevision(revision: string): number | undefined {
  const text = revision.trim()
  return /^\d+$/.test(text) ? Number(text) : undefined
}

/** Two that can't be compared are as good as each other. */
export function isOlderRevision(revision: string, than: string): boolean {
  const [one, other] = [readSessionRevision(revision), readSessionRevision(than)]
  return one !== undefined && other !== undefined && one < other
}

const localMark = '_local_'

/** For a change that so far only this phone shows. It is no number, as the back end hasn't counted it. */
export const localRevision = (before: string, micros: number): string =>
  `${before.trim() || 'local'}${localMark}${micros}`

export const isLocalRevision = (revision: string): boolean => revision.includes(localMark)
