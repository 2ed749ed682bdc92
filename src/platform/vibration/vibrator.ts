/** Shakes the phone. */
export interface Vibrator {
  /** False on a device that can't, and before the user has touched the page. */
  vibrate(ms: number): boolean
  cancel(): void
}

export const browserVibrator: Vibrator = {
  // A browser reports it as an error when a page tries before it was touched.
  vibrate: (ms) => navigator.userActivation?.hasBeenActive === true && navigator.vibrate?.(ms) === true,
  cancel: () => void browserVibrator.vibrate(0),
}
