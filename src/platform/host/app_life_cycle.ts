/** A phone may freeze or end the app while it is hidden. */
export type AppLifeCycleState = 'resumed' | 'hidden'

export interface AppLifeCycle {
  readonly state: AppLifeCycleState
  onChange(listener: (state: AppLifeCycleState) => void): () => void
}

export const browserLifeCycle: AppLifeCycle = {
  get state() {
    return document.visibilityState === 'visible' ? 'resumed' : 'hidden'
  },
  onChange(listener) {
    const tell = () => listener(browserLifeCycle.state)
    document.addEventListener('visibilitychange', tell)
    return () => document.removeEventListener('visibilitychange', tell)
  },
}
