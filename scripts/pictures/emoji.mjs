import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const name = '@lobehub/fluent-emoji-3d'
const version = '1.1.0'
const home = join(tmpdir(), `${name.replace('/', '-')}-${version}`)

/** A three-dimensional emoji as a data address, by its code points: "1f3ae". They are fetched when first needed. */
export function emoji(code) {
  if (!existsSync(join(home, 'node_modules'))) {
    mkdirSync(home, { recursive: true })
    const words = ['install', '--prefix', home, '--no-audit', '--no-fund', `${name}@${version}`]
    execFileSync('npm', words, { stdio: 'inherit', shell: process.platform === 'win32' })
  }
  const file = join(home, 'node_modules', name, 'assets', `${code}.webp`)
  return `data:image/webp;base64,${readFileSync(file, 'base64')}`
}
