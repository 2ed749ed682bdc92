import { randomUUID } from 'node:crypto'
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs'
import { basename, dirname, join } from 'node:path'

/** How old a folder gets: no build takes longer, and nobody uses an untouched one for longer. */
const hourMs = 3_600_000
const fresh = new Set()
process.once('exit', () => {
  for (const made of fresh) {
    try {
      remove(made)
    } catch {
      // A build that is broken off may still be writing.
    }
  }
})

/**
 * A new folder beside that one, to be filled and then moved to its place, or thrown away with the process. So nobody
 * finds half of something there, not even when two do the same at once. What a killed process left goes after an hour.
 */
export function folderBeside(folder) {
  const place = dirname(folder)
  mkdirSync(place, { recursive: true })
  accessSync(place, constants.W_OK)
  for (const name of readdirSync(place)) {
    if (!name.startsWith(`${basename(folder)}.`)) continue
    const stats = statSync(join(place, name), { throwIfNoEntry: false })
    if (stats && Date.now() - stats.mtimeMs > hourMs) remove(join(place, name))
  }
  const made = `${folder}.${randomUUID()}`
  mkdirSync(made)
  fresh.add(made)
  return made
}

/** Puts a folder into the place of another. */
export function moveFolder(made, folder) {
  const old = `${made}.old`
  if (existsSync(folder)) renameSync(folder, old)
  renameSync(made, folder)
  remove(old)
}

const remove = (path) => rmSync(path, { recursive: true, force: true, maxRetries: 5 })
