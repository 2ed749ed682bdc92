/** IndexedDB with promises. A transaction ends as soon as it is waited on anything but its own requests. */

/** A browser that is busy closing the page before can leave a request without an answer. */
const askAgainMs = 3000

export function openDatabase(
  name: string,
  version: number,
  upgrade: (database: IDBDatabase, oldVersion: number) => void,
): Promise<IDBDatabase> {
  return new Promise((done, fail) => {
    let isOpen = false
    let timer: ReturnType<typeof setTimeout> | undefined
    const ask = () => {
      timer = setTimeout(ask, askAgainMs)
      const request = indexedDB.open(name, version)
      request.onupgradeneeded = (event) => upgrade(request.result, event.oldVersion)
      request.onerror = () => {
        clearTimeout(timer)
        fail(request.error)
      }
      request.onsuccess = () => {
        clearTimeout(timer)
        // Lets a window with a newer app change the database.
        request.result.onversionchange = () => request.result.close()
        if (isOpen) request.result.close()
        isOpen = true
        done(request.result)
      }
    }
    ask()
  })
}

export function resultOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((done, fail) => {
    request.onsuccess = () => done(request.result)
    request.onerror = () => fail(request.error)
  })
}

/** Settles when everything the transaction did is stored, or none of it. */
export function committed(transaction: IDBTransaction): Promise<void> {
  return new Promise((done, fail) => {
    transaction.oncomplete = () => done()
    transaction.onabort = () => fail(transaction.error ?? new Error('the transaction was aborted'))
  })
}
