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
    /** Where the pages are that may call the sandbox, its own first. */
    private readonly ports: readonly number[],
    private readonly print: (line: string) => void,
  ) {}

  /** Whether a request comes from one of those pages, or from no page. */
  admits({ headers }: IncomingMessage): boolean {
    const { host = '', origin = `http://${host}` } = headers
    const from = origin.replace(/^http:\/\//, '')
    const isHere = (name: string) => ownHost.test(name) && URL.canParse(`http://${name}`)
    if (!isHere(host) || !isHere(from)) return false
    return from === host || this.ports.includes(Number(from.split(':')[1] ?? 80))
  }

  /** Answers a server's requests. What goes wrong with one is shown, and ends that one alone. */
  listener(answer: (request: IncomingMessage, response: ServerResponse) => unknown): RequestListener {
    return async (request, response) => {
      // A reader that went away is nobody's fault.
      response.on('error', () => {})
      try {
        if (this.admits(request)) await answer(request, response)
        else say(response, 403, `请从这台电脑打开 http://localhost:${this.ports[0]}`)
      } catch (error) {
        this.print(`${request.method} ${pathOf(request)}: ${(error as Error).stack}`)
        if (response.headersSent) response.destroy()
        else say(response, 500, '出错了')
      }
    }
  }
}

const say = (response: ServerResponse, status: number, text: string) =>
  response.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8' }).end(text)
