import { PlatformError } from '../platform_error'

/** IndexedDB with promises. A transaction ends as soon as it is waited on anything but its own requests. */

/** A browser with damaged storage may never answer. The app starts without it then. */
const patienceMs = 10_000

export function openDatabase(
  name: string,
  version: number,
  upgrade: (database: IDBDatabase, oldVersion: number) => void,
): Promise<IDBDatabase> {
  return new Promise((done, fail) => {
    const request = indexedDB.open(name, version)
    const timer = setTimeout(() => {
      request.onsuccess = () => request.result.close()
      fail(new PlatformError('databaseSilent'))
    }, patienceMs)
    request.onupgradeneeded = (event) => upgrade(request.result, event.oldVersion)
    request.onerror = () => {
      clearTimeout(timer)
      fail(request.error)
    }
    request.onsuccess = () => {
      clearTimeout(timer)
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

/** What stands on a database: opened when first needed, and again after the browser has closed it. */
export function openedWhenNeeded<Store>(open: () => Promise<Store>) {
  let opened: Promise<Store> | undefined
  return async <T>(work: (store: Store) => Promise<T>): Promise<T> => {
    opened ??= open()
    const current = opened
    try {
      return await work(await current)
    } catch (error) {
      // The browser had closed the database, so nothing has been done yet.
      if (!(error instanceof DOMException && error.name === 'InvalidStateError')) throw error
      if (opened === current) opened = open()
      return work(await opened)
    }
  }
}
