import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import { pathOf } from './address'

/** Names that lead to this machine from this machine alone. Each is a phone of its own. */
const ownHost = /^(([\w-]+\.)*localhost|127\.0\.0\.1)(:\d{1,5})?$/i

/**
 * What stands between the sandbox and everything that a browser on this machine can send: any web page may call it,
 * also by a name of its own that leads here.
 */
export class Gate {
  constructor(
    private readonly ownPorts: readonly number[],
    /** The ports of other pages that may call the sandbox. */
    private readonly otherPorts: readonly number[],
    private readonly print: (line: string) => void,
  ) {}

  /** Whether a request comes from a page on one of these ports, or from no page. */
  admits({ headers }: IncomingMessage): boolean {
    const { host = '', origin = `http://${host}` } = headers
    const from = origin.replace(/^http:\/\//, '')
    const isHere = (name: string) => ownHost.test(name) && URL.canParse(`http://${name}`)
    if (!isHere(host) || !isHere(from)) return false
    return from === host || [...this.ownPorts, ...this.otherPorts].includes(portOf(from))
  }

  /** Lets a page of another address read the answer. True when the browser only asked whether it may. */
  #welcome({ headers, method }: IncomingMessage, response: ServerResponse): boolean {
    const { origin = '' } = headers
    if (!this.otherPorts.includes(portOf(origin.replace(/^http:\/\//, '')))) return false
    response.setHeader('Access-Control-Allow-Origin', origin)
    response.setHeader('Access-Control-Expose-Headers', 'Date')
    if (method !== 'OPTIONS') return false
    response.writeHead(204, {
      'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
      'Access-Control-Allow-Headers': headers['access-control-request-headers'] ?? '',
    })
    response.end()
    return true
  }

  /** Answers a server's requests. What goes wrong with one is shown, and ends that one alone. */
  listener(answer: (request: IncomingMessage, response: ServerResponse) => unknown): RequestListener {
    return async (request, response) => {
      // A reader that went away is nobody's fault.
      response.on('error', () => {})
      try {
        if (!this.admits(request)) say(response, 403, `请从这台电脑打开 http://localhost:${this.ownPorts[0]}`)
        else if (!this.#welcome(request, response)) await answer(request, response)
      } catch (error) {
        this.print(`${request.method} ${pathOf(request)}: ${(error as Error).stack}`)
        if (response.headersSent) response.destroy()
        else say(response, 500, '出错了')
      }
    }
  }
}

const portOf = (host: string) => Number(host.split(':')[1] ?? 80)

const say = (response: ServerResponse, status: number, text: string) =>
  response.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8' }).end(text)
