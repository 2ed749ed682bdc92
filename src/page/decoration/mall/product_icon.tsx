/*
 * Keeps one drawing for each decoration type and paints the one asked for as a small icon, hidden
 * from screen readers.
 */
import type { DecorationMallTabType } from '../../../model/decoration/decoration_mall_tabs'

/**
 * `Record` asks for each type, so a new one doesn't compile until it has a path here. Paths must
 * fit the 24 by 24 view box below, which is scaled up to 34.
 */
const drawings: Readonly<Record<DecorationMallTabType, string>> = {
  avatarFrame:
    'M7 4h10a3 3 0 0 1 3 3v10a3 3 0 0 1-3 3H7a3 3 0 0 1-3-3V7a3 3 0 0 1 3-3Zm0 2.2a.8.8 0 0 0-.8.8v10c0 .4.4.8.8.8h10c.4 0 .8-.4.8-.8V7a.8.8 0 0 0-.8-.8Z',
  chatBubble:
    'M5 3h14a2.5 2.5 0 0 1 2.5 2.5v9A2.5 2.5 0 0 1 19 17H8l-3.7 3.6c-.7.7-1.8.2-1.8-.8V5.5A2.5 2.5 0 0 1 5 3Z',
  entryBanner:
    'M5 3h14v2.5H5Zm-.5 5h15A1.5 1.5 0 0 1 21 9.5v5a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 14.5v-5A1.5 1.5 0 0 1 4.5 8ZM5 18.5h14V21H5Z',
  mount:
    'M10 4l2 5.5L17.5 11.5 12 13.5 10 19l-2-5.5L2.5 11.5 8 9.5Zm8.5 9 1 2.5 2.5 1-2.5 1-1 2.5-1-2.5-2.5-1 2.5-1ZM18 3l.8 2.2L21 6l-2.2.8L18 9l-.8-2.2L15 6l2.2-.8Z',
}

/** Stands for a decoration without a picture. */
export const ProductIcon = ({ type }: { readonly type: DecorationMallTabType }) => (
  <svg width="34" height="34" viewBox="0 0 24 24" fill="#fffffff5" aria-hidden="true">
    <path d={drawings[type]} />
  </svg>
)
