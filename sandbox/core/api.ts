import { IncomingMessage } from 'node:http'
import { Socket } from 'node:net'
import { decode } from './address'

/** A refusal: it reaches the app as an envelope with this code and message. */
export class ApiError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
    if (appActsOn.has(code) && new.target === ApiError) {
      throw new Error(`code ${code} makes the app act by itself: use the function that says what it means`)
    }
  }
}

/** The codes that the app acts on by itself: it signs the user out, or asks for the real name. */
const appActsOn = new Set([401, 1001, 4010, 1012])
class ActingError extends ApiError {}

const sessionEnded = (message = '登录已失效，请重新登录') => new ActingError(401, message)
export const realNameRequired = (message = '请先完成实名认证') => new ActingError(1012, message)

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

/** A reply that isn't an envelope. */
export class RawReply {
  constructor(
    readonly body: string | Uint8Array,
    readonly headers: Readonly<Record<string, string>> = {},
    readonly status = 200,
  ) {}
}

/** A file from the disk, whole or in the parts that a player asks for. */
export class FileReply {
  constructor(
    readonly path: string,
    readonly headers: Readonly<Record<string, string>> = {},
  ) {}
}

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

interface Endpoint {
  readonly method: Method
  /** With its names, such as "/api/v1/orders/:id". */
  readonly path: string
  readonly pattern: RegExp
  readonly names: readonly string[]
  readonly answer: (call: Call, session: () => Session) => unknown
}

/** The back end's endpoints. A handler returns the envelope's `data` or throws an `ApiError`. */
export class Api {
  readonly endpoints: Endpoint[] = []
  /** The paths that get photos in their JSON. */
  readonly withPhotos = new Set<string>()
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
    this.endpoints.push({ method, path, pattern: new RegExp(`^${pattern}$`), names, answer })
  }

  /** A signed-in user's call that comes from no phone. Rights and rules are the same. */
  ask(session: Session, method: Method, address: string, body: object = {}): unknown {
    const { pathname, searchParams } = new URL(address, 'http://sandbox')
    const answer = this.find(method, pathname)
    if (!answer) throw new Error(`no endpoint ${method} ${pathname}`)
    const request = new IncomingMessage(new Socket())
    return answer(
      { query: Object.fromEntries(searchParams), body: { ...body }, request, origin: '' },
      session,
    )
  }

  /** Undefined when no endpoint has this path. Where two have it, the one with fewer names wins. */
  find(
    method: string,
    path: string,
  ): ((call: Omit<Call, 'params'>, session?: Session) => unknown) | undefined {
    const wanted = method === 'HEAD' ? 'GET' : method
    const [found] = this.endpoints
      .filter((endpoint) => endpoint.method === wanted && endpoint.pattern.test(path))
      .sort((a, b) => a.names.length - b.names.length)
    if (!found) return undefined
    const values = found.pattern.exec(path)?.slice(1) ?? []
    const params = Object.fromEntries(found.names.map((name, at) => [name, decode(values[at] ?? '')]))
    return (call, session) =>
      found.answer({ ...call, params }, () => {
        const known = session ?? this.findSession(call.request.headers.authorization ?? '')
        if (!known) throw sessionEnded()
        return known
      })
  }
}
