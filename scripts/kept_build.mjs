import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, utimesSync } from 'node:fs'
import { join } from 'node:path'
import { folderBeside, moveFolder } from './folder_beside.mjs'

/** All else that lies here may change the app: sources, pictures, settings, and how it is built. */
const notOfTheApp = ['.git', '.sandbox', '.test', 'dist', 'node_modules', 'sandbox', 'tests']
/** Somebody may keep what a command prints in such files. They aren't part of the app. */
const texts = /\.(log|md|txt)$/
const packages = 'node_modules/.package-lock.json'

/**
 * Gives a folder with the build of what lies here now, and makes that unless it is there; `more` names what else the
 * build takes. Its name tells what it was made from, so that whoever uses an older one keeps that.
 */
export async function keepBuild(folder, build, more = [], triesLeft = 2) {
  const made = () => {
    const ofTheApp = readdirSync('.').filter((name) => !notOfTheApp.includes(name) && !texts.test(name))
    return fingerprint([...ofTheApp, packages, ...more])
  }
  const madeFrom = made()
  const kept = `${folder}.${madeFrom}`
  if (!existsSync(kept)) {
    const fresh = folderBeside(folder)
    await build(fresh)
    // The build may have what changed meanwhile or not. Where something changes all the time, that must do.
    if (made() !== madeFrom) return triesLeft > 0 ? keepBuild(folder, build, more, triesLeft - 1) : fresh
    moveFolder(fresh, kept)
  }
  const now = new Date()
  utimesSync(kept, now, now)
  return kept
}

function fingerprint(paths) {
  const hash = createHash('sha256')
  const settings = Object.entries(process.env).filter(([name]) => /^(VITE_|NODE_ENV$)/.test(name))
  hash.update(JSON.stringify(settings))
  const add = (path) => {
    // An editor's lock may be a link to nothing.
    const stats = statSync(path, { throwIfNoEntry: false })
    if (stats?.isDirectory()) for (const name of readdirSync(path).sort()) add(join(path, name))
    // The time too: a file may change and change back while it is built.
    if (stats?.isFile()) hash.update(`\0${path} ${stats.size} ${stats.ctimeMs}\0`).update(readFileSync(path))
  }
  for (const path of paths) add(path)
  return hash.digest('hex')
}
