import { bind, here, type NearPage } from './near_page'

interface Request {
  readonly page: NearPage | undefined
  readonly grant: () => void
  readonly steal: (error: Error) => void
}

/** The locks of one phone's browser, which its pages share. Whoever goes lets go of theirs. */
export class NearLocks implements LockManager {
  readonly #held = new Map<string, Request>()
  readonly #waiting = new Map<string, readonly Request[]>()

  request(name: string, ...rest: unknown[]): Promise<never> {
    const work = bind(rest.at(-1) as () => unknown)
    const { steal = false } = rest.length > 1 ? (rest[0] as LockOptions) : {}
    let begin = () => {}
    const begun = new Promise<void>((ready) => {
      begin = ready
    })
    return new Promise((done, fail) => {
      const request: Request = {
        page: here.getStore(),
        grant: () => {
          this.#held.set(name, request)
          const end = (settle: (value: never) => void) => (value: unknown) => {
            settle(value as never)
            if (this.#held.get(name) === request) this.#passOn(name)
          }
          queueMicrotask(() => {
            begin()
            new Promise((settle) => settle(work())).then(end(done), end(fail))
          })
        },
        // Who has it taken away had it before.
        steal: (error) => void begun.then(() => fail(error)),
      }
      const holder = this.#held.get(name)
      if (holder && !steal) this.#waiting.set(name, [...(this.#waiting.get(name) ?? []), request])
      else {
        request.grant()
        holder?.steal(new DOMException('another page has taken it', 'AbortError'))
      }
    })
  }

  #passOn(name: string): void {
    this.#held.delete(name)
    const [next, ...others] = this.#waiting.get(name) ?? []
    this.#waiting.set(name, others)
    next?.grant()
  }

  async query(): Promise<LockManagerSnapshot> {
    const held = [...this.#held.keys()].map((name) => ({ name }))
    const pending = [...this.#waiting].flatMap(([name, requests]) => requests.map(() => ({ name })))
    return { held, pending }
  }

  forget(page: NearPage): void {
    for (const [name, requests] of this.#waiting)
      this.#waiting.set(
        name,
        requests.filter((request) => request.page !== page),
      )
    for (const [name, request] of [...this.#held]) if (request.page === page) this.#passOn(name)
  }
}
