import { useState } from 'preact/hooks'

/**
 * For `data-unsaved` on what shows something that the user writes: true while that isn't what it began with. Who would
 * lose it is asked before the app starts anew.
 */
export function useUnsaved(text: string): true | undefined {
  const [first] = useState(text)
  return (text.trim() !== '' && text !== first) || undefined
}
