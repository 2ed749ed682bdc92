import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { installFromDebian, isDebian, isRoot } from './debian.mjs'

// The shell without a window first: it needs half the processor time.
const names = [
  'chromium-headless-shell',
  'chrome-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'chrome.exe',
]
const elsewhere = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Google\\Chrome\\Application\\chrome.exe',
]

/** The Chromium that the tests drive: the one CHROMIUM names, else one on this machine, else a new one. */
export async function findChromium() {
  const named = process.env.CHROMIUM
  if (named) {
    if (!existsSync(named)) throw new Error(`CHROMIUM names no file: ${named}`)
    return named
  }
  return (await installed()) ?? (await install())
}

async function installed() {
  const { chromium } = await import('playwright-core')
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = folders.flatMap((folder) => names.map((name) => join(folder, name)))
  return [...places, ...elsewhere, chromium.executablePath()].find((path) => path && existsSync(path))
}

async function install() {
  console.log('Installing Chromium for the tests…')
  if (isDebian() && isRoot()) installFromDebian(['chromium-headless-shell', 'fonts-noto-cjk'])
  else
    execFileSync('npx', ['playwright-core', 'install', 'chromium'], {
      stdio: ['ignore', 'ignore', 'inherit'],
      shell: process.platform === 'win32',
    })
  const found = await installed()
  if (!found) throw new Error('No Chromium was found or could be installed. Set CHROMIUM to its path.')
  return found
}
