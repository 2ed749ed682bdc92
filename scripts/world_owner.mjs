import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

/**
 * Makes this process the only one that runs the world in a folder. Gives nothing, or the port on which another
 * process runs it already. `port` is this process's own, once it is known.
 */
export async function ownWorld(folder, port) {
  const name = `sandbox-${createHash('sha256').update(resolve(folder)).digest('hex').slice(0, 16)}`
  const door = process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), name)
  const other = await knock(door)
  if (other) return other
  // A process that was killed leaves its door behind.
  if (process.platform !== 'win32') rmSync(door, { force: true })
  const server = createServer(async (client) => {
    client.on('error', () => {})
    client.end(String(await port))
  })
  await new Promise((done, fail) => server.once('error', fail).listen(door, done))
  server.unref()
  return undefined
}

const knock = (door) =>
  new Promise((answer) => {
    const client = connect(door)
    client.once('data', (data) => answer(Number(data)))
    client.once('error', () => answer(undefined))
    client.once('close', () => answer(undefined))
  })
