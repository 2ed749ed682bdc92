import { useEffect, useReducer } from 'preact/hooks'
import { useRoute } from '../../../lib_base/routers/route_context'
import { readCachedServerNowUtc } from '../../../service/system/server_time'

/**
 * How many seconds there are left until a moment of the server's clock, in epoch milliseconds. It counts down by itself
 * while its page can be seen.
 */
export function useSecondsLeft(deadline = 0): number {
  const isSeen = useRoute()?.isVisible !== false
  const [, look] = useReducer((times: number) => times + 1, 0)
  const left = Math.max(0, deadline - (readCachedServerNowUtc() ?? Date.now()))
  useEffect(() => {
    if (!isSeen || left === 0) return
    const timer = setTimeout(() => look(undefined), (left % 1000) + 1)
    return () => clearTimeout(timer)
  }, [isSeen, left])
  return Math.floor(left / 1000)
}
