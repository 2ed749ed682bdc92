import { createReadStream, type Stats, statSync } from 'node:fs'
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import { extname, join, resolve, sep } from 'node:path'
import { pipeline } from 'node:stream'
import { createGzip } from 'node:zlib'
import { decode, pathOf } from './address'
import { takesGzip } from './send_text'
import { missingPage } from './web_document'

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.webp': 'image/webp',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp4': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.aac': 'audio/aac',
  '.ogg': 'audio/ogg',
  '.wav': 'audio/wav',
  '.zip': 'application/zip',
}

/** The types that are much smaller when they are packed. */
const packed = /charset|svg|wasm/

/** For files whose name changes with their content. */
export const forever = { 'Cache-Control': 'public, max-age=31536000, immutable' }

/** Sends a file, or the part of it that the request asks for, as players do. */
export function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
  headers: Readonly<Record<string, string>> = {},
): void {
  const stats = statsOf(path)
  if (!stats?.isFile()) {
    response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('文件不存在')
    return
  }
  const range = readRange(request.headers.range, stats.size)
  if (range === 'outside') {
    response.writeHead(416, { 'Content-Range': `bytes */${stats.size}` }).end()
    return
  }
  const { start, end } = range ?? { start: 0, end: stats.size - 1 }
  const type = types[extname(path).toLowerCase()] ?? 'application/octet-stream'
  const isPacked = !range && packed.test(type) && takesGzip(request)
  response.writeHead(range ? 206 : 200, {
    'Content-Type': type,
    'X-Content-Type-Options': 'nosniff',
    ...(isPacked
      ? { 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' }
      : { 'Content-Length': end - start + 1, 'Accept-Ranges': 'bytes' }),
    ...(range ? { 'Content-Range': `bytes ${start}-${end}/${stats.size}` } : {}),
    ...headers,
  })
  if (request.method === 'HEAD' || end < start) {
    response.end()
    return
  }
  const content = createReadStream(path, { start, end })
  // Nobody is left to tell when the reader goes away halfway.
  pipeline(isPacked ? [content, createGzip(), response] : [content, response], () => {})
}

/** Undefined for what can't even be the name of a file. */
function statsOf(path: string): Stats | undefined {
  try {
    return statSync(path)
  } catch {
    return undefined
  }
}

function readRange(
  header: string | undefined,
  size: number,
): { start: number; end: number } | 'outside' | undefined {
  const match = /^bytes=(\d*)-(\d*)$/.exec(header ?? '')
  if (!match || (match[1] === '' && match[2] === '')) return undefined
  const [, from, to] = match
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return start <= end ? { start, end } : 'outside'
}

/** Answers with the built app: its page at one address only, so that no link to a missing page opens the app again. */
export function builtApp(folder: string): (request: IncomingMessage, response: ServerResponse) => void {
  const root = resolve(folder)
  return (request, response) => {
    const path = decode(pathOf(request))
    if (path !== '/' && extname(path) === '') {
      sendMissingPage(response)
      return
    }
    const file = join(root, path === '/' ? 'index.html' : path)
    const headers = path.startsWith('/assets/') ? forever : { 'Cache-Control': 'no-cache' }
    sendFile(request, response, file.startsWith(root + sep) ? file : '', headers)
  }
}

/** Like `builtApp`, for the app from its sources, where some scripts have names without an ending. */
export const sourceApp =
  (sources: RequestListener): RequestListener =>
  (request, response) => {
    const isPage = /^(document|iframe)$/.test(String(request.headers['sec-fetch-dest']))
    if (isPage && pathOf(request) !== '/' && extname(pathOf(request)) === '') sendMissingPage(response)
    else sources(request, response)
  }

const sendMissingPage = (response: ServerResponse) =>
  response.writeHead(404, { 'Content-Type': types['.html'] }).end(missingPage())
