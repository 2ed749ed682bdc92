/** Undefined for a text that is no absolute address. */
export function parseUrl(text: string): URL | undefined {
  return URL.canParse(text) ? new URL(text) : undefined
}

/** The address's host, lower-cased; empty for a text that is no address. */
export const hostOf = (url: string): string => parseUrl(url.trim())?.hostname.toLowerCase() ?? ''
