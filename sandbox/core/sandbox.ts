import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { isMap } from '../../src/lib_base/util/record_reader'
import { pathOf } from './address'
import { Api, ApiError, FileReply, RawReply } from './api'
import { sendFile } from './files'
import { FirstAnswers } from './first_answers'
import { parseJson } from './json'
import { withOrigin, withoutOrigin } from './own_files'
import { readBody } from './read_body'
import { sendText } from './send_text'
import { missingPage } from './web_document'
import { World } from './world'

/** The most bytes of a request's body, without and with photos, and of a socket's message. */
const BODY_LIMIT = 100 * 1024
const PHOTOS_LIMIT = 4 * 1024 * 1024
const MESSAGE_LIMIT = 1024 * 1024

/** Runs something again and again, until the function that this gives back is called. */
type Repeat = (ms: number, run: () => void) => () => void

export interface SandboxOptions {
  /** Where the world is kept; nowhere when left out. */
  readonly folder?: string
  readonly now?: () => number
  /** The port of the app. */
  readonly appPort?: number
  /** Takes the place of the timers in tests whose time isn't real. */
  readonly every?: Repeat
  /** The port that serves the web pages that open inside the app. */
  readonly webPort?: number
  readonly print?: (line: string) => void
  /** Whether the residents whom nobody plays do things by themselves. */
  readonly isLively?: boolean
}

type Service<T> = new (sandbox: Sandbox) => T

/** A feature of the back end, found by its file: `sandbox/<feature>/feature.ts` exports `install`. */
export interface FeatureModule {
  readonly install: (sandbox: Sandbox) => void
}

type SocketMessage = Readonly<Record<string, unknown>>

/** What a feature does with one socket. */
export interface SocketListener {
  /** Gets each message, which is a JSON object. All that it changes is one transaction. */
  receive(message: SocketMessage): void
  /** Answers a message on which `receive` threw. Where nobody does, that ends the socket, and that one alone. */
  failed?(message: SocketMessage): void
  closed(code: number): void
}

type AcceptSocket = (socket: WebSocket, request: IncomingMessage) => SocketListener

const repeat: Repeat = (ms, run) => {
  const timer = setInterval(run, ms).unref()
  return () => clearInterval(timer)
}

/** The back end and everything else that lies outside the phone. */
export class Sandbox {
  readonly api = new Api()
  readonly world: World
  /** Where features keep files of their own; undefined when nothing is kept. */
  readonly folder: string | undefined
  readonly now: () => number
  readonly appPort: number
  readonly webPort: number
  /** Shows a line to the person who started the sandbox. */
  readonly print: (line: string) => void
  readonly isLively: boolean
  readonly #repeat: Repeat
  readonly #services = new Map<unknown, unknown>()
  readonly #sockets = new Map<string, AcceptSocket>()
  readonly #webPages = new Map<string, (request: IncomingMessage) => string>()
  readonly #upgrader = new WebSocketServer({ noServer: true, maxPayload: MESSAGE_LIMIT })
  readonly #firstAnswers: FirstAnswers
  readonly #endings: (() => void)[] = []

  constructor(features: Readonly<Record<string, FeatureModule>>, options: SandboxOptions = {}) {
    this.folder = options.folder
    this.now = options.now ?? Date.now
    this.#firstAnswers = new FirstAnswers(this.now)
    this.appPort = options.appPort ?? 0
    this.#repeat = options.every ?? repeat
    this.webPort = options.webPort ?? 0
    this.print = options.print ?? (() => {})
    this.isLively = options.isLively ?? false
    this.world = new World(options.folder, this.print)
    try {
      this.world.transaction(() => {
        for (const feature of Object.values(features)) feature.install(this)
      })
    } catch (error) {
      this.close()
      throw error
    }
  }

  /** A feature's state and rules, one for each sandbox. This is how features reach each other. */
  service<T>(type: Service<T>): T {
    let found = this.#services.get(type) as T | undefined
    if (!found) {
      // What it begins with stays, even if the request that asked for it first is refused.
      found = this.world.apart(() => new type(this))
      this.#services.set(type, found)
    }
    return found
  }

