import type { IncomingMessage } from 'node:http'

/** The path of a request; "/" when it is malformed. */
export function pathOf(request: IncomingMessage): string {
  const { url = '/' } = request
  return URL.canParse(url, 'http://sandbox') ? new URL(url, 'http://sandbox').pathname : '/'
}

/** A part of an address as text; unchanged when it is malformed. */
export function decode(part: string): string {
  try {
    return decodeURIComponent(part)
  } catch {
    return part
  }
}
