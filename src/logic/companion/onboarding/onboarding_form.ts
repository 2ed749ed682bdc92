import { Lifetime } from '../../../lib_base/controller/lifetime'

/** A form that begins with what the back end knows. What the user has changed stays until the back end has it. */
export abstract class OnboardingForm extends Lifetime {
  #begun: string | undefined

  /** All that the user can change, to tell whether they have. */
  protected abstract readonly entries: readonly unknown[]
  protected abstract fillIn(): void

  get isEdited(): boolean {
    return this.#begun !== undefined && this.#begun !== this.#written()
  }

  applyDefaults(): void {
    if (this.isEdited) return
    this.fillIn()
    this.#begun = this.#written()
  }

  /** The back end has taken it: the next defaults may replace it. */
  accepted(): void {
    this.#begun = this.#written()
  }

  #written(): string {
    return JSON.stringify(this.entries)
  }
}
