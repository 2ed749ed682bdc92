import { PlatformError } from '../platform_error'

export interface StoredFile {
  readonly path: string
  /** In bytes. */
  readonly size: number
  /** Milliseconds since the epoch. */
  readonly modifiedAt: number
}

/**
 * The app's own files: a path such as "/x_log/today.log" names a blob. Directories exist by having files in them.
 * A blob that was read stays as it was, whatever happens to its file later.
 */
export interface FileStore {
  read(path: string): Promise<Blob | undefined>
  write(path: string, content: Blob | string): Promise<void>
  /** Costs no more for a long file than for a short one. */
  append(path: string, text: string): Promise<void>
  delete(path: string): Promise<void>
  /** The files below a directory, however deep, in order of their paths. */
  list(directory: string): Promise<readonly StoredFile[]>
}

/** Files in here are deleted a day after they were written. */
export const temporaryDirectory = '/tmp'

/**
 * The one form of a path: a leading slash and plain segments. Parts of a path may come from outside, so one that
 * leads upwards is refused.
 */
export function normalizePath(path: string): string {
  const segments = path.split('/').filter((segment) => segment !== '' && segment !== '.')
  if (segments.length === 0 || segments.includes('..')) throw new PlatformError('notAPath', path)
  return `/${segments.join('/')}`
}

export function memoryFileStore(now: () => number = Date.now): FileStore {
  const files = new Map<string, { blob: Blob; modifiedAt: number }>()
  const set = (path: string, blob: Blob) => void files.set(path, { blob, modifiedAt: now() })
  return {
    async read(path) {
      return files.get(normalizePath(path))?.blob
    },
    async write(path, content) {
      set(normalizePath(path), content instanceof Blob ? content : new Blob([content]))
    },
    async append(path, text) {
      const name = normalizePath(path)
      set(name, new Blob([files.get(name)?.blob ?? '', text]))
    },
    async delete(path) {
      files.delete(normalizePath(path))
    },
    async list(directory) {
      const start = `${normalizePath(directory)}/`
      return [...files]
        .filter(([path]) => path.startsWith(start))
        .map(([path, { blob, modifiedAt }]) => ({ path, size: blob.size, modifiedAt }))
        .sort((a, b) => (a.path < b.path ? -1 : 1))
    },
  }
}
