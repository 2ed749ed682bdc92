import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { installFromDebian, isDebian, isRoot } from './debian.mjs'
import { folderBeside, moveFolder } from './folder_beside.mjs'

/** Firefox; WebKit, with a screen and what records and plays there; a Chinese font. */
const packages = [
  'firefox-esr',
  'webkit2gtk-driver',
  'xvfb',
  'gstreamer1.0-libav',
  'gstreamer1.0-plugins-bad',
  'fonts-noto-cjk',
]

/** Installs the browsers that people have besides today's Chromium, or says why that can't be. */
export function installOtherBrowsers() {
  if (!isDebian() || process.arch !== 'x64')
    giveUp('Other browsers than today’s Chromium are tested on Debian only, with an x64 processor.')
  const isMissing = (name) => !/^Status: .* installed$/m.test(spawnSync('dpkg', ['-s', name]).stdout)
  const missing = packages.filter(isMissing)
  if (missing.length === 0) return
  if (!isRoot())
    giveUp(`The other browsers have to be installed by root: apt-get install ${missing.join(' ')}`)
  console.log(`Installing ${missing.join(', ')}…`)
  installFromDebian(missing)
}

function giveUp(reason) {
  console.error(reason)
  process.exit(1)
}

/** A Chromium of that number, such as 107: fetched once and then kept. */
export function oldChromium(version) {
  const folder = `.test/chromium${version}`
  // Whoever starts it may be in another folder.
  const program = resolve(folder, 'chromium')
  if (existsSync(program)) return program
  console.log(`Fetching Chromium ${version}…`)
  const fresh = folderBeside(folder)
  execFileSync('npm', ['pack', `@sparticuz/chromium@${version}.0.0`, '--silent', '--pack-destination', fresh])
  const archive = join(fresh, readdirSync(fresh)[0])
  execFileSync('tar', ['xzf', archive, '-C', fresh])
  const unpack = (name) => brotliDecompressSync(readFileSync(join(fresh, 'package/bin', name)))
  writeFileSync(join(fresh, 'chromium'), unpack('chromium.br'), { mode: 0o755 })
  // Without this one, which draws, pages may stand still from the start.
  execFileSync('tar', ['x', '-C', fresh], { input: unpack('swiftshader.tar.br') })
  for (const name of [archive, join(fresh, 'package')]) rmSync(name, { recursive: true })
  moveFolder(fresh, folder)
  return program
}
