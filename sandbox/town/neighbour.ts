import { Accounts } from '../accounts/accounts'
import type { Method } from '../core/api'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { type Content, custom } from '../im/message'
import { type Manner, mannerOf } from './manners'
import { lineFor, type Situation, type Values } from './words'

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

  /** What they would say about something, in their own way, to whoever has heard those other lines before. */
  wordsFor(situation: Situation, about: string, values: Values = {}, heard: readonly string[] = []): string {
    return lineFor(situation, this.#manner, values, Dice.for(this.userId, about), heard)
  }

  /** Arrives once, however often it is said under the same key. */
  say(to: string, key: string, situation: Situation, values: Values = {}): void {
    const messages = this.#sandbox.service(ImService).conversations.received(to)
    const heard = messages.map(({ content }) => String(content.text))
    this.#send(to, key, { messageType: 'text', text: this.wordsFor(situation, to, values, heard) })
  }

  signal(to: string, key: string, fields: object): void {
    this.#send(to, key, custom('VT:CallSignal', fields))
  }

  #send(to: string, key: string, content: Content): void {
    const im = this.#sandbox.service(ImService)
    // Marks all that has come as read, for whoever signs in as them later. No old call rings then, either.
    const latest = im.mailboxes.waiting(this.userId).at(-1)
    if (latest) im.mailboxes.acknowledge(this.userId, latest.seq)
    im.conversations.mark(this.userId, to, { readTime: im.time })
    im.sendFromClient(this.userId, to, key, content)
  }
}
