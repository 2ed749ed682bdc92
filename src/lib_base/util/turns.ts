/** One piece of work after another, in the order in which they come. A failure reaches only who asked for that work. */
export class Turns {
  #last: Promise<unknown> = Promise.resolve()

  run<T>(work: () => T | Promise<T>): Promise<T> {
    const turn = this.#last.then(work)
    this.#last = turn.catch(() => {})
    return turn
  }
}
