import { linear } from '../svg.mjs'
import { picture, rounded, sign } from './picture.mjs'

/**
 * In the avatar, later shapes cover earlier ones: shoulders, head, headset, then the face. The
 * shoulders run down to y 104, past the edge at 100, so no gap shows below them.
 */
export const orders = {
  'order/center/feeling_like.png': picture(24, 24, sign('1f970', 0, 0, 24)),
  'order/center/feeling_dislike.png': picture(24, 24, sign('1f623', 0, 0, 24)),
  // A companion without a picture: somebody with a headset.
  'order/center/default_companion_avatar.webp': picture(
    100,
    100,
    `<defs>${linear('g', ['#8af0a8', '#23c562'])}</defs><rect width="100" height="100" fill="url(#g)"/>
<path d="M14 104c2-26 16-37 36-37s34 11 36 37Z" fill="#fff"/><circle cx="50" cy="43" r="19" fill="#fff"/>
<g ${rounded} stroke="#128a45" stroke-width="4"><path d="M28 44a22 22 0 0 1 44 0"/><path d="M72 50c0 9-6 13-14 13"/></g>
<rect x="24" y="41" width="9" height="15" rx="4.5" fill="#128a45"/><rect x="67" y="41" width="9" height="15" rx="4.5" fill="#128a45"/>
<g ${rounded} stroke="#128a45" stroke-width="3"><path d="M43.5 42v.1M56.5 42v.1M45 50c3 3 7 3 10 0"/></g>`,
  ),
}
