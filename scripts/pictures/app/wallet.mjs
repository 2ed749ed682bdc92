/*
 * Draws the wallet's icons as SVG and gathers them in one map from picture path to picture.
 * `appPictures` spreads this map among the others, puts `src/assets/` before each key and reads
 * `svg` and `width` from each value. The width also decides the output: 22 is drawn 88 wide at
 * quality 1.
 */
import { font, picture, rounded, sign } from './picture.mjs'

/**
 * Placed for the 22 by 22 box of `tile`. The eyes repeat the tile's green to look like holes, so
 * both colours must change together.
 */
const bubbles = `<path fill="#fff" d="M8.9 4.8c-3 0-5.4 2-5.4 4.4 0 1.4.8 2.6 2 3.4l-.5 1.6 1.8-1c.6.2 1.2.3 1.8.3a3.6 3.6 0 0 1-.1-.9c0-2.3 2.2-4.1 5-4.100h.5c-.6-2.1-2.7-3.7-5.1-3.700z"/>
<path fill="#fff" d="M18.5 12.600c0-2-2-3.7-4.5-3.700s-4.5 1.7-4.5 3.7 2 3.7 4.5 3.700c.5 0 1.1-.1 1.6-.2l1.4.8-.4-1.300c1.2-.7 1.9-1.8 1.9-3z"/>
<g fill="#07c160"><circle cx="7.1" cy="8.1" r=".75"/><circle cx="10.7" cy="8.1" r=".75"/><circle cx="12.5" cy="11.8" r=".65"/><circle cx="15.5" cy="11.8" r=".65"/></g>`

const tile = (colour, content) =>
  picture(22, 22, `<rect width="22" height="22" rx="5.5" fill="${colour}"/>${content}`)

/** An arrow into a tray or out of it, for diamonds that came or went. */
const moved = (ground, colour, arrow) =>
  picture(
    34,
    34,
    `<circle cx="17" cy="17" r="17" fill="${ground}"/><path d="${arrow}M10.5 20v2.2a1.8 1.8 0 0 0 1.8 1.8h9.4a1.8 1.8 0 0 0 1.8-1.8V20" ${rounded} stroke="${colour}" stroke-width="2.2"/>`,
  )

/**
 * A key that also stands in a map spread later, such as `settings`, loses its picture to that one.
 */
export const wallet = {
  'wallet/diamond_record_income_icon.png': moved(
    '#dff8e8',
    '#17ad55',
    'M17 9.5v9.5m-3.8-3.8 3.8 3.8 3.8-3.8',
  ),
  'wallet/diamond_record_expense_icon.png': moved('#ffe6ea', '#f0314f', 'M17 19V9.5m-3.8 3.8L17 9.5l3.8 3.8'),
  'wallet/diamond_icon.png': picture(24, 24, sign('1f48e', 0, 0, 24)),
  'wallet/wechat_pay_icon.png': tile('#07c160', bubbles),
  'wallet/alipay_pay_icon.png': tile(
    '#1677ff',
    `<text x="11" y="16.3" text-anchor="middle" ${font} font-size="15" font-weight="700" fill="#fff">支</text>`,
  ),
}
