import { stepBack } from './step_back'

/** The system's back key. The app keeps as many steps on it as there are routes to go back from. */
export interface BackStack {
  /** How many steps back the app can take now. */
  setDepth(depth: number): void
  /** Called when the user goes back one step. The app then says the new depth. */
  onBack(listener: () => void): void
}

export const noBackStack: BackStack = { setDepth() {}, onBack() {} }

/** Keeps the browser's history as long as the app's stack, whatever the order of steps and back keys. */
export class BrowserBackStack implements BackStack {
  #wanted = 0
  #actual: number
  #moving = false
  #listener: () => void = () => {}

  constructor(private readonly window: Window) {
    // After a reload the history still holds the steps of the earlier run; they are taken back.
    this.#actual = depthOf(window.history.state)
    window.addEventListener('popstate', (event) => this.#popped(depthOf(event.state)))
  }

  setDepth(depth: number): void {
    this.#wanted = depth
    this.#reconcile()
  }

  onBack(listener: () => void): void {
    this.#listener = listener
  }

  #popped(depth: number): void {
    const wasBackKey = !this.#moving && depth < this.#actual
    this.#moving = false
    this.#actual = depth
    if (wasBackKey) this.#listener()
    this.#reconcile()
  }

  #reconcile(): void {
    if (this.#moving) return
    while (this.#actual < this.#wanted) this.window.history.pushState({ depth: ++this.#actual }, '')
    if (this.#actual > this.#wanted) {
      this.#moving = true
      stepBack(this.window.history, this.#actual - this.#wanted)
    }
  }
}

const depthOf = (state: unknown): number =>
  typeof state === 'object' && state !== null && 'depth' in state && typeof state.depth === 'number'
    ? state.depth
    : 0
