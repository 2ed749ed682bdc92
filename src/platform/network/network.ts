/** What the system says about the network. It may be wrong: a service on this machine needs none. */
export interface Network {
  readonly isOnline: boolean
  /** Called when the network comes or goes, and when the user comes back to the app. */
  onChange(listener: () => void): () => void
}

export const browserNetwork: Network = {
  get isOnline() {
    return navigator.onLine
  },
  onChange(listener) {
    const listening = new AbortController()
    const { signal } = listening
    window.addEventListener('online', listener, { signal })
    window.addEventListener('offline', listener, { signal })
    const onVisibility = () => document.visibilityState === 'visible' && listener()
    document.addEventListener('visibilitychange', onVisibility, { signal })
    return () => listening.abort()
  },
}
