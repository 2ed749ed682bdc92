import type { IncomingMessage } from 'node:http'
import { ApiError } from './api'

/** What a request sends. One that is too large is still read to its end, for the phone to hear why it is refused. */
export async function readBody(request: IncomingMessage, limit: number, refusal: string): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request) {
    size += (chunk as Buffer).length
    if (size <= limit) chunks.push(chunk as Buffer)
  }
  if (size > limit) throw new ApiError(413, refusal)
  return Buffer.concat(chunks)
}
