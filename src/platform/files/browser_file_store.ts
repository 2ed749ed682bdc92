import { committed, openDatabase, openedWhenNeeded, resultOf } from '../indexed_db/database'
import {
  type FileStore,
  memoryFileStore,
  normalizePath,
  type StoredFile,
  temporaryDirectory,
} from './file_store'

const DAY_MS = 24 * 60 * 60 * 1000

/** A file is one part or, when texts were appended, several in the order of their numbers. */
interface Part {
  readonly path: string
  /** Undefined where the browser refuses to keep a blob: its bytes stand apart, so that a list needn't read them. */
  readonly content: Blob | string | undefined
  readonly size: number
  readonly modifiedAt: number
}

/** Has its file's path for a key. */
interface Bytes {
  readonly bytes: ArrayBuffer
  readonly type: string
}

const partOf = (path: string, content: Blob | string): Part => ({
  path,
  content,
  size: content instanceof Blob ? content.size : new TextEncoder().encode(content).length,
  modifiedAt: Date.now(),
})

/** Everything below a directory, and nothing of "/ab" below "/a". */
const below = (directory: string) => IDBKeyRange.bound(`${directory}/`, `${directory}0`, false, true)

/**
 * Files in IndexedDB. Each change is one transaction, so two windows can write to one file and neither loses a
 * line. Its blobs are snapshots, unlike the browser's own file system, where a file that changes spoils the
 * blobs and addresses made from it.
 */
class DatabaseFileStore implements FileStore {
  constructor(private readonly database: IDBDatabase) {}

  async read(path: string): Promise<Blob | undefined> {
    const name = normalizePath(path)
    const store = this.#parts('readonly')
    const parts: Part[] = await resultOf(store.index('path').getAll(name))
    const [first] = parts
    if (parts.length === 1 && first?.content instanceof Blob) return first.content
    const isApart = first !== undefined && first.content === undefined
    const apart: Bytes | undefined = isApart ? await resultOf(store.get(name)) : undefined
    const contents = parts.map(({ content }) => content ?? apart?.bytes ?? '')
    return first && new Blob(contents, { type: apart?.type })
  }

  async write(path: string, content: Blob | string): Promise<void> {
    const name = normalizePath(path)
    if (!(content instanceof Blob)) return this.#replace(name, partOf(name, content))
    // Private windows of older Chromium can't read a picked file back, but a blob of it.
    const part = partOf(name, new Blob([content], { type: content.type }))
    try {
      await this.#replace(name, part)
    } catch (error) {
      if (error instanceof DOMException && error.name === 'QuotaExceededError') throw error
      // Private windows of Safari keep no blobs.
      const bytes = { bytes: await content.arrayBuffer(), type: content.type }
      await this.#replace(name, { ...part, content: undefined }, bytes)
    }
  }

  async append(path: string, text: string): Promise<void> {
    const parts = this.#parts('readwrite')
    parts.add(partOf(normalizePath(path), text))
    await committed(parts.transaction)
  }

  async delete(path: string): Promise<void> {
    await this.#replace(normalizePath(path))
  }

  async list(directory: string): Promise<readonly StoredFile[]> {
    const parts: Part[] = await resultOf(
      this.#parts('readonly')
        .index('path')
        .getAll(below(normalizePath(directory))),
    )
    const files = new Map<string, StoredFile>()
    for (const { path, size, modifiedAt } of parts) {
      files.set(path, { path, size: (files.get(path)?.size ?? 0) + size, modifiedAt })
    }
    return [...files.values()]
  }

  async #replace(path: string, part?: Part, bytes?: Bytes): Promise<void> {
    const parts = this.#parts('readwrite')
    // Before all else: where this is refused, nothing changes.
    const added = part && parts.add(part)
    const keys = parts.index('path').getAllKeys(path)
    keys.onsuccess = () => {
      for (const key of keys.result) if (key !== added?.result) parts.delete(key)
    }
    if (bytes) parts.put(bytes, path)
    else parts.delete(path)
    await committed(parts.transaction)
  }

  #parts(mode: IDBTransactionMode): IDBObjectStore {
    return this.database.transaction('parts', mode).objectStore('parts')
  }
}

async function open(name: string): Promise<FileStore> {
  try {
    const database = await openDatabase(name, 1, (created) =>
      created.createObjectStore('parts', { autoIncrement: true }).createIndex('path', 'path'),
    )
    const store = new DatabaseFileStore(database)
    deleteOld(store).catch(() => {})
    return store
  } catch {
    // A browser may forbid storage. The files then last as long as the window.
    return memoryFileStore()
  }
}

async function deleteOld(store: FileStore): Promise<void> {
  const files = await store.list(temporaryDirectory)
  const old = files.filter((file) => file.modifiedAt < Date.now() - DAY_MS)
  for (const { path } of old) await store.delete(path)
}

/** Files in a database of their own. */
function storeNamed(name: string): FileStore {
  const use = openedWhenNeeded(() => open(name))
  return {
    read: (path) => use((store) => store.read(path)),
    write: (path, content) => use((store) => store.write(path, content)),
    append: (path, text) => use((store) => store.append(path, text)),
    delete: (path) => use((store) => store.delete(path)),
    list: (directory) => use((store) => store.list(directory)),
  }
}

/** The app's files on this device. */
export const fileStore = storeNamed('files')

/** Pictures of the network. Apart from the others, which would wait behind a page full of them. */
export const pictureStore = storeNamed('pictures')

/** An address that views can show or play. It holds on to the file until it is released. */
export interface FileUrl {
  readonly src: string
  release(): void
}

/** Undefined when there is no such file. */
export async function openUrl(path: string, files: FileStore = fileStore): Promise<FileUrl | undefined> {
  const blob = await files.read(path)
  if (!blob) return undefined
  const src = URL.createObjectURL(blob)
  return { src, release: () => URL.revokeObjectURL(src) }
}
