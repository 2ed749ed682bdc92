import { committed, openDatabase, openedWhenNeeded, resultOf } from '../indexed_db/database'
import { memorySecureStore, type SecureStore } from './secure_store'

interface Sealed {
  readonly iv: Uint8Array<ArrayBuffer>
  readonly text: ArrayBuffer
}

/** Secrets in IndexedDB, encrypted with a key that the browser never hands out. */
class DatabaseSecureStore implements SecureStore {
  constructor(
    private readonly database: IDBDatabase,
    private readonly key: CryptoKey,
  ) {}

  async read(name: string): Promise<string | undefined> {
    const sealed: Sealed | undefined = await resultOf(this.#secrets('readonly').get(name))
    if (!sealed) return undefined
    try {
      return new TextDecoder().decode(
        await crypto.subtle.decrypt(cipher(name, sealed.iv), this.key, sealed.text),
      )
    } catch {
      // What can't be opened any more is as good as gone.
      return undefined
    }
  }

  async write(name: string, value: string): Promise<void> {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const text = await crypto.subtle.encrypt(cipher(name, iv), this.key, new TextEncoder().encode(value))
    const secrets = this.#secrets('readwrite')
    secrets.put({ iv, text } satisfies Sealed, name)
    await committed(secrets.transaction)
  }

  async delete(name: string): Promise<void> {
    const secrets = this.#secrets('readwrite')
    secrets.delete(name)
    await committed(secrets.transaction)
  }

  #secrets(mode: IDBTransactionMode): IDBObjectStore {
    return this.database.transaction('secrets', mode).objectStore('secrets')
  }
}

/** The name is sealed with the text, so that one secret can't be passed off as another. */
const cipher = (name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(name),
})

async function open(): Promise<SecureStore> {
  try {
    const database = await openDatabase('secure_store', 1, (created) => {
      created.createObjectStore('keys')
      created.createObjectStore('secrets')
    })
    const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    // Of two windows that start together, the first to get here decides the key.
    const keys = database.transaction('keys', 'readwrite').objectStore('keys')
    const known: unknown = await resultOf(keys.get('key'))
    const key = known instanceof CryptoKey ? known : fresh
    // A damaged key opens nothing any more, and nothing new could be kept with it.
    if (key !== known) keys.put(key, 'key')
    await committed(keys.transaction)
    return new DatabaseSecureStore(database, key)
  } catch {
    // Never in the clear: without encryption or storage, secrets last as long as the window.
    return memorySecureStore()
  }
}

const use = openedWhenNeeded(open)

/** Opens it ahead of its first use, which then needn't wait. */
export const openSecureStore = (): Promise<void> => use(async () => {})

/** The app's secrets on this device. */
export const secureStore: SecureStore = {
  read: (name) => use((store) => store.read(name)),
  write: (name, value) => use((store) => store.write(name, value)),
  delete: (name) => use((store) => store.delete(name)),
}
