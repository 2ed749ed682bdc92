import { stepBack } from './step_back'

/** The system's back key. The app keeps as many steps on it as there are routes to go back from. */
export interface BackStack {
  /** How many steps back the app can take now. */
  setDepth(depth: number): void
  /** Called for each press of the back key. The app then says the new depth. */
  onBack(listener: () => void): void
}

export const noBackStack: BackStack = { setDepth() {}, onBack() {} }

/**
 * Keeps the browser's history as long as the app's stack. The browser goes back in its own time, and the user may
 * press the key meanwhile: so one move is under way at a time, and what is missing after it is made up then.
 */
export class BrowserBackStack implements BackStack {
  /** How many steps the app wants. */
  #wanted = 0
  /** The step where the browser stands, or will when the move under way has ended. */
  #step: number
  #isBusy = false
  #listener: () => void = () => {}

  constructor(private readonly window: Pick<Window, 'history' | 'addEventListener'>) {
    // After a reload the history still holds the steps of the earlier run; they are taken back.
    this.#step = stepOf(window.history.state)
    window.addEventListener('popstate', (event) => this.#arrive(stepOf(event.state)))
  }

  setDepth(depth: number): void {
    this.#wanted = depth
    this.#makeUp()
  }

  onBack(listener: () => void): void {
    this.#listener = listener
  }

  #arrive(step: number): void {
    const presses = this.#step - step
    this.#step = step
    this.#isBusy = true
    for (let press = 0; press < presses; press++) this.#listener()
    this.#isBusy = false
    this.#makeUp()
  }

  #makeUp(): void {
    if (this.#isBusy) return
    const { history } = this.window
    // The entry itself knows its step: what we believe may be overtaken by a key press that is still on its way.
    let here = stepOf(history.state)
    while (here < this.#wanted) history.pushState({ step: ++here }, '')
    this.#step = this.#wanted
    if (here === this.#wanted) return
    this.#isBusy = true
    stepBack(history, here - this.#wanted, () => {
      // Nothing of the app lies behind: its steps begin here.
      history.replaceState({ step: 0 }, '')
      this.#isBusy = false
      this.#makeUp()
    })
  }
}

const stepOf = (state: unknown): number =>
  typeof state === 'object' && state !== null && 'step' in state && typeof state.step === 'number'
    ? state.step
    : 0
