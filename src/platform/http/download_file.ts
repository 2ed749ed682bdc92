import { fetchEngine, HttpError } from './http_engine'

/** The file at an address. Throws unless all of it arrives. */
export async function downloadFile(url: string): Promise<Blob> {
  const reply = await fetchEngine.download({ method: 'GET', url, headers: {} })
  if (reply.status !== 200) throw new HttpError('badResponse')
  return reply.body
}
