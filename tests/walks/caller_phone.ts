import { AppPhone } from '../support/near/app_phone'
import type { SoundTown } from '../support/near/sound_town'
import { CallerWindow } from './caller_window'

/** Somebody's phone, on which they call others. */
export class CallerPhone extends AppPhone<CallerWindow> {
  declare readonly town: SoundTown
  /** Calls whose last word may have been lost, since their window was closed or their user has signed out. */
  readonly abandonedCallIds = new Set<string>()

  /** The app begins anew, once its page has loaded. */
  startAnew(): void {
    this.clock.after(500, () => this.openWindow())
  }

  protected override createWindow(): CallerWindow {
    return new CallerWindow(this)
  }
}
