/** Undefined for a text that is no absolute address. */
export function parseUrl(text: string): URL | undefined {
  return URL.canParse(text) ? new URL(text) : undefined
}

/** The address's host, lower-cased; empty for a text that is no address. */
export const hostOf = (url: string): string => parseUrl(url.trim())?.hostname.toLowerCase() ?? ''

export function isWebPage(url: string): boolean {
  const parsed = parseUrl(url.trim())
  return parsed !== undefined && /^https?:$/.test(parsed.protocol) && parsed.hostname !== ''
}

/** Nobody between the app and the host can read what is sent: https, or this very machine. */
export function isPrivateConnection(url: string): boolean {
  const parsed = parseUrl(url.trim())
  if (parsed?.protocol === 'https:') return true
  return parsed?.protocol === 'http:' && /^(.+\.)?localhost$|^127\.|^\[::1\]$/.test(parsed.hostname)
}
