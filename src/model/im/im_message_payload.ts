import { type JsonMap, pick, readEncodedMap } from '../../lib_base/util/record_reader'

/** Wrappers around wrappers come only from someone who means harm. */
const maxDepth = 8

/**
 * A custom message's field map, given as a map or as JSON text, taken out of the wrappers that senders put around
 * it. `isPayload` says when a map is to be taken as it is, although it looks like a wrapper.
 */
export function decodePayload(
  value: unknown,
  isPayload: (map: JsonMap) => boolean = () => false,
): JsonMap | undefined {
  let payload = readEncodedMap(value)
  for (let depth = 0; payload && !isPayload(payload) && depth < maxDepth; depth++) {
    const inner = readEncodedMap(pick(payload, 'content', 'data', 'payload'))
    if (!inner) break
    payload = inner
  }
  return payload
}
