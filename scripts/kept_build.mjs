import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** All else that lies here may change the app: sources, pictures, settings, and how it is built. */
const notOfTheApp = ['.git', '.sandbox', '.test', 'dist', 'node_modules', 'sandbox', 'tests']
const packages = 'node_modules/.package-lock.json'
/** Tells what a build was made from. It comes last, so that half a build never passes for a whole one. */
const mark = 'made_from'

/** Builds into a folder unless what lies there was made from the same things; `more` names what else the build takes. */
export async function keepBuild(folder, build, more = []) {
  const made = () => {
    const ofTheApp = readdirSync('.').filter((name) => !notOfTheApp.includes(name))
    return fingerprint([...ofTheApp, packages, ...more])
  }
  const madeFrom = made()
  const note = join(folder, mark)
  if (existsSync(note) && readFileSync(note, 'utf8') === madeFrom) return
  rmSync(note, { force: true })
  await build(folder)
  // What changed meanwhile may be in it or not.
  if (made() === madeFrom) writeFileSync(note, madeFrom)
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
