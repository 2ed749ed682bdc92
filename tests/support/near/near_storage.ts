import { IDBCursor, IDBDatabase, IDBFactory, IDBIndex, IDBKeyRange, IDBObjectStore } from 'fake-indexeddb'
import { fileStore } from '../../../src/platform/files/browser_file_store'
import { type FileStore, memoryFileStore } from '../../../src/platform/files/file_store'
import { here } from './near_page'

/** How long each step of a phone's IndexedDB takes, and how many of them are to be done now. */
export const storage = { stepMs: 0, stepsNow: 0 }

/** Gives this process the files and the IndexedDB of whichever phone's page asks. */
export function useNearStorage(after: (ms: number, run: () => void) => void): void {
  const filesOfNobody = memoryFileStore()
  const files = () => here.getStore()?.phone.files ?? filesOfNobody
  Object.assign(fileStore, {
    read: (path) => files().read(path),
    write: (path, content) => files().write(path, content),
    append: (path, text) => files().append(path, text),
    delete: (path) => files().delete(path),
    list: (directory) => files().list(directory),
  } satisfies FileStore)

  const ofNobody = new IDBFactory()
  Object.assign(globalThis, { IDBCursor, IDBDatabase, IDBIndex, IDBKeyRange, IDBObjectStore })
  Object.defineProperty(globalThis, 'indexedDB', {
    configurable: true,
    get: () => here.getStore()?.phone.databases ?? ofNobody,
  })

  // The fake takes its steps with this.
  const next = globalThis.setImmediate
  const stepLater = (run: (...words: unknown[]) => void, ...words: unknown[]) => {
    const page = here.getStore()
    if (!page) return next(run, ...words)
    const step = () => {
      storage.stepsNow++
      next(() => {
        storage.stepsNow--
        page.run(() => run(...words))
      })
    }
    if (storage.stepMs === 0) step()
    else after(storage.stepMs, step)
    return undefined
  }
  Object.assign(globalThis, { setImmediate: stepLater })

  const { put } = IDBObjectStore.prototype
  IDBObjectStore.prototype.put = function (...words) {
    const request = put.apply(this, words)
    const page = here.getStore()
    if (page && page.refusedWrites > 0) {
      page.refusedWrites--
      // As a browser does it: the request is taken, and the transaction breaks off.
      request.addEventListener('success', () => this.transaction.abort())
    }
    return request
  }
  const { transaction } = IDBDatabase.prototype
  IDBDatabase.prototype.transaction = function (...words) {
    if (here.getStore()?.isGone) throw new DOMException('the page has gone', 'InvalidStateError')
    return transaction.apply(this, words)
  }
}
