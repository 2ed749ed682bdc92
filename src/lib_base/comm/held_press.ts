/** A finger that moves more wants to scroll. */
const slopPx = 8

/** Waits for a finger that holds still. */
export class HeldPress {
  #start: PointerEvent | undefined
  #timer: ReturnType<typeof setTimeout> | undefined

  get isWaiting(): boolean {
    return this.#start !== undefined
  }

  begin(event: PointerEvent, holdMs: number, onHeld: () => void): void {
    this.end()
    this.#start = event
    this.#timer = setTimeout(() => {
      this.#start = undefined
      onHeld()
    }, holdMs)
  }

  move({ clientX, clientY }: PointerEvent): void {
    if (!this.#start) return
    if (Math.hypot(clientX - this.#start.clientX, clientY - this.#start.clientY) > slopPx) this.end()
  }

  end(): void {
    clearTimeout(this.#timer)
    this.#start = undefined
  }
}
