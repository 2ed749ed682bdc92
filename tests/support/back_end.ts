import { afterAll, beforeAll } from 'vitest'
import { ApiError, type Method } from '../../sandbox/core/api'
import type { Sandbox } from '../../sandbox/core/sandbox'
import { type ServeOptions, serve } from '../../sandbox/serve'

export interface Envelope {
  readonly code: number
  readonly msg: string
  // biome-ignore lint/suspicious/noExplicitAny: tests look straight into the reply
  readonly data: any
}

/** A back end for the tests of one file, called over HTTP as the app calls it. */
export interface BackEnd {
  readonly sandbox: Sandbox
  readonly origin: string
  /** Calls as a signed-in user, whom the account feature needn't know, or as a guest. */
  call(method: Method, path: string, options?: { as?: string; body?: unknown }): Promise<Envelope>
  /** The same for a signed-in user, but at once: thousands of calls take no time. */
  ask(as: string, method: Method, path: string, body?: object): Pick<Envelope, 'code' | 'data'>
}

export function useBackEnd(options: Partial<ServeOptions> = {}): BackEnd {
  let running: Awaited<ReturnType<typeof serve>>
  beforeAll(async () => {
    running = await serve({ app: (_, response) => response.writeHead(404).end(), ...options })
    const { api } = running.sandbox
    const known = api.findSession
    api.findSession = (token) => {
      const userId = /^test:(.+)$/.exec(token)?.[1]
      return userId ? sessionOf(userId) : known(token)
    }
  })
  afterAll(() => running?.close())
  return {
    get sandbox() {
      return running.sandbox
    },
    get origin() {
      return `http://localhost:${running.port}`
    },
    async call(method, path, { as, body } = {}) {
      const reply = await fetch(`http://localhost:${running.port}${path}`, {
        method,
        headers: { 'Content-Type': 'application/json', ...(as ? { Authorization: `test:${as}` } : {}) },
        body: body === undefined ? undefined : JSON.stringify(body),
      })
      return (await reply.json()) as Envelope
    },
    ask(as, method, path, body) {
      const { api, world } = running.sandbox
      try {
        return { code: 0, data: world.transaction(() => api.ask(sessionOf(as), method, path, body)) }
      } catch (error) {
        if (error instanceof ApiError) return { code: error.code, data: undefined }
        throw error
      }
    },
  }
}

const sessionOf = (userId: string) => ({ userId, deviceId: `device-${userId}`, token: `test:${userId}` })