  /** Runs again and again until the sandbox closes: what a back end does by itself, such as ending old orders. */
  every(ms: number, run: () => void): void {
    this.onClose(this.#repeat(ms, () => this.#guard(run)))
  }

  onClose(run: () => void): void {
    this.#endings.push(run)
  }

  socket(path: string, accept: AcceptSocket): void {
    this.#sockets.set(path, accept)
  }

  /** An HTML page on the second port, also under a further segment such as an id. The app's own address leads there. */
  webPage(path: string, render: (request: IncomingMessage) => string): void {
    this.#webPages.set(path, render)
  }

  /** The address of a web page, on the host name by which the request reached the sandbox. */
  webUrl(request: IncomingMessage, path: string): string {
    const { hostname } = new URL(`http://${request.headers.host}`)
    return `http://${hostname}:${this.webPort}${path}`
  }

  /** Answers a request of the app's address. False when it is none of the back end's. */
  async handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const path = pathOf(request)
    const answer = this.api.find(request.method ?? 'GET', path)
    if (!answer && this.#findWebPage(path)) {
      response.writeHead(302, { Location: this.webUrl(request, request.url ?? path) }).end()
      return true
    }
    if (!answer && !path.startsWith('/api/')) return false
    // The app takes the back end's time from this header.
    response.setHeader('Date', new Date(this.now()).toUTCString())
    const origin = `http://${request.headers.host}`
    try {
      if (!answer) throw new ApiError(404, '接口不存在')
      const url = new URL(request.url ?? '/', 'http://sandbox')
      const limit = this.api.withPhotos.has(path) ? PHOTOS_LIMIT : BODY_LIMIT
      const body = path.startsWith('/api/') ? await readJson(request, origin, limit) : {}
      const query = Object.fromEntries(url.searchParams)
      const data = await this.#firstAnswers.take(request, body, async () =>
        this.world.transaction(() => answer({ query, body, request, origin })),
      )
      if (data instanceof FileReply) sendFile(request, response, data.path, data.headers)
      else if (data instanceof RawReply) response.writeHead(data.status, data.headers).end(data.body)
      else reply(request, response, 0, '', data, origin)
    } catch (error) {
      if (response.headersSent || response.destroyed) response.destroy()
      else {
        const refusal = error instanceof ApiError ? error : new ApiError(500, '服务器异常，请稍后重试')
        if (refusal !== error) this.print(`${request.method} ${path}: ${(error as Error).stack}`)
        // The app reads from the envelope that the API refused; other readers need the HTTP status.
        if (!path.startsWith('/api/')) response.statusCode = refusal.code
        reply(request, response, refusal.code, refusal.message)
      }
    }
    return true
  }

  /** Web pages may call the back end on their own port. */
  async handleWebPage(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const render = this.#findWebPage(pathOf(request))
    if (!render && (await this.handle(request, response))) return
    response.setHeader('Content-Type', 'text/html; charset=utf-8')
    try {
      if (!render) throw new ApiError(404, '页面不存在')
      const page = this.world.transaction(() => render(request))
      sendText(request, response, page)
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      response.statusCode = error.code
      sendText(request, response, missingPage(error.message))
    }
  }

  /** False when no feature speaks on this path. */
  handleUpgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
    if (!this.#sockets.has(pathOf(request))) return false
    this.#upgrader.handleUpgrade(request, socket, head, (client) => this.listen(client, request))
    return true
  }

  /** Whoever is at the other end of the socket speaks to the feature that the request names. */
  listen(client: WebSocket, request: IncomingMessage): void {
    // A broken or oversized message shows up here; the socket closes by itself.
    client.on('error', () => {})
    const listener = this.#guard(() => this.#sockets.get(pathOf(request))?.(client, request))
    if (!listener) {
      client.terminate()
      return
    }
    const origin = `http://${request.headers.host}`
    client.on('message', (data) => {
      const message = readMessage(String(data), origin)
      if (!message) return client.terminate()
      const isTaken = this.#guard(() => {
        listener.receive(message)
        return true
      })
      if (isTaken) return
      if (listener.failed) this.#guard(() => listener.failed?.(message))
      else client.terminate()
    })
    client.on('close', (code) => this.#guard(() => listener.closed(code)))
  }

  close(): void {
    for (const end of this.#endings) this.#guard(end)
    for (const client of this.#upgrader.clients) {
      // These sockets close later than the world, so their features can't hear of it any more.
      client.removeAllListeners('close')
      client.terminate()
    }
    this.world.close()
  }

  #findWebPage(path: string) {
    return this.#webPages.get(path) ?? this.#webPages.get(path.slice(0, path.lastIndexOf('/')))
  }

  /** A fault in one feature is shown and leaves the others running. */
  #guard<T>(run: () => T): T | undefined {
    try {
      return this.world.transaction(run)
    } catch (error) {
      this.print((error as Error).stack ?? String(error))
      return undefined
    }
  }
}

function reply(
  request: IncomingMessage,
  response: ServerResponse,
  code: number,
  msg: string,
  data: unknown = null,
  origin = '',
): void {
  response.setHeader('Content-Type', 'application/json; charset=utf-8')
  sendText(request, response, withOrigin(JSON.stringify({ code, msg, data }), origin))
}

async function readJson(
  request: IncomingMessage,
  origin: string,
  limit: number,
): Promise<Readonly<Record<string, unknown>>> {
  const text = (await readBody(request, limit, '请求内容过大')).toString('utf8')
  if (text === '' || !request.headers['content-type']?.startsWith('application/json')) return {}
  try {
    const body = parseJson(withoutOrigin(text, origin))
    return isMap(body) ? body : {}
  } catch {
    throw new ApiError(400, '请求格式错误')
  }
}

function readMessage(text: string, origin: string): SocketMessage | undefined {
  try {
    const message = parseJson(withoutOrigin(text, origin))
    return isMap(message) ? message : undefined
  } catch {
    return undefined
  }
}
