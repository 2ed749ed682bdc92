/*
 * Draws the icons of two profile menus, one from emoji and one from line drawings, together with
 * badges, arrows and other small marks. Both menus start as tables of names; `named` turns each
 * table into paths and pictures, and the results are spread into one object. `line` and `small`
 * are exported because the settings pictures are drawn with them too.
 */
import { linear } from '../svg.mjs'
import { font, picture, rounded, sign } from './picture.mjs'

/** The player's menu: things in three dimensions. */
const signs = {
  diamond: '1f48e',
  coupon: '1f39f-fe0f',
  order: '1f4cb',
  gift: '1f381',
  eye: '1f440',
  heart: '1f49a',
  verify: '1faaa',
  dress: '1f451',
  companion: '1f3ae',
  invite: '1f48c',
  service: '1f3a7',
  feedback: '1f4dd',
  settings: '2699-fe0f',
}

/** The companion's menu: lines of 24 by 24 over a `body` that is softly filled. */
const drawings = {
  income: [
    '<circle cx="12" cy="12" r="9"/>',
    '<path d="m8.7 7.6 3.3 4.2 3.3-4.2M12 11.8v5M9.2 12.6h5.6M9.2 15h5.6"/>',
  ],
  service: [
    '<rect x="3" y="12" width="4.2" height="6.5" rx="2.1"/><rect x="16.8" y="12" width="4.2" height="6.5" rx="2.1"/>',
    '<path d="M4 12a8 8 0 0 1 16 0M19 18.5c-.3 1.7-2 2.7-5 2.7"/>',
  ],
  settings: [
    '<path d="M10.5 3.2a3 3 0 0 1 3 0l5 2.9a3 3 0 0 1 1.5 2.6v5.8a3 3 0 0 1-1.5 2.6l-5 2.9a3 3 0 0 1-3 0l-5-2.9A3 3 0 0 1 4 14.5V8.7a3 3 0 0 1 1.5-2.6z"/>',
    '<circle cx="12" cy="11.6" r="2.9"/>',
  ],
  skill: [
    '<path d="M7.6 6.3h8.8c3 0 4.5 2.5 5 6.3.5 3.5-.3 5.7-2.3 5.7-1.6 0-2.3-2.5-3.9-2.5H8.8c-1.6 0-2.3 2.5-3.9 2.5-2 0-2.8-2.2-2.3-5.7.5-3.8 2-6.3 5-6.3z"/>',
    '<path d="M7 11.2h3.2M8.6 9.6v3.2M15 12.2h.01M17.2 10.2h.01"/>',
  ],
  dynamic: [
    '<rect x="3" y="4" width="18" height="16" rx="4"/>',
    '<path d="m3.8 16.6 4.6-4 3.8 3.4 3-2.5 4.9 3.7M8.6 8.8h.01"/>',
  ],
  order: [
    '<rect x="4.5" y="4" width="15" height="17" rx="3.5"/>',
    '<path d="M9 3.8h6M8.5 10.5h7M8.5 14.8h4.5"/>',
  ],
  visitor: [
    '<path d="M2.8 12C5.3 7.6 8.5 5.5 12 5.5s6.7 2.1 9.2 6.5c-2.5 4.4-5.7 6.5-9.2 6.5S5.3 16.4 2.8 12z"/>',
    '<circle cx="12" cy="12" r="2.9"/>',
  ],
  note: [
    '<path d="M7.5 3.5h9a3 3 0 0 1 3 3v7.5l-6.5 6.5H7.5a3 3 0 0 1-3-3v-11a3 3 0 0 1 3-3z"/>',
    '<path d="M19.3 14H15a2 2 0 0 0-2 2v4.3M8.3 8.5h7M8.3 12h4"/>',
  ],
  real_name: [
    '<path d="m12 2.8 7.8 2.9v5.6c0 4.9-3.2 8-7.8 9.9-4.6-1.9-7.8-5-7.8-9.9V5.7z"/>',
    '<path d="m8.6 11.8 2.5 2.5 4.4-4.7"/>',
  ],
  gift: [
    '<path d="M4.5 11h15v7.5a2.5 2.5 0 0 1-2.5 2.5H7a2.5 2.5 0 0 1-2.5-2.5zM4.5 7.2h15A1.5 1.5 0 0 1 21 8.7V11H3V8.7a1.5 1.5 0 0 1 1.5-1.5z"/>',
    '<path d="M12 7.2V21M12 7C11 3.5 6.8 2.8 6.8 5.2 6.8 6.8 9.5 7 12 7s5.2-.2 5.2-1.8C17.2 2.8 13 3.5 12 7z"/>',
  ],
  fan: [
    '<circle cx="9" cy="8.2" r="3.8"/><path d="M2.6 19.5c.5-3.5 3-5.4 6.4-5.4s5.9 1.9 6.4 5.4z"/>',
    '<path d="M16 4.9a3.6 3.6 0 0 1 0 6.7M18.3 14.6c1.7.8 2.8 2.4 3.1 4.7"/>',
  ],
  score: ['<path d="m12 3 2.7 5.6 6.1.8-4.5 4.3 1.1 6.1-5.4-3-5.4 3 1.1-6.1-4.5-4.3 6.1-.8z"/>', ''],
  voice_room: [
    '<rect x="8.5" y="2.8" width="7" height="11.4" rx="3.5"/>',
    '<path d="M5 11.3a7 7 0 0 0 14 0M12 18.3v2.8M9 21.1h6"/>',
  ],
  invite: [
    '<rect x="2.8" y="5" width="18.4" height="14" rx="3.5"/>',
    '<path d="m4.2 7.5 6.3 4.8a2.5 2.5 0 0 0 3 0l6.3-4.8"/>',
  ],
}

