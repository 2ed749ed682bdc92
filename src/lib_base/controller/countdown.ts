import { Lifetime } from './lifetime'
import { reactive } from './reactive'

/** Counts whole seconds down to zero, such as until a code can be asked for again. */
export class Countdown extends Lifetime {
  @reactive accessor secondsLeft = 0
  #stop = () => {}

  start(seconds: number): void {
    this.cancel()
    // A phone that slept wakes up with the right number.
    const end = this.clock.now() + seconds * 1000
    this.secondsLeft = seconds
    this.#stop = this.every(1000, () => {
      const left = Math.round((end - this.clock.now()) / 1000)
      this.secondsLeft = Math.max(0, Math.min(left, this.secondsLeft - 1))
      if (this.secondsLeft === 0) this.#stop()
    })
  }

  cancel(): void {
    this.#stop()
    this.secondsLeft = 0
  }
}
