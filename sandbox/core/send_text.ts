import type { IncomingMessage, ServerResponse } from 'node:http'
import { gzipSync } from 'node:zlib'

/** In bytes. Below it, packing takes longer than it saves. */
const PACKED_FROM = 1024

/** Whether the reader takes what is packed. */
export const takesGzip = ({ headers }: IncomingMessage): boolean =>
  /\bgzip\b(?!\s*;\s*q=0(\.0*)?\s*(,|$))/.test(String(headers['accept-encoding']))

/**
 * Ends the response with a text, packed if that is worth it. At level 3, packing the longest answers takes a
 * third of a millisecond, which is less than handing them to another thread.
 */
export function sendText(request: IncomingMessage, response: ServerResponse, text: string): void {
  const content = Buffer.from(text)
  if (content.length <= PACKED_FROM) {
    response.end(content)
    return
  }
  response.setHeader('Vary', 'Accept-Encoding')
  if (!takesGzip(request)) {
    response.end(content)
    return
  }
  response.setHeader('Content-Encoding', 'gzip')
  response.end(gzipSync(content, { level: 3 }))
}
