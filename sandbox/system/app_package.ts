import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { strToU8, type Zippable, zipSync } from 'fflate'

export interface AppPackage {
  readonly bytes: Uint8Array
  readonly md5: string
}

const builtApp = 'dist/app'

/** The installation package of a version: the built app, where there is one, with a note of what it is. */
export function makeAppPackage(versionName: string): AppPackage {
  const files: Zippable = { 'assets/version.json': strToU8(JSON.stringify({ versionName })) }
  for (const entry of existsSync(builtApp)
    ? readdirSync(builtApp, { recursive: true, withFileTypes: true })
    : []) {
    if (!entry.isFile()) continue
    const path = join(entry.parentPath, entry.name)
    files[`assets/www${path.slice(builtApp.length).replaceAll('\\', '/')}`] = readFileSync(path)
  }
  // The same app gives the same bytes, whenever it is asked for.
  const bytes = zipSync(files, { level: 1, mtime: '1980-01-01T00:00:00' })
  return { bytes, md5: createHash('md5').update(bytes).digest('hex') }
}
