import { batch } from '@preact/signals'
import { Lifetime } from '../../../lib_base/controller/lifetime'
import type { JsonMap } from '../../../lib_base/util/record_reader'
import type { CompanionOnboardingDraftStore } from '../../../manager/companion/companion_onboarding_draft_store'
import type { Clock } from '../../../platform/clock/clock'

/**
 * A form that begins with what the back end knows. What the user has changed stays until the back end has it, also when
 * they leave the onboarding or the app meanwhile.
 */
export abstract class OnboardingForm extends Lifetime {
  #begun: string | undefined
  #isKept = false

  constructor(
    private readonly draft: CompanionOnboardingDraftStore,
    clock?: Clock,
  ) {
    super(clock)
  }

  /** All that the user can change, to tell whether they have. */
  protected abstract readonly entries: JsonMap
  protected abstract fillIn(): void
  /** Puts the entries of a stored draft in the place of what `fillIn` has just filled in. */
  protected abstract restore(entries: JsonMap): void

  get isEdited(): boolean {
    return this.#begun !== undefined && this.#begun !== this.#written()
  }

  applyDefaults(): void {
    if (this.isEdited) return
    batch(() => {
      this.fillIn()
      this.#begun = this.#written()
      const entries = this.draft.load(this.#begun)
      if (entries) this.restore(entries)
    })
    if (this.#isKept) return
    this.#isKept = true
    this.effect(() => this.#keep())
  }

  /** The back end has what was filled in, so the next defaults may replace it. */
  accepted(): void {
    this.#begun = this.#written()
    this.#keep()
  }

  #keep(): void {
    if (this.#begun !== undefined && this.isEdited) this.draft.save(this.#begun, this.entries)
    else this.draft.remove()
  }

  #written(): string {
    return JSON.stringify(this.entries)
  }
}
