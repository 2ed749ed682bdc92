import { type Clock, systemClock } from '../../../platform/clock/clock'
import { browserNetwork, servicesReached } from '../../../platform/network/network'

/** For what couldn't be loaded: again after 2, 4, 8 … s, and at once when the way to it is back. The result ends it. */
export function tryAgain(attempt: () => void, clock: Pick<Clock, 'after'> = systemClock): () => void {
  let waitMs = 1_000
  let stopWaiting = () => {}
  const wait = () => {
    waitMs *= 2
    stopWaiting = clock.after(waitMs, () => {
      wait()
      attempt()
    })
  }
  wait()
  const stopListening = [browserNetwork.onChange(attempt), servicesReached.listen(attempt)]
  return () => {
    stopWaiting()
    for (const stop of stopListening) stop()
  }
}