/**
 * The shift by 1 centres a drawing of 24 in a picture of 26. The body inherits the green stroke
 * but gets a pale fill from the inner group, while the marks stay unfilled and are painted over
 * it. A shape with its own `fill` keeps that colour. Marks may be an empty string, as for `score`.
 */
export const line = ([body, marks]) =>
  picture(
    26,
    26,
    `<g transform="translate(1 1)" ${rounded} stroke="#1fb65c" stroke-width="1.7"><g fill="#dcf7e6">${body}</g>${marks}</g>`,
  )

const arrows = (colour) =>
  `<path d="M3.5 7.5h11.5l-3-3.2M16.5 12.5H5l3 3.2" ${rounded} stroke="${colour}" stroke-width="2"/>`

/**
 * Everything vertical follows from `height`: at 22 the pill is 18 high with a corner radius of 9,
 * so its ends are half circles, and the text's baseline is at 14.4. The emoji takes the full
 * height and is painted after the pill, so it covers the left end and sticks out above and below.
 * The word stays centred on x 29 at any height.
 */
const badge = (height, colours, code) =>
  picture(
    40,
    height,
    `<defs>${linear('g', colours, 'x2="1" y2="1"')}</defs><rect x="3" y="2" width="37" height="${height - 4}" rx="${height / 2 - 2}" fill="url(#g)"/>${sign(code, 0, 0, height, -8)}<text x="29" y="${height / 2 + 3.4}" text-anchor="middle" ${font} font-size="9.5" font-weight="900" font-style="italic" fill="#fff">VIP</text>`,
  )

/**
 * The path is drawn in the picture's own points and isn't scaled, so a new `size` needs a new path
 * as well: the chevron for 20 turns at 12.5, 10, the one for 12 at 8, 6.
 */
export const small = (size, path, colour, width = 1.6) =>
  picture(size, size, `<path d="${path}" ${rounded} stroke="${colour}" stroke-width="${width}"/>`)

/**
 * `draw` gets the value alone, which is why `line` can be handed over as it is. If two names led
 * to the same path, the later one would replace the earlier.
 */
const named = (entries, nameOf, draw) =>
  Object.fromEntries(entries.map(([name, value]) => [nameOf(name), draw(value)]))

/**
 * The prefix `companion_` keeps the menus apart, since names such as `order`, `gift` and
 * `settings` are in both tables. Without it the second spread would replace pictures of the first
 * wherever the extension matched too.
 */
export const mine = {
  ...named(
    Object.entries(signs),
    (name) => `home/profile/${name}.webp`,
    (code) => picture(26, 26, sign(code, 0, 0, 26)),
  ),
  ...named(Object.entries(drawings), (name) => `home/profile/companion_${name}.svg`, line),
  'home/profile/switch_icon.webp': picture(20, 20, arrows('#fff')),
  'home/profile/companion_switch_icon.svg': picture(20, 20, arrows('#fff')),
  'home/profile/level_badge.webp': badge(22, ['#ffc53d', '#ff9a1f'], '1f451'),
  'home/profile/companion_level_badge.webp': badge(20, ['#8f7bff', '#5b4be0'], '1f48e'),
  'home/profile/chevron.png': small(20, 'M8 5.5 12.5 10 8 14.5', '#b4bcc5', 1.8),
  'home/profile/profile_status_arrow.png': small(12, 'M4.5 2.5 8 6 4.5 9.5', '#a9aeb5', 1.5),
  'home/profile/companion_id_action.png': small(14, 'M5.3 3 9.3 7l-4 4', '#a9aeb5', 1.6),
  'home/profile/companion_online_edit.png': small(
    14,
    'm2.5 11.5.6-2.6 6-6a1.4 1.4 0 0 1 2 2l-6 6z',
    '#8b96a5',
    1.3,
  ),
  'home/profile/companion_status_close.png': small(24, 'm7 7 10 10M17 7 7 17', '#8b96a5', 2),
}
