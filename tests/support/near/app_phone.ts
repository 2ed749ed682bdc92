import type { Dice } from '../../../sandbox/core/dice'
import { memorySecureStore } from '../../../src/platform/secure_store/secure_store'
import { BadLine } from '../bad_line'
import type { AppWindow } from './app_window'
import { NearPhone } from './near_page'
import type { NearTown } from './near_town'

/**
 * Somebody's phone with the app on it, in however many windows. All of them have the phone's line.
 *
 *   const clock = newNearWorld()
 *   const town = new NearTown(clock, 'sandbox')
 *   const phone = new ChatPhone('ann', town.person('ann'), town, dice)
 *   phone.signIn()
 *   await clock.pass(1_000)
 */
export abstract class AppPhone<Window extends AppWindow = AppWindow> extends NearPhone {
  readonly line: BadLine
  readonly secrets = memorySecureStore()
  /** Undefined while nobody is signed in. */
  account: ReturnType<NearTown['signIn']> | undefined
  /** Messaging has signed them out as if they had signed in elsewhere, and they hadn't. */
  wasPutOut = false
  #windows: readonly Window[] = []

  constructor(
    name: string,
    readonly userId: string,
    readonly town: NearTown,
    dice: Dice,
    skewMs?: number,
  ) {
    super(name, town.clock, skewMs)
    this.line = new BadLine(town, dice, town.clock)
  }

  protected abstract createWindow(): Window

  /** Those that are open. */
  get windows(): readonly Window[] {
    return this.#windows.filter(({ page }) => !page.isGone)
  }

  /** The one that the user turned to last. */
  get window(): Window | undefined {
    return this.windows.find(({ page }) => page.isFocused)
  }

  openWindow(): Window {
    const window = this.createWindow()
    this.#windows = [...this.windows, window]
    window.open()
    return window
  }

  /** Only the window in front hears of it. */
  setNetwork(isOnline: boolean): void {
    this.line.set(isOnline ? 'open' : 'cut')
    for (const { page } of this.windows) page.isOnline = isOnline
    this.window?.page.tellNetwork()
  }

  signIn(): void {
    this.account = this.town.signIn(this.userId, this.name)
    if (!this.window) this.openWindow()
    else for (const window of this.windows) void window.begin()
  }

  /** The messaging service has thrown this phone out for another one. */
  putOut(): void {
    if (this.account && this.town.isSignedIn(this.account)) this.wasPutOut = true
    this.signOut()
  }

  /** Who signs out is so in every window. */
  signOut(): void {
    this.account = undefined
    for (const window of this.windows) void window.end()
  }
}
