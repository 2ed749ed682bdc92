import type { EdgeInsets } from './edge_insets'

/** Where the round avatar sits in a frame whose own hole isn't known. */
export const fallbackFrameInsets = (side: number): EdgeInsets => ({
  left: side / 9,
  top: side / 7,
  right: side / 9,
  bottom: (side * 5) / 63,
})
