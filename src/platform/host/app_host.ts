/** Errors that nothing in the app caught. The browser then says nothing of them itself. */
export function onUncaughtErrors(listeners: {
  readonly thrown: (error: unknown) => void
  readonly rejected: (error: unknown) => void
}): void {
  window.addEventListener('error', (event) => {
    // Without an error object it is a notice of the browser's own, or of a script that isn't the app's.
    if (!event.error) return
    event.preventDefault()
    listeners.thrown(event.error)
  })
  window.addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    listeners.rejected(event.reason)
  })
}

/**
 * Ends the app. A browser closes only windows that a page opened; any other is left empty. An installed app has no
 * address bar to leave by, so it begins anew.
 */
export function exitApp(): void {
  leaveUnasked()
  window.close()
  const isInstalled = window.matchMedia('(display-mode: standalone)').matches
  window.location.replace(isInstalled ? '/' : 'about:blank')
}

/** Loads the app anew, unless it can't be reached now. */
export async function restartApp(): Promise<void> {
  if (await canBeLoaded()) reload()
}

/**
 * The same for what doesn't load otherwise, if somebody still waits for it by then. Who would lose a call, an upload or
 * what is marked as `data-unsaved` is asked, and not by `beforeunload`: iPhones know none.
 */
export async function restartToLoad(isWanted: () => boolean): Promise<void> {
  if (!(await canBeLoaded()) || !isWanted()) return
  const wouldLose = reasonsToStay.size > 0 || document.querySelector('[data-unsaved]') !== null
  if (wouldLose && !window.confirm('需要重新加载应用。正在进行的通话和还没发出的内容会丢失，继续吗？')) return
  reload()
}

const canBeLoaded = () =>
  fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

function reload(): void {
  leaveUnasked()
  window.location.reload()
}

/** Whether a page of the app's own shows it in a frame. */
export function isInsideItself(): boolean {
  try {
    return window.parent !== window && window.parent.location.origin === window.location.origin
  } catch {
    // A page of another site doesn't tell its address.
    return false
  }
}

/** The window closes, or loads something anew. What is to be said must be said at once. */
export function onAppLeft(listener: () => void): () => void {
  window.addEventListener('pagehide', listener)
  return () => window.removeEventListener('pagehide', listener)
}

const reasonsToStay = new Set<object>()
const ask = (event: Event) => event.preventDefault()

/**
 * For what ends with the window, and wouldn't on a phone when the user goes back: a seat, a call, an upload. Until the
 * result is called, the browser asks before it closes the window or loads something else.
 */
export function askBeforeLeaving(): () => void {
  const reason = {}
  if (reasonsToStay.size === 0) globalThis.addEventListener?.('beforeunload', ask)
  reasonsToStay.add(reason)
  return () => {
    reasonsToStay.delete(reason)
    if (reasonsToStay.size === 0) leaveUnasked()
  }
}

/** What the app does itself isn't up to the user, such as signing out in every window. */
const leaveUnasked = () => globalThis.removeEventListener?.('beforeunload', ask)
