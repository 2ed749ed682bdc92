/*
 * Draws the home page's pictures as SVG text and gathers them in one object keyed by asset path.
 * Each entry made here passes through `picture`, which pairs the markup with its width; the
 * ready-made badges are spread in between, so on an equal path the later entry wins.
 */
import { spareBadges } from '../badges.mjs'
import { picture, rounded, sign } from './picture.mjs'

const button = (ground, content) =>
  picture(38, 38, `<circle cx="19" cy="19" r="19" fill="${ground}"/>${content}`)

/**
 * Two columns at 15.5 and 26.3 leave a gap of 2.6 and end at 34.5, so four tiles sit centred on 25
 * in a picture of 50.
 */
const tile = (x, y, radius, colour) =>
  `<rect x="${x}" y="${y}" width="8.2" height="8.2" rx="${radius}" fill="${colour}"/>`

export const home = {
  'home/header/search-button.svg': button(
    '#f3f6f8',
    `<g ${rounded} stroke="#2d3436" stroke-width="2.2"><circle cx="17.8" cy="17.8" r="6.3"/><path d="m22.7 22.7 4 4"/></g>`,
  ),
  'home/header/ranking-button.svg': button('#fff4d6', sign('1f3c6', 8, 7.5, 22)),
  'home/categories/more.svg': picture(
    50,
    50,
    `<circle cx="25" cy="25" r="22" fill="#eef7f2"/>${tile(15.5, 15.5, 2.8, '#23c562')}${tile(26.3, 15.5, 4.1, '#ffb84d')}${tile(15.5, 26.3, 2.8, '#6f8dff')}${tile(26.3, 26.3, 2.8, '#1ddfb3')}`,
  ),
  ...spareBadges,
  'home/tags/order_grabbed_icon.png': picture(
    14,
    14,
    `<circle cx="7" cy="7" r="7" fill="#23c562"/><path d="m4 7.2 2.2 2.2L10.2 5" ${rounded} stroke="#fff" stroke-width="1.6"/>`,
  ),
  'home/top/fast-order-illustration.webp': picture(
    89,
    65,
    `${sign('1f3ae', 22, 4, 62, -10)}${sign('26a1', 2, 18, 28, -8)}`,
  ),
  'home/top/plaza-illustration.webp': picture(
    99,
    69,
    `${sign('1f4f8', 34, 6, 60, 8)}${sign('1f4ac', 4, 4, 34, -6)}${sign('1f496', 18, 36, 24, -12)}`,
  ),
  'home/cards/hot-recommend-badge.png': picture(18, 18, sign('1f525', 0, 0, 18)),
}
