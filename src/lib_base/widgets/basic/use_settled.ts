import { useEffect, useState } from 'preact/hooks'

type Value = string | number | boolean

/**
 * False for a moment after what decides which buttons stand where has changed. A tap that comes then was meant for what
 * stood there before: it may be the second half of a double tap, or somebody else has changed something. For what comes by
 * itself, tell what was there before.
 */
export function useSettled(now: Value, before: Value = now): boolean {
  const [settled, settle] = useState(before)
  useEffect(() => {
    const timer = setTimeout(() => settle(now), 500)
    return () => clearTimeout(timer)
  }, [now])
  return settled === now
}
