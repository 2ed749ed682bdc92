import { type Zippable, zipSync } from 'fflate'
import type { ZipFiles } from './zip_files'

/** The format knows no earlier day; a phone with a wrong clock does. */
const earliest = Date.UTC(1980, 0, 2)

/** Keeps whoever calls it busy until the archive is there. */
export const zipEntries: ZipFiles = async (entries) => {
  const files: Zippable = {}
  for (const { name, content, modifiedAt } of entries) {
    files[name] = [new Uint8Array(await content.arrayBuffer()), { mtime: Math.max(modifiedAt, earliest) }]
  }
  return new Blob([zipSync(files)], { type: 'application/zip' })
}
