import type { IncomingMessage } from 'node:http'

/** A refusal: it reaches the app as an envelope with this code and message. */
export class ApiError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

/** The codes that the app acts on by itself. Nothing else may use them. */
export const sessionEnded = (message = '登录已失效，请重新登录') => new ApiError(401, message)
export const realNameRequired = (message = '请先完成实名认证') => new ApiError(1012, message)

/** Who is asking, as the token says. */
export interface Session {
  readonly userId: string
  readonly deviceId: string
  readonly token: string
}

export interface Call {
  readonly params: Readonly<Record<string, string>>
  readonly query: Readonly<Record<string, string>>
  /** The JSON body; an empty object when there is none. */
  readonly body: Readonly<Record<string, unknown>>
  readonly request: IncomingMessage
  /** The origin that the app was opened on, for addresses in replies. */
  readonly origin: string
}

export interface UserCall extends Call {
  readonly session: Session
  readonly userId: string
}

/** A reply that isn't an envelope, such as a file. */
export class RawReply {
  constructor(
    readonly body: string | Uint8Array,
    readonly headers: Readonly<Record<string, string>>,
    readonly status = 200,
  ) {}
}

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

interface Endpoint {
  readonly method: Method
  readonly pattern: RegExp
  readonly names: readonly string[]
  readonly answer: (call: Call, session: () => Session) => unknown
}

/** The back end's endpoints. A handler returns the envelope's `data` or throws an `ApiError`. */
export class Api {
  readonly #endpoints: Endpoint[] = []
  /** Set by the account feature: who a token belongs to. */
  findSession: (token: string) => Session | undefined = () => undefined

  /** An endpoint for the signed-in user. Without a valid session it is never reached. */
  user(method: Method, path: string, answer: (call: UserCall) => unknown): void {
    this.#add(method, path, (call, session) => {
      const found = session()
      return answer({ ...call, session: found, userId: found.userId })
    })
  }

  /** An endpoint that needs no session. */
  guest(method: Method, path: string, answer: (call: Call) => unknown): void {
    this.#add(method, path, answer)
  }

  #add(method: Method, path: string, answer: Endpoint['answer']): void {
    const names: string[] = []
    const pattern = path.replace(/:(\w+)/g, (_, name: string) => {
      names.push(name)
      return '([^/]+)'
    })
    this.#endpoints.push({ method, pattern: new RegExp(`^${pattern}$`), names, answer })
  }

  /** Undefined when no endpoint has this path. */
  find(method: string, path: string): ((call: Omit<Call, 'params'>) => Promise<unknown>) | undefined {
    for (const { method: own, pattern, names, answer } of this.#endpoints) {
      const match = own === method ? pattern.exec(path) : null
      if (!match) continue
      const params = Object.fromEntries(
        names.map((name, at) => [name, decodeURIComponent(match[at + 1] ?? '')]),
      )
      return async (call) =>
        answer({ ...call, params }, () => {
          const session = this.findSession(call.request.headers.authorization ?? '')
          if (!session) throw sessionEnded()
          return session
        })
    }
    return undefined
  }
}
