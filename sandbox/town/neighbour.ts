import { Accounts } from '../accounts/accounts'
import type { Method } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { type Content, custom } from '../im/message'
import { type Manner, mannerOf } from './manners'
import { lineFor, type Situation } from './words'

/** Somebody who lives here and whom nobody plays. What they do goes through the calls that every phone makes. */
export class Neighbour {
  readonly #sandbox: Sandbox
  readonly #manner: Manner

  constructor(
    sandbox: Sandbox,
    readonly userId: string,
  ) {
    this.#sandbox = sandbox
    this.#manner = mannerOf(sandbox.service(Accounts).nameOf(userId))
  }

  call(method: Method, path: string, body: object = {}): void {
    this.#sandbox.api.ask({ userId: this.userId, deviceId: '', token: '' }, method, path, body)
  }

  /** What they would say, in their own way. Another number brings another line, as long as there are more. */
  wordsFor(situation: Situation, number: number, values: Readonly<Record<string, string>> = {}): string {
    return lineFor(situation, this.#manner, number, values)
  }

  /** Arrives once, however often it is sent under the same key. */
  write(to: string, key: string, text: string): void {
    this.#send(to, key, { messageType: 'text', text })
  }

  signal(to: string, key: string, fields: object): void {
    this.#send(to, key, custom('VT:CallSignal', fields))
  }

  #send(to: string, key: string, content: Content): void {
    const im = this.#sandbox.service(ImService)
    // Whoever plays them later finds what they have had and read as such, and no call that is over.
    const latest = im.mailboxes.waiting(this.userId).at(-1)
    if (latest) im.mailboxes.acknowledge(this.userId, latest.seq)
    im.conversations.mark(this.userId, to, { readTime: im.time })
    im.sendFromClient(this.userId, to, key, content)
  }
}
