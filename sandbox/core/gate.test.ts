/*
 * Drives one running back end over real connections and checks whom it lets in, and that odd input
 * doesn't stop it from answering. `send` writes raw bytes, for hosts and paths that `fetch` would
 * tidy or refuse; `dial` opens a WebSocket and tells whether that worked. The tests share
 * `backEnd`, so the last one, which swaps the endpoint lookup for a while, has to put it back. It
 * asks the reading endpoints before and after all its nonsense, and both times none may fail.
 */
import { connect, type Socket } from 'node:net'
import { expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Dice } from './dice'
import { builtApp } from './files'

const backEnd = useBackEnd({ app: builtApp('src/assets') })
const portOf = (origin: string) => Number(new URL(origin).port)

/** Sends exactly these bytes, and gives the reply's status. */
const send = (bytes: string, port = portOf(backEnd.origin)) =>
  new Promise<string | undefined>((done) => {
    let reply = ''
    const socket = connect(port, '127.0.0.1', () => socket.write(bytes, 'latin1'))
    socket.on('data', (data) => {
      reply += data
    })
    // An 'error' without a listener would be thrown. 'close' follows it, so the promise settles
    // all the same.
    socket.on('error', () => {})
    // "HTTP/1.1 403 Forbidden" split at its spaces has "403" at index 1. A connection that closes
    // without a reply gives undefined.
    socket.on('close', () => done(reply.split(' ')[1]))
  })
/**
 * `send` waits for the close, hence `Connection: close`. Extra headers must bring their own line
 * end, as the empty line follows at once.
 */
const get = (path: string, host = 'localhost', headers = '') =>
  `GET ${path} HTTP/1.1\r\nHost: ${host}\r\nConnection: close\r\n${headers}\r\n`

/** A socket that sends whatever it is told, until somebody closes it. */
async function dial(path: string, origin?: string) {
  const socket = new WebSocket(backEnd.origin.replace('http', 'ws') + path, { origin })
  // Listens before the opening is awaited, so an early close isn't missed.
  const closed = new Promise<void>((done) => socket.once('close', () => done()))
  const opened = await new Promise<boolean>((done) =>
    socket.once('open', () => done(true)).on('error', () => done(false)),
  )
  return { socket, opened, closed }
}

test('requests come from the sandbox’s own pages, or from no page', async () => {
  const port = portOf(backEnd.origin)
  const own = `localhost:${port}`
  const status = (host: string, headers?: string) => send(get('/api/app/app-config', host, headers))
  for (const host of [own, `b.${own}`, `127.0.0.1:${port}`]) expect(await status(host), host).toBe('200')
  // "localhost:99999" fits the gate's pattern of up to five digits and fails only as a URL, since
  // ports end at 65535. "localhost.evil.example" fails because the pattern must match to the end.
  for (const host of [
    'evil.example',
    `evil.example:${port}`,
    'localhost.evil.example',
    'a:b:c',
    'localhost:99999',
  ])
    expect(await status(host), host).toBe('403')

  // The second origin differs from the host, so it gets in by its port alone.
  for (const origin of [`http://${own}`, `http://127.0.0.1:${backEnd.sandbox.webPort}`])
    expect(await status(own, `Origin: ${origin}\r\n`), origin).toBe('200')
  for (const origin of ['http://evil.example', 'null', `https://${own}`, 'http://localhost:1']) {
    expect(await status(own, `Origin: ${origin}\r\n`), origin).toBe('403')
    expect((await dial('/im', origin)).opened, origin).toBe(false)
  }
})

const long = 'x'.repeat(5000)
const names = [
  '__proto__',
  'constructor',
  'toString',
  '',
  ' ',
  '%00',
  '..',
  '../../x',
  '-1',
  '1e999',
  '😀',
  long,
]
const values = [...names, null, true, -1, 0.5, 1e308, [], [null], {}, { a: { b: [] } }]

test('a web page that can’t be opened says why', async () => {
  const { webPort } = backEnd.sandbox
  for (const [path, status, title] of [
    ['/outside/wechat?app=http://elsewhere', 400, '来源应用不正确'],
    ['/nowhere', 404, '页面不存在'],
  ] as const) {
    const reply = await fetch(`http://localhost:${webPort}${path}`)
    expect([reply.status, await reply.text()]).toEqual([status, expect.stringContaining(`<h1>${title}</h1>`)])
  }
})

