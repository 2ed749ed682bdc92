/**
 * The app's own files: a path such as "/x_log/today.log" names a blob. Directories exist by having files in them.
 */
export interface FileStore {
  read(path: string): Promise<Blob | undefined>
  write(path: string, content: Blob | string): Promise<void>
  append(path: string, text: string): Promise<void>
  delete(path: string): Promise<void>
  /** The files below a directory, by full path, in order of their names. */
  list(
    directory: string,
  ): Promise<readonly { readonly path: string; readonly size: number; readonly modifiedAt: number }[]>
}

export function memoryFileStore(now: () => number = Date.now): FileStore {
  const files = new Map<string, { blob: Blob; modifiedAt: number }>()
  const write = async (path: string, content: Blob | string) =>
    void files.set(path, { blob: content instanceof Blob ? content : new Blob([content]), modifiedAt: now() })
  return {
    write,
    read: async (path) => files.get(path)?.blob,
    append: (path, text) => write(path, new Blob([files.get(path)?.blob ?? '', text])),
    delete: async (path) => void files.delete(path),
    list: async (directory) =>
      [...files]
        .filter(([path]) => path.startsWith(`${directory}/`))
        .map(([path, { blob, modifiedAt }]) => ({ path, size: blob.size, modifiedAt }))
        .sort((a, b) => (a.path < b.path ? -1 : 1)),
  }
}
