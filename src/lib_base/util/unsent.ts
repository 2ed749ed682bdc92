interface Kept<Thing> {
  readonly key: string
  readonly thing: Thing
}

/** Who has left so many lying won't come back for the first. */
const most = 10

/**
 * What somebody wrote or recorded and couldn't send: it is there again when they try once more, also on a new page.
 * `what` names all that it belongs to, with who made it: nobody else who signs in on this phone finds it.
 *
 *   const reviews = new Unsent<ReviewForm>()
 *   const form = await ask(reviews.find([userId, orderId]))
 *   reviews.keep([userId, orderId], form)
 *   await service.review(orderId, form)
 *   reviews.forget(form)
 */
export class Unsent<Thing> {
  #kept: readonly Kept<Thing>[] = []

  /** Whatever goes, however it goes, is handed to `onGone`. */
  constructor(private readonly onGone: (thing: Thing) => void = () => {}) {}

  find(what: readonly unknown[]): Thing | undefined {
    const key = JSON.stringify(what)
    return this.#kept.find((each) => each.key === key)?.thing
  }

  /** In the place of what was there for the same. */
  keep(what: readonly unknown[], thing: Thing): void {
    const key = JSON.stringify(what)
    this.#retain([...this.#kept.filter((each) => each.key !== key), { key, thing }].slice(-most))
  }

  /** It has been sent, or nobody wants it any more. */
  forget(thing: Thing | undefined): void {
    this.#retain(this.#kept.filter((each) => each.thing !== thing))
  }

  #retain(kept: readonly Kept<Thing>[]): void {
    const gone = this.#kept.filter(({ thing }) => !kept.some((each) => each.thing === thing))
    this.#kept = kept
    for (const { thing } of gone) this.onGone(thing)
  }
}