test('nothing that anybody sends ends the back end or spoils what it answers', async () => {
  const dice = new Dice(5)
  const { sandbox, origin } = backEnd
  const accounts = sandbox.service(Accounts)
  const [me, other] = accounts.all()
  if (!me || !other) throw new Error('nobody lives here')

  /** The reading endpoints that fail at a sensible question. */
  const faults = async () => {
    const replies = sandbox.api.endpoints
      .filter(({ method }) => method === 'GET')
      .map(async ({ path }) => {
        // Each parameter gets a user id, even where it names something else: "not found" is a fine
        // answer here, only 500 counts as a fault.
        const url = origin + path.replace(/:\w+/g, other.userId)
        const headers = { Authorization: `test:${me.userId}` }
        const reply = await fetch(url, { headers, redirect: 'manual' })
        const isJson = reply.headers.get('Content-Type')?.startsWith('application/json')
        const code = isJson ? (await reply.json()).code : reply.status
        return code === 500 ? [path] : []
      })
    return (await Promise.all(replies)).flat()
  }
  expect(await faults()).toEqual([])

  const paths = ['/%00.png', '/index.html/x.js', '//', '*', '/%', ...names.map((name) => `/${name}`)]
  for (const path of paths) for (const port of [portOf(origin), sandbox.webPort]) await send(get(path), port)

  // An object that has a wrong value under every name that an endpoint reads.
  const wrong = (choices: readonly unknown[]) =>
    new Proxy({}, { get: (_, key) => (typeof key === 'string' ? dice.pick(choices) : undefined) })
  const find = sandbox.api.find.bind(sandbox.api)
  // Swaps query and body after the lookup, so the wrong values reach the endpoints themselves,
  // whatever was sent. A path without an endpoint still gives a falsy answer.
  sandbox.api.find = (method, path) => {
    const answer = find(method, path)
    return answer && ((call) => answer({ ...call, query: wrong(names), body: wrong(values) }))
  }
  for (let round = 0; round < 20; round++) {
    const replies = sandbox.api.endpoints.map(async ({ method, path }) => {
      const url = origin + path.replace(/:\w+/g, () => encodeURIComponent(dice.pick(names)))
      const headers = { Authorization: `test:${other.userId}` }
      // `fetch` throws when a GET has a body.
      const body = method === 'GET' ? undefined : 'nonsense'
      await (await fetch(url, { method, body, headers, redirect: 'manual' })).body?.cancel()
    })
    await Promise.all(replies)
  }
  // Otherwise the last `faults()` would ask with wrong values too.
  sandbox.api.find = find

  // Well-formed JSON, 20,000 objects deep; `parseJson` takes 50.
  const nested = `${`{"a":`.repeat(20_000)}1${'}'.repeat(20_000)}`
  for (const path of ['/im', '/rtc']) {
    // Each piece gets a connection of its own, because the back end is expected to close it. If it
    // didn't, `closed` would never settle and the test would time out.
    for (const nonsense of ['{', 'null', '[]', nested, `"${'x'.repeat(2_000_000)}"`]) {
      const { socket, closed } = await dial(path)
      socket.send(nonsense)
      await closed
    }
    const { socket, closed } = await dial(path)
    // A frame of a kind that doesn't exist.
    ;(socket as unknown as { _socket: Socket })._socket.write(Buffer.from([0x8f, 0x80, 0, 0, 0, 0]))
    await closed
  }
  const session = accounts.signIn(other, 'device')
  const { imToken: token } = accounts.profile(other.userId, session) as { imToken: string }
  for (let round = 0; round < 20; round++) {
    const { socket, closed } = await dial('/im')
    socket.send(JSON.stringify({ op: 'connect', token }))
    for (const op of ['sync', 'ack', 'send', 'history', 'mark', 'join', 'entries', 'leave', '__proto__']) {
      // A function, so that each use picks anew.
      const field = () => dice.pick(values)
      const message = {
        messageType: dice.pick(['text', '__proto__', 'nativeCustom']),
        text: 'x',
        fields: field(),
      }
      const ids = {
        targetId: dice.pick([...names, me.userId]),
        roomId: field(),
        store: field(),
        key: field(),
      }
      socket.send(JSON.stringify({ op, ...ids, seq: field(), count: field(), marks: field(), message }))
    }
    socket.close()
    await closed
  }
  expect(await faults()).toEqual([])
  // What is stored under a name that every object has would show up in all of them.
  const shared: string[] = []
  // `for…in` also walks inherited names, so anything enumerable that was put on `Object.prototype`
  // turns up even in an empty object.
  for (const key in {}) shared.push(key)
  expect(shared).toEqual([])
})
