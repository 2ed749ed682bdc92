import { zipEntries } from './zip_entries'
import type { ZipEntry } from './zip_files'

self.onmessage = async ({ data }: MessageEvent<readonly ZipEntry[]>) => {
  self.postMessage(await zipEntries(data).catch(String))
}
