import { asMap, type JsonMap, readEncodedMap, readText } from '../../lib_base/util/record_reader'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'

/** Keeps on this phone what a user has filled into a form of the onboarding and not sent yet. */
export class CompanionOnboardingDraftStore {
  readonly #key: string

  constructor(
    form: 'profile' | 'skill',
    userId: string,
    private readonly preferences: Preferences = browserPreferences,
  ) {
    this.#key = `veltrano_companion_onboarding_${form}_draft_v1:${userId}`
  }

  /** `begun` is what the form begins with. A draft that began with something else isn't given. */
  load(begun: string): JsonMap | undefined {
    const draft = readEncodedMap(this.preferences.get(this.#key))
    return draft && readText(draft.begun) === begun ? asMap(draft.entries) : undefined
  }

  save(begun: string, entries: JsonMap): void {
    this.preferences.set(this.#key, JSON.stringify({ begun, entries }))
  }

  remove(): void {
    this.preferences.remove(this.#key)
  }
}
