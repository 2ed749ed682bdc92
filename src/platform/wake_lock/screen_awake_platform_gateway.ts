/** Keeps the screen on, or lets it dim and lock as usual. */
export interface ScreenAwakePlatformGateway {
  /** Throws when the system doesn't follow. */
  setEnabled(enabled: boolean): Promise<void>
}

let lock: WakeLockSentinel | undefined

/** The browser drops the lock by itself whenever the page is hidden. */
export const browserWakeLock: ScreenAwakePlatformGateway = {
  async setEnabled(enabled) {
    if (enabled === (lock !== undefined && !lock.released)) return
    if (enabled) lock = await navigator.wakeLock.request('screen')
    else await lock?.release()
  },
}
