import { assetUrl } from '../../lib_base/util/asset_url'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { fileStore } from '../files/browser_file_store'
import type { FileStore } from '../files/file_store'
import { downloadFile } from '../http/download_file'
import type { VapCacheParams } from './vap_host'

const FOLDER = '/vap'
const LIMIT_BYTES = 200 * 1024 * 1024

/** The effect videos on this device. When they grow too many, the oldest go. */
export class VapFiles {
  readonly #loads = new SingleFlight<Blob, string>()

  constructor(
    private readonly files: FileStore = fileStore,
    private readonly download: (url: string) => Promise<Blob> = downloadFile,
    private readonly limitBytes = LIMIT_BYTES,
  ) {}

  /** From the device or, the first time, from its address. */
  load({ url, cacheKey }: VapCacheParams): Promise<Blob> {
    const path = pathOf(cacheKey)
    return this.#loads.run(async () => {
      const kept = await this.files.read(path)
      if (kept) return kept
      const address = url.trim()
      const file = await this.download(address.startsWith('assets/') ? assetUrl(address) : address)
      // A full disk doesn't keep the effect from playing.
      await this.#keep(path, file).catch(() => {})
      return file
    }, path)
  }

  /** The next load fetches it anew. */
  async forget({ cacheKey }: VapCacheParams): Promise<void> {
    await this.files.delete(pathOf(cacheKey)).catch(() => {})
  }

  async isCached({ cacheKey }: VapCacheParams): Promise<boolean> {
    return (await this.files.read(pathOf(cacheKey))) !== undefined
  }

  async #keep(path: string, file: Blob): Promise<void> {
    await this.files.write(path, file)
    const all = [...(await this.files.list(FOLDER))].sort((a, b) => a.modifiedAt - b.modifiedAt)
    let bytes = all.reduce((sum, { size }) => sum + size, 0)
    for (const { path: oldest, size } of all) {
      if (bytes <= this.limitBytes) break
      await this.files.delete(oldest)
      bytes -= size
    }
  }
}

const pathOf = (cacheKey: string) => `${FOLDER}/${encodeURIComponent(cacheKey)}.mp4`
