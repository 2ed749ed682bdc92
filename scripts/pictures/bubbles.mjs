import { linear, svg } from './svg.mjs'

/**
 * The bubbles that people wear in chats, three pixels a point. A cross through the middle stretches, so all that has a
 * shape of its own stays near the corners.
 */
const bubble = (ground, edge, drawn) =>
  svg(
    180,
    120,
    `<defs>${linear('g', ground)}${linear('e', edge, 'x2="1" y2="1"')}</defs><rect x="5" y="5" width="170" height="110" rx="46" fill="url(#g)" stroke="url(#e)" stroke-width="5"/>${drawn}`,
  )

const star = (x, y, size, colour = '#fff') =>
  `<path d="M0-10 2.4-2.4 10 0 2.4 2.4 0 10-2.4 2.4-10 0-2.4-2.4Z" fill="${colour}" transform="translate(${x} ${y}) scale(${size})"/>`
const heart = (x, y, size, colour) =>
  `<path d="M0 8C-14-2-7-11 0-4 7-11 14-2 0 8Z" fill="${colour}" transform="translate(${x} ${y}) scale(${size})"/>`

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
}
