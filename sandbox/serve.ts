import { createReadStream, existsSync, statSync } from 'node:fs'
import { createServer } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { createSandbox } from './main'

/** Serves the built app and its back end on one address, and web pages on the next port. */
export async function serve(options: {
  appFolder: string
  port: number
  folder?: string
  print?: (line: string) => void
}) {
  const sandbox = createSandbox({ folder: options.folder, print: options.print, webPort: options.port + 1 })
  const server = createServer(async (request, response) => {
    if (await sandbox.handle(request, response)) return
    const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://app').pathname))
    const file = join(options.appFolder, path)
    const found = existsSync(file) && statSync(file).isFile() ? file : join(options.appFolder, 'index.html')
    response.writeHead(200, { 'Content-Type': types[extname(found)] ?? 'application/octet-stream' })
    createReadStream(found).pipe(response)
  })
  server.on(
    'upgrade',
    (request, socket, head) => sandbox.handleUpgrade(request, socket, head) || socket.destroy(),
  )
  const web = createServer((request, response) => sandbox.handleWebPage(request, response))
  await Promise.all([
    new Promise<void>((done) => server.listen(options.port, done)),
    new Promise<void>((done) => web.listen(options.port + 1, done)),
  ])
  return {
    sandbox,
    close() {
      sandbox.world.flush()
      for (const each of [server, web]) {
        each.close()
        each.closeAllConnections()
      }
    },
  }
}

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.webp': 'image/webp',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp4': 'video/mp4',
  '.mp3': 'audio/mpeg',
}
