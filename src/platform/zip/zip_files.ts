import { PlatformError } from '../platform_error'

export interface ZipEntry {
  readonly name: string
  readonly content: Blob
  /** Milliseconds since the epoch. */
  readonly modifiedAt: number
}

export type ZipFiles = (entries: readonly ZipEntry[]) => Promise<Blob>

/** Packs in a worker of its own, so that the page goes on meanwhile. */
export const zipFiles: ZipFiles = (entries) => {
  const worker = new Worker(new URL('./zip_worker.ts', import.meta.url), { type: 'module' })
  return new Promise<Blob>((done, fail) => {
    worker.onmessage = ({ data }) =>
      data instanceof Blob ? done(data) : fail(new PlatformError('notPacked', data))
    worker.onerror = (event) => fail(new PlatformError('notPacked', event.message))
    worker.postMessage(entries)
  }).finally(() => worker.terminate())
}
