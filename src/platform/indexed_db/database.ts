import { PlatformError } from '../platform_error'

/** IndexedDB with promises. A transaction ends as soon as it is waited on anything but its own requests. */

export function openDatabase(
  name: string,
  version: number,
  upgrade: (database: IDBDatabase, oldVersion: number) => void,
): Promise<IDBDatabase> {
  return new Promise((done, fail) => {
    const request = indexedDB.open(name, version)
    request.onupgradeneeded = (event) => upgrade(request.result, event.oldVersion)
    request.onerror = () => fail(request.error)
    request.onsuccess = () => {
      // Lets a window with a newer app change the database.
      request.result.onversionchange = () => request.result.close()
      done(request.result)
    }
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
    transaction.onabort = () => fail(transaction.error ?? new PlatformError('transactionAborted'))
  })
}
