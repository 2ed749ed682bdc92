/*
 * Draws the header of each leaderboard from one template, so the boards differ just in their
 * words, gradient and emoji. Paint order makes the depth: gradient, rays and disc first, then the
 * small emoji, the large one over them, and the text last. The words go into the markup as they
 * are, so a `&` or `<` in them must already be escaped.
 */
import { linear, many } from '../svg.mjs'
import { thing } from '../things.mjs'
import { font, picture } from './picture.mjs'

/** The head of a leaderboard: its name on the left, what it is about on the right. Tabs lie over the top of it. */
const head = (name, hint, colours, [hero, ...others]) =>
  picture(
    375,
    256,
    `<defs>${linear('g', colours, 'x2="1" y2="1"')}</defs><rect width="375" height="256" fill="url(#g)"/>
<g transform="translate(285 150)" fill="#fff" opacity=".12">${many(14, (at) => `<path d="M0 0L-16-420H16Z" transform="rotate(${(at * 360) / 14})"/>`)}</g><circle cx="285" cy="150" r="78" fill="#fff" opacity=".16"/>
${others.map((code, at) => thing(code, { x: [222, 346][at], floor: [124, 206][at], size: 38, angle: [-14, 12][at], isFlat: false })).join('')}${thing(hero, { x: 285, floor: 208, size: 118, isFlat: false })}
<text x="24" y="148" ${font} font-size="38" font-weight="900" fill="#fff">${name}</text><text x="25" y="174" ${font} font-size="13" font-weight="500" fill="#fff" opacity=".85">${hint}</text>`,
  )

/**
 * The first code is the large emoji at x 285; the next two take the places (222, 124) and (346,
 * 206) by index. A fourth would find no place there, and its position would be undefined.
 */
export const leaderboards = {
  'home/leaderboard/order-header-bg.webp': head(
    '接单榜',
    '谁的日程最满',
    ['#0fae7e', '#23c562', '#a4e83f'],
    ['1f3c6', '1f3ae', '2b50'],
  ),
  'home/leaderboard/newbie-header-bg.webp': head(
    '新秀榜',
    '新来的，很能打',
    ['#2f7bff', '#4fb4ff', '#7ff0d8'],
    ['1f680', '1f423', '2b50'],
  ),
  'home/leaderboard/wealth-header-bg.webp': head(
    '财富榜',
    '收到的钻石最多',
    ['#ff8a1f', '#ffb52e', '#ffe06a'],
    ['1f451', '1f48e', '1fa99'],
  ),
  'home/leaderboard/charm-header-bg.webp': head(
    '魅力榜',
    '被最多人喜欢',
    ['#e8438a', '#ff7ab0', '#ffc09a'],
    ['1f496', '1f339', '1f48c'],
  ),
  'home/leaderboard/contribution-header-bg.webp': head(
    '贡献榜',
    '谢谢每一份心意',
    ['#6a3fe0', '#9a6bff', '#ff9fe0'],
    ['1f381', '1f49c', '1f389'],
  ),
}
