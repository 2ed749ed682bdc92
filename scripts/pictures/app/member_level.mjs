/*
 * Draws the member card's ground, its ribbon and one medal for each level. A medal stacks two
 * rounded hexagons, a pale sheen and a crown on a square of 151, and the levels differ just in
 * three pairs of colours. The medals set `width` to 40 themselves, because `picture` would give
 * them the full 151.
 */
import { linear, svg } from '../svg.mjs'
import { picture } from './picture.mjs'

const crown =
  'M44 62c-1-6 5-9 9-5l12 11 8-18c1-4 4-4 5 0l8 18 12-11c4-4 10-1 9 5l-6 30H50zM51 97h49v3c0 3-2 5-5 5H56c-3 0-5-2-5-5z'

const hexagon = (radius) => {
  const corners = Array.from({ length: 6 }, (_, at) => {
    // Starts at the top, since SVG's y runs downwards, and goes round in steps of 60 degrees. With
    // radius 64 the first corner is 75.5 11.5 and the second 130.9 43.5. The stroke of 14 adds 7
    // outside, so the tip ends at 4.5, still inside the picture.
    const angle = (at * Math.PI) / 3 - Math.PI / 2
    return `${(75.5 + radius * Math.cos(angle)).toFixed(1)} ${(75.5 + radius * Math.sin(angle)).toFixed(1)}`
  })
  return `M${corners.join('L')}z`
}

/** A medal: its edge, its ground and its crown, each from light to deep. It is small; larger, it is a mere shade. */
const medal = (edge, ground, sign) => ({
  width: 40,
  svg: svg(
    151,
    151,
    `<defs>${linear('e', edge, 'x2="1" y2="1"')}${linear('g', ground)}${linear('s', sign)}</defs>
<path d="${hexagon(64)}" fill="url(#e)" stroke="url(#e)" stroke-width="14" stroke-linejoin="round"/>
<path d="${hexagon(54)}" fill="url(#g)" stroke="url(#g)" stroke-width="10" stroke-linejoin="round"/>
<path d="M75.5 16 24 46v30c30-4 72-22 88-42z" fill="#fff" opacity=".16"/>
<path d="${crown}" fill="url(#s)"/>`,
  ),
})

/** Without gradients, which would make it heavy. */
const ground = picture(
  345,
  191,
  `<rect width="345" height="191" fill="#f9dea6"/>${['#fae3b3', '#fbe8c1', '#fceecf'].map((colour, at) => `<circle cx="322" cy="4" r="${190 - at * 56}" fill="${colour}"/>`).join('')}`,
)

const ribbon = picture(84, 28, '<path d="M0 0h84v28H18C8 28 6 20 4 12 3 6 2 2 0 0z" fill="#c97a1a"/>')

export const memberLevel = {
  'member_level/figma_card_light.png': ground,
  'member_level/figma_current_level_ribbon.png': ribbon,
  'member_level/figma_badge_gold.png': medal(
    ['#ffe39a', '#d98a1c'],
    ['#ffc84d', '#ee9a22'],
    ['#fffbe8', '#ffe9a8'],
  ),
  'member_level/figma_badge_diamond.png': medal(
    ['#c9ecff', '#3f78dd'],
    ['#6fb6ff', '#3f6fe0'],
    ['#ffffff', '#d5ecff'],
  ),
  'member_level/figma_badge_black_gold.png': medal(
    ['#f6d68f', '#a8742a'],
    ['#4b4038', '#1d1814'],
    ['#ffe9b0', '#e0a544'],
  ),
  'member_level/figma_badge_legend.png': medal(
    ['#ffd59a', '#c2304f'],
    ['#f0566a', '#8f2fc0'],
    ['#fff6d8', '#ffd56b'],
  ),
}
