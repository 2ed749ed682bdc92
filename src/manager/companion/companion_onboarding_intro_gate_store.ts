import { registry } from '../../lib_base/controller/registry'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import { UserManager } from '../user/user_manager'

/** Remembers on this phone who has agreed to the code of conduct for companions. */
export class CompanionOnboardingIntroGateStore {
  constructor(
    private readonly users: Pick<UserManager, 'userId'> = registry.find(UserManager),
    private readonly preferences: Preferences = browserPreferences,
  ) {}

  loadAccepted(): boolean {
    return this.preferences.get(this.#key) === 'true'
  }

  persistAccepted(): void {
    this.preferences.set(this.#key, 'true')
  }

  get #key(): string {
    return `veltrano_companion_onboarding_intro_gate_v1:${this.users.userId.trim() || 'anonymous'}`
  }
}
