import { committed, openDatabase, openedWhenNeeded, resultOf } from '../indexed_db/database'

/** What was stored under a key, or removed when there is no text. Later changes have higher numbers. */
export interface Change {
  readonly key: string
  readonly number: number
  readonly text?: string
}

/** The last change of each key. */
export interface LatestChanges {
  /** Takes the place of the key's change before. */
  add(change: Change): Promise<void>
  /** Those with higher numbers, in their order. */
  after(number: number): Promise<readonly Change[]>
}

const use = openedWhenNeeded(() =>
  openDatabase('preferences', 1, (created) =>
    created.createObjectStore('changes', { keyPath: 'key' }).createIndex('number', 'number'),
  ),
)

/** In IndexedDB, which a browser writes at once. */
export const browserChanges: LatestChanges = {
  add: (change) =>
    use((database) => {
      // To outlive the browser's end is enough: nobody waits until the disk itself has it.
      const transaction = database.transaction('changes', 'readwrite', { durability: 'relaxed' })
      transaction.objectStore('changes').put(change)
      // The window may be closing.
      transaction.commit()
      return committed(transaction)
    }),
  after: (number) =>
    use((database) =>
      resultOf(
        database
          .transaction('changes')
          .objectStore('changes')
          .index('number')
          .getAll(IDBKeyRange.lowerBound(number, true)),
      ),
    ),
}
