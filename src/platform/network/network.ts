import { EventStream } from '../../lib_base/util/event_stream'

/** What the system says about the network. It may be wrong: a service on this machine needs none. */
export interface Network {
  readonly isOnline: boolean
  /** Called when the network comes or goes while the user is in the app, and when the user comes back to it. */
  onChange(listener: () => void): () => void
}

export const browserNetwork: Network = {
  get isOnline() {
    return navigator.onLine
  },
  onChange(listener) {
    const listening = new AbortController()
    const { signal } = listening
    const onChange = () => document.visibilityState === 'visible' && listener()
    window.addEventListener('online', onChange, { signal })
    window.addEventListener('offline', onChange, { signal })
    document.addEventListener('visibilitychange', onChange, { signal })
    // Two windows side by side are both visible, so only the focus tells that the user comes back to one.
    window.addEventListener('focus', onChange, { signal })
    return () => listening.abort()
  },
}

/**
 * The way to the services is there: messaging has connected. The system says nothing when only that way was gone, such
 * as behind a router that had lost its own line.
 */
export const servicesReached = new EventStream<void>()
