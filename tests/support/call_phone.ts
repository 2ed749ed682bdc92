import { AppPhone } from './app_phone'
import { CallWindow } from './call_window'

/** Somebody's phone, on which they call others. */
export class CallPhone extends AppPhone<CallWindow> {
  /** Calls whose last word may have been lost, since their window was closed or their user has signed out. */
  readonly abandonedCallIds = new Set<string>()

  protected override createWindow(): CallWindow {
    return new CallWindow(this)
  }
}
