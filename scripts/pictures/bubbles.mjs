/*
 * Builds the chat bubbles as finished SVG pictures and a shelf card for each. The small shapes
 * return fragments already moved and scaled into place, and the bubble lays them over its gradient
 * ground. The results are made once, as the module loads, and the card later embeds one by name.
 * The two tables must therefore share their keys.
 */
import { emoji } from './emoji.mjs'
import { linear, many, svg } from './svg.mjs'

/**
 * The bubbles that people wear in chats, three pixels a point. A cross through the middle stretches, so all that has a
 * shape of its own stays near the corners, and clear of the text, which begins 48 pixels from the sides and 39 from top
 * and bottom.
 */
const bubble = (ground, edge, drawn, line = '') =>
  svg(
    180,
    120,
    `<defs>${linear('g', ground)}${linear('e', edge, 'x2="1" y2="1"')}</defs><rect x="5" y="5" width="170" height="110" rx="46" fill="url(#g)" stroke="url(#e)" stroke-width="5"/>${line && `<rect x="11.5" y="11.5" width="157" height="97" rx="39.5" fill="none" stroke="${line}" stroke-width="1.5"/>`}${drawn}`,
  )

/**
 * Reaches 10 units each way from its middle. At 34, 30 with size 0.9 it ends at 43 across and 39
 * down, just clear of the text.
 */
const star = (x, y, size, colour = '#fff') =>
  `<path d="M0-10 2.4-2.4 10 0 2.4 2.4 0 10-2.4 2.4-10 0-2.4-2.4Z" fill="${colour}" transform="translate(${x} ${y}) scale(${size})"/>`
const heart = (x, y, size, colour) =>
  `<path d="M0 8C-14-2-7-11 0-4 7-11 14-2 0 8Z" fill="${colour}" transform="translate(${x} ${y}) scale(${size})"/>`
/**
 * The shine sits up and left by 0.35 of the radius and stays inside the rim: for radius 7 it is
 * moved 2.45 and is 1.96 in radius.
 */
const drop = (x, y, radius) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="#fff" fill-opacity=".55" stroke="#fff" stroke-width="1.5"/><circle cx="${x - radius * 0.35}" cy="${y - radius * 0.35}" r="${radius * 0.28}" fill="#fff"/>`
const paw = (x, y, size, colour) =>
  `<g transform="translate(${x} ${y}) scale(${size})" fill="${colour}"><ellipse cy="4" rx="7" ry="5.5"/><circle cx="-8" cy="-3" r="2.8"/><circle cx="-3" cy="-7.5" r="2.9"/><circle cx="3" cy="-7.5" r="2.9"/><circle cx="8" cy="-3" r="2.8"/></g>`
/** A cloud as it is woven into old silk. */
const curl = (x, y, turn) =>
  `<path transform="translate(${x} ${y}) ${turn}" d="M-15 9H14A8 8 0 0 0 14-7 9 9 0 0 0-3-7 7 7 0 0 0-14 3M14 2A3.5 3.5 0 1 0 9-2" fill="none" stroke="#ffd98a" stroke-width="2.6" stroke-linecap="round"/>`

/**
 * The neon bubble asks for its emoji while this object is built, so merely importing the module
 * can start the npm install.
 */
export const bubbles = {
  starry: bubble(
    ['#3d3a8c', '#6a4fc4'],
    ['#ffe9a8', '#b7a3ff', '#ffe9a8'],
    `${star(34, 30, 0.9, '#ffe9a8')}${star(54, 20, 0.45)}${star(24, 48, 0.35)}${star(148, 92, 0.8, '#ffe9a8')}${star(130, 100, 0.4)}${star(158, 74, 0.4)}`,
  ),
  berry: bubble(
    ['#fff2f6', '#ffd9e6'],
    ['#ff8fb3', '#ffc2d6', '#ff8fb3'],
    `${heart(150, 30, 1.1, '#ff8fb3')}${heart(134, 20, 0.55, '#ffb3cb')}${heart(32, 92, 0.9, '#ffb3cb')}${heart(48, 101, 0.5, '#ff8fb3')}`,
  ),
  soda: bubble(
    ['#e4fff4', '#a9f0d8'],
    ['#3ccf9f', '#b6f5e0', '#3ccf9f'],
    `${drop(27, 88, 7)}${drop(44, 101, 4.5)}${drop(23, 69, 3)}${drop(152, 28, 6)}${drop(138, 18, 3.5)}${drop(160, 46, 3)}`,
    '#ffffffb0',
  ),
  cat: bubble(
    ['#fff8ec', '#ffe3bf'],
    ['#f7a654', '#ffd09a', '#f7a654'],
    `${paw(154, 94, 0.95, '#f7b26b')}${paw(138, 105, 0.55, '#f9c78f')}`,
  ),
  neon: bubble(
    ['#1d1747', '#2b1d63'],
    ['#26e6ff', '#7a5cff', '#ff3fc8'],
    `${many(4, (at) => `<rect x="${22 + at * 7}" y="${30 - at * 4}" width="4" height="${5 + at * 1.5}" rx="2" fill="#26e6ff" opacity="${0.5 + at * 0.15}"/>`)}<image href="${emoji('1f3ae')}" x="134" y="79" width="38" height="38"/>`,
    '#ffffff26',
  ),
  silk: bubble(
    ['#d8343c', '#a3162c'],
    ['#fff0b8', '#eeb04a', '#fff0b8'],
    `${curl(35, 95, 'scale(.8)')}${curl(146, 24, 'scale(-.8)')}`,
    '#ffd98a80',
  ),
}

/** What is said in a bubble on the mall's shelf, and what sits in its corner. */
const cards = {
  starry: { colour: '#fff', corner: ['2b50', 199, 62] },
  berry: { colour: '#9c2f54' },
  soda: { colour: '#0f6b50' },
  cat: { colour: '#8a4b12', corner: ['1f431', 44, 62] },
  neon: { colour: '#e6fbff' },
  silk: { colour: '#fff3cf', corner: ['1f3ee', 40, 62] },
}

export function bubbleCard(name) {
  // A bubble without a corner falls back to an empty list, which leaves the code undefined and the
  // picture out. A name that is not in the table throws here.
  const { colour, corner: [code, x, y] = [] } = cards[name]
  const data = `data:image/svg+xml;base64,${Buffer.from(bubbles[name]).toString('base64')}`
  // 228 by 152 keeps the bubble's 3:2 shape, and 44 + 76 puts its middle at 120, the card's own. A
  // corner names the middle of a picture 68 wide, so 199, 62 starts at 165, 28.
  return svg(
    240,
    240,
    `<image href="${data}" x="6" y="44" width="228" height="152"/><text x="120" y="134" text-anchor="middle" font-family="sans-serif" font-size="42" font-weight="700" fill="${colour}">Hi~</text>${code ? `<image href="${emoji(code)}" x="${x - 34}" y="${y - 34}" width="68" height="68"/>` : ''}`,
  )
}
