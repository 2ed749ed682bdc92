/*
 * Maps file paths to the buttons of the chat page, drawn as SVG text. Most icons go through
 * shortcut, which scales a 24-unit drawing by 1.133 to about 27.2 and moves it in by 3.4, so that
 * it sits centred in 34. The back, title and more buttons are drawn directly in their own sizes.
 */
import { picture, rounded } from './picture.mjs'

const ink = '#3d464f'

/**
 * The width is in the units of the content, so a surrounding scale thickens it too: 1.5 inside a
 * shortcut comes out as about 1.7.
 */
const stroke = (width, content, colour = ink) =>
  `<g ${rounded} stroke="${colour}" stroke-width="${width}">${content}</g>`

/** Lines of 24 by 24 over a body that is softly filled, as in the companion's menu. */
const shortcut = (body, marks = '') =>
  picture(
    34,
    34,
    `<g transform="translate(3.4 3.4) scale(1.133)">${stroke(1.5, `<g fill="#dcf7e6">${body}</g>${marks}`)}</g>`,
  )

/**
 * The centres are 6.5 apart and the radius is 1.9, so the row runs from 3.6 to 20.4, centred in
 * 24.
 */
const dots = [5.5, 12, 18.5].map((x) => `<circle cx="${x}" cy="12" r="1.9" fill="${ink}"/>`).join('')

/**
 * In a shortcut the first argument gets the pale green fill and the second only lines, drawn later
 * and so on top.
 */
export const chatButtons = {
  'chat/figma_back_button.png': picture(
    36,
    36,
    `<rect width="36" height="36" rx="10" fill="#f5f6f8"/>${stroke(2, '<path d="M20.5 12.5 15 18l5.5 5.5"/>', '#2d3436')}`,
  ),
  'chat/figma_icon_title_down.png': picture(
    24,
    24,
    `<circle cx="12" cy="12" r="10" fill="#eef1f4"/>${stroke(2, '<path d="m8 10.5 4 4 4-4"/>')}`,
  ),
  'chat/figma_icon_more.png': picture(24, 24, dots),
  'chat/figma_icon_call.png': shortcut(
    '<path d="M6.3 3.5h1.9c.7 0 1.3.5 1.5 1.2l.6 2.6c.1.6-.1 1.2-.6 1.5L8.2 9.9a12 12 0 0 0 5.9 5.9l1.1-1.5c.3-.5.9-.7 1.5-.6l2.6.6c.7.2 1.2.8 1.2 1.5v1.9a2.8 2.8 0 0 1-2.9 2.8C10.2 20.1 3.9 13.8 3.5 6.4a2.8 2.8 0 0 1 2.8-2.9z"/>',
    '<path d="M14 3.8a6.5 6.5 0 0 1 6.2 6.2M14 7.4a3 3 0 0 1 2.6 2.6"/>',
  ),
  'chat/figma_icon_image.png': shortcut(
    '<rect x="3" y="4" width="18" height="16" rx="4"/>',
    '<path d="m3.8 16.6 4.6-4 3.8 3.4 3-2.5 4.9 3.7M8.6 8.8h.01"/>',
  ),
  'chat/figma_icon_gift.png': shortcut(
    '<path d="M4.5 11h15v7.5a2.5 2.5 0 0 1-2.5 2.5H7a2.5 2.5 0 0 1-2.5-2.5zM4.5 7.2h15A1.5 1.5 0 0 1 21 8.7V11H3V8.7a1.5 1.5 0 0 1 1.5-1.5z"/>',
    '<path d="M12 7.2V21M12 7C11 3.5 6.8 2.8 6.8 5.2 6.8 6.8 9.5 7 12 7s5.2-.2 5.2-1.8C17.2 2.8 13 3.5 12 7z"/>',
  ),
  'chat/figma_icon_camera.png': shortcut(
    '<path d="M5.5 6.7h2l1.2-1.9A1.8 1.8 0 0 1 10.2 4h3.6c.6 0 1.2.3 1.5.8l1.2 1.9h2A2.8 2.8 0 0 1 21.3 9.5v7.7a2.8 2.8 0 0 1-2.8 2.8h-13a2.8 2.8 0 0 1-2.8-2.8V9.5a2.8 2.8 0 0 1 2.8-2.8z"/>',
    '<circle cx="12" cy="13" r="3.6"/>',
  ),
  'chat/figma_icon_mic.png': shortcut(
    '<rect x="8.5" y="2.8" width="7" height="11.4" rx="3.5"/>',
    '<path d="M5 11.3a7 7 0 0 0 14 0M12 18.3v2.8M9 21.1h6"/>',
  ),
}
