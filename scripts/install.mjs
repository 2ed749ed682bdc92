import { spawn } from 'node:child_process'
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
} from 'node:fs'
import { join } from 'node:path'

const home = 'node_modules'
/** npm writes it last: it tells what is installed in full. */
const list = '.package-lock.json'
const asidePrefix = '.new-'

/** Installs the packages that the lock file names, unless they are there. */
export async function installPackages() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`需要 Node.js 20.19 或更新的版本，现在是 ${process.versions.node}。`)
    process.exit(1)
  }
  if (isInstalled()) return
  console.log('正在安装依赖包……')
  mkdirSync(home, { recursive: true })
  // Aside, so that what works stays until the new packages are there, whole.
  const aside = mkdtempSync(join(home, asidePrefix))
  for (const file of ['package.json', 'package-lock.json']) copyFileSync(file, join(aside, file))
  const outcome = await runNpm(aside)
  // Somebody else may have installed them meanwhile.
  if (outcome === 'done' && !isInstalled()) replacePackages(aside)
  // What a killed installation left goes too.
  const isLeft = (name) => (outcome === 'done' ? name.startsWith(asidePrefix) : join(home, name) === aside)
  for (const name of readdirSync(home).filter(isLeft))
    rmSync(join(home, name), { recursive: true, force: true, maxRetries: 5 })
  if (outcome === 'stopped') process.exit(130)
  if (isInstalled()) return
  if (!existsSync(join(home, list))) {
    console.error('\n  依赖包没有装好，请检查网络后重试。\n')
    process.exit(1)
  }
  console.warn('\n  新的依赖包没有装好，先用已有的。\n')
}

function isInstalled() {
  if (!existsSync(join(home, list))) return false
  const [wanted, present] = ['package-lock.json', join(home, list)].map(
    (file) => JSON.parse(readFileSync(file, 'utf8')).packages,
  )
  // Optional ones are for other systems.
  return Object.entries(wanted).every(
    ([path, { integrity, optional }]) =>
      path === '' || (present[path] ? present[path].integrity === integrity : optional),
  )
}

/** Waits for npm even when it is told to stop. */
function runNpm(folder) {
  const options = [
    '--no-audit',
    '--no-fund',
    '--prefer-offline',
    '--fetch-retry-mintimeout=1000',
    '--fetch-retry-maxtimeout=5000',
  ]
  return new Promise((done) => {
    let isStopped = false
    const npm = spawn('npm', ['ci', ...options], {
      cwd: folder,
      stdio: 'inherit',
      shell: process.platform === 'win32',
    })
    const stop = (signal) => {
      isStopped = true
      npm.kill(signal)
    }
    const signals = ['SIGINT', 'SIGTERM', 'SIGHUP']
    for (const signal of signals) process.on(signal, stop)
    npm.once('error', () => done('failed'))
    npm.once('close', (code) => {
      for (const signal of signals) process.off(signal, stop)
      done(isStopped ? 'stopped' : code === 0 ? 'done' : 'failed')
    })
  })
}

/** The list goes first and comes last, so that half a change is never taken for a whole one. */
function replacePackages(aside) {
  const old = join(aside, 'old')
  const fresh = join(aside, home)
  mkdirSync(old)
  rmSync(join(home, list), { force: true })
  for (const name of readdirSync(home))
    if (!name.startsWith(asidePrefix)) renameSync(join(home, name), join(old, name))
  for (const name of readdirSync(fresh)) if (name !== list) renameSync(join(fresh, name), join(home, name))
  renameSync(join(fresh, list), join(home, list))
}
