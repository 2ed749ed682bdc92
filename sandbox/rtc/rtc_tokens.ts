import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

export interface RtcTokenRequest {
  readonly channelId: string
  readonly userId: string
  /** Whether the user may be heard and seen. */
  readonly mayPublish: boolean
  /** A day when left out. */
  readonly ttlMs?: number
}

/** What a token says. */
export interface RtcClaims {
  readonly channelId: string
  readonly uid: number
  readonly mayPublish: boolean
  readonly expiresAtMillis: number
  /** Grows with every token, so that rights can be taken back from those issued so far. */
  readonly serial: number
}

const DAY_MS = 24 * 60 * 60 * 1000

/** The tokens that let people into RTC channels: signed, for one channel, one user and a limited time. */
export class RtcTokens {
  readonly #secret: string
  readonly #serial
  /** The number by which the RTC service knows a user. */
  readonly #uids: Table<number>
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#secret = sandbox.world.value('rtc_secret', () => randomBytes(32).toString('base64url')).value
    this.#serial = sandbox.world.value('rtc_serial', () => 0)
    this.#uids = sandbox.world.table('rtc_uids')
    this.#now = sandbox.now
  }

  uidOf(userId: string): number {
    const known = this.#uids.get(userId)
    const uid = known ?? 10_000 + this.#uids.nextNumber()
    if (!known) this.#uids.set(userId, uid)
    return uid
  }

  issue({ channelId, userId, mayPublish, ttlMs = DAY_MS }: RtcTokenRequest) {
    const claims: RtcClaims = {
      channelId,
      uid: this.uidOf(userId),
      mayPublish,
      expiresAtMillis: this.#now() + ttlMs,
      serial: ++this.#serial.value,
    }
    const content = Buffer.from(JSON.stringify(claims)).toString('base64url')
    const { uid, expiresAtMillis } = claims
    return { uid, expiresAtMillis, token: `${content}.${this.#sign(content).toString('base64url')}` }
  }

  /** Undefined when the token is forged or has run out. */
  check(token: string): RtcClaims | undefined {
    const [content = '', signature = ''] = token.split('.')
    const given = Buffer.from(signature, 'base64url')
    const right = this.#sign(content)
    if (given.length !== right.length || !timingSafeEqual(given, right)) return undefined
    const claims: RtcClaims = JSON.parse(Buffer.from(content, 'base64url').toString('utf8'))
    return claims.expiresAtMillis > this.#now() ? claims : undefined
  }

  /** The number of the newest token. */
  get serial(): number {
    return this.#serial.value
  }

  #sign(content: string): Buffer {
    return createHmac('sha256', this.#secret).update(content).digest()
  }
}
