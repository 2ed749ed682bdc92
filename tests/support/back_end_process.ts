import { type ChildProcess, spawn } from 'node:child_process'
import WebSocket from 'ws'
import { fetchEngine, type HttpEngine, type HttpRequest } from '../../src/platform/http/http_engine'
import type { Services } from './bad_line'

/** A back end that can be killed, and goes on from its folder when it is started again. */
export class BackEndProcess implements Services {
  #process: ChildProcess | undefined
  #port = 0

  constructor(private readonly folder: string) {}

  get origin(): string {
    return `http://localhost:${this.#port}`
  }

  async start(): Promise<void> {
    const child = spawn('node', ['tests/support/sandbox_process.mjs', this.folder], {
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    this.#process = child
    this.#port = await new Promise<number>((done) => child.stdout.once('data', (data) => done(Number(data))))
  }

  /** In the middle of whatever it does. Done when it is gone. */
  async kill(): Promise<void> {
    const child = this.#process
    if (!child || child.exitCode !== null || child.signalCode !== null) return
    const gone = new Promise((done) => child.once('exit', done))
    child.kill('SIGKILL')
    await gone
  }

  /** Phones know it under one address, however often it begins anew. */
  #here = (request: HttpRequest): HttpRequest => {
    const { pathname, search } = new URL(request.url)
    return { ...request, url: this.origin + pathname + search }
  }

  readonly http: HttpEngine = {
    send: (request) => fetchEngine.send(this.#here(request)),
    download: (request) => fetchEngine.download(this.#here(request)),
  }

  readonly openSocket = (url: string) => {
    const socket = new WebSocket(this.origin.replace('http', 'ws') + new URL(url).pathname)
    // One that can't connect closes as well.
    socket.on('error', () => {})
    return socket as unknown as globalThis.WebSocket
  }
}
