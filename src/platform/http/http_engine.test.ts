import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { fetchEngine, type HttpRequest } from './http_engine'

const answers: Record<string, (response: ServerResponse) => void> = {
  '/headers': (response) => response.end(JSON.stringify(response.req.headers)),
  '/refused': (response) => response.writeHead(500, { Date: 'x' }).end('{"code":7}'),
  '/silent': () => {},
  '/stuck': (response) => response.writeHead(200, { 'Content-Length': 10 }).write('12345'),
  '/slow': (response) => {
    response.writeHead(200, { 'Content-Length': 8 })
    let sent = 0
    const timer = setInterval(() => {
      response.write('x')
      if (++sent === 8) {
        clearInterval(timer)
        response.end()
      }
    }, 150)
  },
}
const server = createServer((request, response) => answers[request.url ?? '']?.(response))
let origin = ''
beforeAll(async () => {
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

const request = (path: string, more: Partial<HttpRequest> = {}): HttpRequest => ({
  method: 'GET',
  url: origin + path,
  headers: {},
  ...more,
})

test('a reply of any status is a reply', async () => {
  expect(await fetchEngine.send(request('/refused'))).toMatchObject({ status: 500, body: '{"code":7}' })
})

test('a reply may take longer than the limit as long as it goes on', async () => {
  const progress: number[] = []
  const onProgress = (received: number, total: number) => progress.push(received / total)
  const reply = await fetchEngine.download(request('/slow', { timeoutMs: 1000, onProgress }))
  expect(await reply.body.text()).toBe('xxxxxxxx')
  expect(progress.at(-1)).toBe(1)
})

test('a request without a reply says why', async () => {
  const kindOf = (sent: HttpRequest) => fetchEngine.send(sent).then(String, (error) => error.kind)
  const user = new AbortController()
  setTimeout(() => user.abort(), 50)
  expect(
    await Promise.all([
      kindOf(request('/silent', { timeoutMs: 100 })),
      kindOf(request('/stuck', { timeoutMs: 100 })),
      kindOf(request('/silent', { signal: user.signal })),
      kindOf(request('', { url: 'http://127.0.0.1:1/' })),
    ]),
  ).toEqual(['receiveTimeout', 'receiveTimeout', 'cancel', 'connectionError'])
})

test('a file is sent without a word on how long it may be kept', async () => {
  const { body } = await fetchEngine.send(request('/headers', { method: 'PUT', body: new Blob(['x']) }))
  expect(body).not.toContain('no-cache')
})

test('while a file is on its way, the browser asks before the window closes', async () => {
  const listening = new Set<string>()
  vi.stubGlobal('addEventListener', (name: string) => listening.add(name))
  vi.stubGlobal('removeEventListener', (name: string) => listening.delete(name))
  const files = [1, 2].map(() =>
    fetchEngine.send(request('/refused', { method: 'PUT', body: new Blob(['x']) })),
  )
  expect([...listening]).toEqual(['beforeunload'])
  await Promise.all(files)
  expect([...listening]).toEqual([])
  vi.unstubAllGlobals()
})
