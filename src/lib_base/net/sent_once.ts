import { sendOrFind } from './send_or_find'

interface Try<Answer> {
  readonly key: string
  readonly find: () => Promise<Answer | undefined>
}

/**
 * Keeps what has no request id from going out twice: when the answer to it was lost, `find` looks whether it has
 * arrived, at once and again before the same is sent anew. `what` names all that makes one thing different from another.
 *
 *   readonly #comments = new SentOnce<Comment>()
 *   await this.#comments.send([text], () => service.create(text), () => findOwn(text))
 */
export class SentOnce<Answer> {
  /** The last try, while nobody knows what became of it. */
  #lost?: Try<Answer>

  async send(
    what: readonly unknown[],
    send: () => Promise<Answer>,
    find: () => Promise<Answer | undefined>,
  ): Promise<Answer> {
    const key = JSON.stringify(what)
    const before = this.#lost?.key === key ? this.#lost : undefined
    const arrived = (await before?.find()) ?? (await this.#try(send, before ?? { key, find }))
    this.#lost = undefined
    return arrived
  }

  #try(send: () => Promise<Answer>, self: Try<Answer>): Promise<Answer> {
    this.#lost = undefined
    return sendOrFind(send, () => {
      this.#lost = self
      return self.find()
    })
  }
}
