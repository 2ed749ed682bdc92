import { createHash, randomBytes } from 'node:crypto'
import type { Sandbox } from '../core/sandbox'

const validMs = 5 * 60_000

interface Token {
  readonly mobile: string
  readonly until: number
  /** There once the user has confirmed. */
  accessToken?: string
}

/** The phone company: it knows each phone's number, and vouches for it when the user agrees. */
export class Operator {
  readonly #tokens = new Map<string, Token>()
  readonly #sandbox: Sandbox

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
  }

  /** A token for the number of this phone, which shows only in part. */
  recognise(host: string): { readonly token: string; readonly maskNumber: string } {
    const mobile = numberOf(host.replace(/:\d+$/, ''))
    const token = randomBytes(20).toString('hex')
    this.#tokens.set(token, { mobile, until: this.#sandbox.now() + validMs })
    return { token, maskNumber: `${mobile.slice(0, 3)}****${mobile.slice(-4)}` }
  }

  /** The user agrees. Undefined for a token that nobody gave out. */
  authorise(token: string): string | undefined {
    const known = this.#tokens.get(token)
    if (known) known.accessToken = randomBytes(20).toString('hex')
    return known?.accessToken
  }

  /** The phone number that the two tokens stand for. They serve once. */
  redeem(token: string, accessToken: string): string | undefined {
    const known = this.#tokens.get(token)
    this.#tokens.delete(token)
    const isGood = known?.accessToken !== undefined && known.accessToken === accessToken
    return isGood && known.until > this.#sandbox.now() ? known.mobile : undefined
  }
}

/** The second phone belongs to somebody who lives here; any other has a number that is nobody's yet. */
function numberOf(phone: string): string {
  if (phone === '127.0.0.1') return '13800000004'
  const digits = createHash('sha256').update(phone).digest().readUInt32BE() % 100_000_000
  return `139${String(digits).padStart(8, '0')}`
}
