import { pictureStore } from '../files/browser_file_store'
import { ImageIndex, imageDirectory, type ShownPicture } from './image_index'

async function openIndex(): Promise<ImageIndex> {
  // The database engine would warn of a kind of storage that isn't used here.
  Object.assign(globalThis, { sqlite3ApiConfig: { warn() {} } })
  const { default: initSqlite } = await import('@sqlite.org/sqlite-wasm')
  const sqlite = await initSqlite()
  const pool = await sqlite
    .installOpfsSAHPoolVfs({ name: 'image_cache', directory: '/image_cache' })
    .catch(() => undefined)
  // Without files for the database an index of this one run still holds the budgets.
  const index = new ImageIndex(pool ? new pool.OpfsSAHPoolDb('/index.db') : new sqlite.oo1.DB())
  // Windows that don't hold the index put pictures away too, and one may close before it tells of them.
  const known = new Set(index.paths)
  for (const file of await pictureStore.list(imageDirectory)) if (!known.has(file.path)) index.shown(file)
  return index
}

/**
 * Only one window can hold the index. The others wait here for their turn; what they show meanwhile is not lost. Over
 * plain http there are neither locks nor files for the database.
 */
const held = new Promise<ImageIndex>((done, fail) => {
  if (!isSecureContext) return done(openIndex())
  const hold = async () => {
    done(await openIndex())
    await new Promise(() => {})
  }
  navigator.locks.request('image_cache', hold).catch(fail)
})

async function note(pictures: readonly ShownPicture[]): Promise<void> {
  const index = await held
  for (const picture of pictures) index.shown(picture)
  for (const path of index.surplus) {
    await pictureStore.delete(path)
    index.remove(path)
  }
}

/** What fails, as with full storage, goes to the page, which has the log. */
self.onmessage = ({ data }: MessageEvent<readonly ShownPicture[]>) =>
  note(data).catch((error) => self.postMessage(String(error)))
