/**
 * An address as log lines may show it: scheme, host, path and the query's keys. Values and fragments can carry
 * secrets, and log files get uploaded.
 */
export function loggableAddress(address: string): string {
  const [, scheme = '', rest = ''] = /^([a-z][a-z\d+.-]*:)?([^#]*)/i.exec(address) ?? []
  // Without "//", as in data: and tel:, everything after the scheme is content.
  if (scheme && !rest.startsWith('//')) return `${scheme}…`
  const [path = '', query = ''] = rest.split(/\?(.*)/s)
  const keys = [...new URLSearchParams(query).keys()]
  return scheme + path.replace(/^\/\/[^/]*@/, '//') + (keys.length > 0 ? `?${keys.join('&')}` : '')
}
