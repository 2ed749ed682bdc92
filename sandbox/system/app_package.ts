import { createCipheriv, createHash } from 'node:crypto'
import { strToU8, zipSync } from 'fflate'

export interface AppPackage {
  readonly bytes: Uint8Array
  readonly md5: string
}

const fillingBytes = 8 * 1024 * 1024

/** A version's installation package. No phone can run it, but it is as large as one, so its download can be watched. */
export function makeAppPackage(versionName: string): AppPackage {
  const cipher = createCipheriv('aes-128-ctr', Buffer.alloc(16), Buffer.alloc(16))
  const files = {
    'assets/version.json': strToU8(JSON.stringify({ versionName })),
    'assets/filling.bin': cipher.update(Buffer.alloc(fillingBytes)),
  }
  // The same version gives the same bytes, whenever it is asked for.
  const bytes = zipSync(files, { level: 0, mtime: '1980-01-01T00:00:00' })
  return { bytes, md5: createHash('md5').update(bytes).digest('hex') }
}
