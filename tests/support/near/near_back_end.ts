import { EventEmitter } from 'node:events'
import type { IncomingMessage } from 'node:http'
import { Readable } from 'node:stream'
import type { WebSocket as ServerSocket } from 'ws'
import { ApiError } from '../../../sandbox/core/api'
import { createSandbox } from '../../../sandbox/main'
import type { Clock } from '../../../src/platform/clock/clock'
import type { HttpEngine, HttpRequest } from '../../../src/platform/http/http_engine'
import type { Services } from '../bad_line'

export const nearOrigin = 'http://sandbox'

/** A back end in this process, whose time is the test's: an evening passes in a moment, and the same way each time. */
export class NearBackEnd implements Services {
  readonly sandbox

  constructor(readonly clock: Clock) {
    this.sandbox = createSandbox({ now: clock.now, every: clock.every })
  }

  readonly http: HttpEngine = {
    send: async (request) => {
      const headers = new Headers({ date: new Date(this.clock.now()).toUTCString() })
      return { status: 200, headers, body: await this.#answer(request) }
    },
    download: () => Promise.reject(new Error('there are no files')),
  }

  async #answer({ method, url, headers, body }: HttpRequest): Promise<string> {
    const { api, world } = this.sandbox
    const file = body instanceof Blob ? [Buffer.from(await body.arrayBuffer())] : []
    const lowerCase = Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value])
    const { pathname, searchParams } = new URL(url)
    const call = {
      query: Object.fromEntries(searchParams),
      body: typeof body === 'string' ? JSON.parse(body) : {},
      request: Object.assign(Readable.from(file), {
        headers: Object.fromEntries(lowerCase),
      }) as unknown as IncomingMessage,
      origin: nearOrigin,
    }
    try {
      const data = await world.transaction(() => api.find(method, pathname)?.(call))
      return JSON.stringify({ code: 0, msg: '', data: data ?? null })
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      return JSON.stringify({ code: error.code, msg: error.message, data: null })
    }
  }

  readonly openSocket = (url: string): WebSocket => {
    const { pathname, host } = new URL(url)
    const phone = new PhoneEnd()
    const request = { url: pathname, headers: { host } } as IncomingMessage
    queueMicrotask(() => {
      phone.readyState = 1
      this.sandbox.listen(phone.far as unknown as ServerSocket, request)
      phone.onopen?.()
    })
    return phone as unknown as WebSocket
  }
}

/** A socket without a network between its ends. */
class PhoneEnd {
  readyState = 0
  onopen: (() => void) | null = null
  onmessage: ((event: { readonly data: string }) => void) | null = null
  onclose: ((event: { readonly code: number }) => void) | null = null
  readonly far = Object.assign(new EventEmitter(), {
    send: (data: string) => queueMicrotask(() => this.readyState === 1 && this.onmessage?.({ data })),
    close: (code = 1005) => this.#end(code),
    terminate: () => this.#end(1006),
  })

  send(text: string): void {
    queueMicrotask(() => this.readyState === 1 && this.far.emit('message', text))
  }

  close(code = 1005): void {
    this.#end(code)
  }

  terminate(): void {
    this.#end(1006)
  }

  #end(code: number): void {
    if (this.readyState === 3) return
    queueMicrotask(() => {
      if (this.readyState === 3) return
      this.readyState = 3
      this.far.emit('close', code)
      this.onclose?.({ code })
    })
  }
}
