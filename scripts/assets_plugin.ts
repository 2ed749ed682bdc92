import { createHash } from 'node:crypto'
import { cpSync, existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const source = 'src/assets'

function hashOfAll(): string {
  const hash = createHash('sha256')
  const files = existsSync(source) ? (readdirSync(source, { recursive: true }) as string[]) : []
  for (const file of files.sort()) {
    const path = join(source, file)
    if (statSync(path).isFile()) hash.update(`${file}\0`).update(readFileSync(path))
  }
  return hash.digest('hex').slice(0, 8)
}

let folder = ''

/**
 * The app finds its own files by name while it runs (`assetUrl`), so the whole folder goes into the build as it is,
 * below a hash of its contents: they can be cached for ever, and an update never shows an old picture.
 */
export const assets: Plugin = {
  name: 'assets',
  apply: (config) => !config.build?.ssr,
  config(_, { command }) {
    folder = command === 'build' ? `assets/${hashOfAll()}` : source
    return { define: { 'import.meta.env.VITE_ASSETS': JSON.stringify(`/${folder}`) } }
  },
  writeBundle({ dir }) {
    if (dir && existsSync(source)) cpSync(source, join(dir, folder), { recursive: true })
  },
}
