import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { Api, ApiError, RawReply } from './api'
import { World } from './world'

export interface SandboxOptions {
  /** Where the world is kept; nowhere when left out. */
  readonly folder?: string
  readonly now?: () => number
  /** The port that serves the web pages that open inside the app. */
  readonly webPort?: number
  readonly print?: (line: string) => void
}

type Service<T> = new (sandbox: Sandbox) => T

/** A feature of the back end, found by its file: `sandbox/<feature>/feature.ts` exports `install`. */
export interface FeatureModule {
  readonly install: (sandbox: Sandbox) => void
}

/** The back end and everything else that lies outside the phone. */
export class Sandbox {
  readonly api = new Api()
  readonly world: World
  readonly now: () => number
  readonly webPort: number
  /** Shows a line to the person who started the sandbox. */
  readonly print: (line: string) => void
  readonly #services = new Map<unknown, unknown>()
  readonly #sockets = new Map<string, (socket: WebSocket, request: IncomingMessage) => void>()
  readonly #webPages = new Map<string, (request: IncomingMessage) => string>()
  readonly #upgrader = new WebSocketServer({ noServer: true })

  constructor(features: Readonly<Record<string, FeatureModule>>, options: SandboxOptions = {}) {
    this.world = new World(options.folder)
    this.now = options.now ?? Date.now
    this.webPort = options.webPort ?? 0
    this.print = options.print ?? (() => {})
    for (const feature of Object.values(features)) feature.install(this)
  }

  /** A feature's state and rules, one for each sandbox. This is how features reach each other. */
  service<T>(type: Service<T>): T {
    let found = this.#services.get(type) as T | undefined
    if (!found) {
      found = new type(this)
      this.#services.set(type, found)
    }
    return found
  }

  socket(path: string, accept: (socket: WebSocket, request: IncomingMessage) => void): void {
    this.#sockets.set(path, accept)
  }

  /** An HTML page on the second port. */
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
    const url = new URL(request.url ?? '/', 'http://sandbox')
    const answer = this.api.find(request.method ?? 'GET', url.pathname)
    if (!answer && !url.pathname.startsWith('/api/')) return false
    const origin = `http://${request.headers.host}`
    try {
      if (!answer) throw new ApiError(404, '接口不存在')
      const body = await readJson(request)
      const data = await answer({ query: Object.fromEntries(url.searchParams), body, request, origin })
      if (data instanceof RawReply) response.writeHead(data.status, data.headers).end(data.body)
      else reply(response, 0, '', data)
    } catch (error) {
      if (!(error instanceof ApiError))
        this.print(`${request.method} ${url.pathname}: ${(error as Error).stack}`)
      if (error instanceof ApiError) reply(response, error.code, error.message)
      else reply(response, 500, '服务器异常，请稍后重试')
    }
    return true
  }

  handleWebPage(request: IncomingMessage, response: ServerResponse): void {
    const url = new URL(request.url ?? '/', 'http://sandbox')
    const render = this.#webPages.get(url.pathname)
    response.writeHead(render ? 200 : 404, { 'Content-Type': 'text/html; charset=utf-8' })
    response.end(render ? render(request) : '页面不存在')
  }

  /** False when no feature speaks on this path. */
  handleUpgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
    const accept = this.#sockets.get(new URL(request.url ?? '/', 'http://sandbox').pathname)
    if (!accept) return false
    this.#upgrader.handleUpgrade(request, socket, head, (client) => accept(client, request))
    return true
  }
}

function reply(response: ServerResponse, code: number, msg: string, data: unknown = null): void {
  response.writeHead(200, { 'Content-Type': 'application/json; charset=utf-8' })
  response.end(JSON.stringify({ code, msg, data }))
}

async function readJson(request: IncomingMessage): Promise<Record<string, unknown>> {
  if (!request.headers['content-type']?.startsWith('application/json')) return {}
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const text = Buffer.concat(chunks).toString('utf8')
  if (text === '') return {}
  try {
    return JSON.parse(text)
  } catch {
    throw new ApiError(400, '请求格式错误')
  }
}
