/** Work that succeeds once. Who asks meanwhile or later gets the same outcome; after a failure it is tried again. */
export class Once<T = void> {
  #outcome: Promise<T> | undefined

  run(work: () => Promise<T>): Promise<T> {
    this.#outcome ??= (async () => work())().catch((error) => {
      this.#outcome = undefined
      throw error
    })
    return this.#outcome
  }
}
