/*
 * Assembles a person from a look by stacking SVG strings: hairstyle, outfit and wearables are
 * looked up by name and placed in layers from back to front. Back hair and clothes come first,
 * then the face with eyes and mouth, then the front hair and what sits on it. The result is a
 * fragment without an `svg` element of its own. Its gradients, filter and clip paths have fixed
 * ids, so two figures in one document would clash, and a caller with several has to keep them
 * apart.
 */
import { darker, lighter, linear, mix, radial } from '../svg.mjs'
import { clothes } from './clothes.mjs'
import { hairstyles } from './hair.mjs'
import { wearables } from './wearables.mjs'

/**
 * A person from the chest up. The middle between the eyes' line and the face is at 0 0; the head is about 240 high.
 * `look` says who it is: { isFemale, skin, hair, hairstyle, eyes, mouth, outfit, colours, wears }.
 */
export function figure(look, { light = '#ffffff', shade = '#6b5bd6' } = {}) {
  const { skin, hair, eyes, isFemale } = look
  // The hairstyle must have `front`; `back` and `strands` may be missing.
  const style = hairstyles[look.hairstyle]
  const outfit = clothes[look.outfit]
  const worn = (look.wears ?? []).map((name) => wearables[name](look))
  // Joins one layer of the worn things in the order of `look.wears`; a thing without that layer
  // adds nothing.
  const layer = (name) => worn.map((thing) => thing[name] ?? '').join('')
  const skinShade = mix(skin, '#d9637a', 0.32)
  // The `rim` filter subtracts a shifted copy of a shape from the shape itself. Shifted 9 left and
  // 7 down, what remains is the upper right edge, tinted with `light`; shifted 16 right and 10 up,
  // it is the lower left edge, tinted with `shade`. The front hair is also drawn in `skinShade`,
  // 13 lower and clipped to the face, as its shadow on the skin. Clothes are scaled by 1.16 and
  // moved up 22, so their hem at 420 ends at about 465.
  return `<defs>
${linear('skin', [lighter(skin, 0.25), skin, mix(skin, '#f08a8a', 0.16)])}
${linear('neck', [mix(skin, '#c85a6a', 0.45), mix(skin, '#e88a86', 0.2), skin])}
${linear('hair', [lighter(hair, 0.22), hair, darker(hair, 0.22)], 'gradientUnits="userSpaceOnUse" x1="0" y1="-150" x2="0" y2="170"')}
${linear('hairBack', [darker(hair, 0.2), darker(hair, 0.42)], 'gradientUnits="userSpaceOnUse" x1="0" y1="-80" x2="0" y2="300"')}
${linear('iris', [darker(eyes, 0.55), eyes, lighter(eyes, 0.45)])}
${radial('blush', [
  ['#ff6f86', 0.34],
  ['#ff6f86', 0],
])}
<clipPath id="face"><path d="${face(isFemale)}"/></clipPath>
<filter id="rim" x="-10%" y="-10%" width="120%" height="120%" color-interpolation-filters="sRGB">
<feOffset in="SourceAlpha" dx="-9" dy="7" result="moved"/><feComposite in="SourceAlpha" in2="moved" operator="out"/><feGaussianBlur stdDeviation="4" result="edge"/>
<feFlood flood-color="${light}" flood-opacity=".75"/><feComposite in2="edge" operator="in"/><feComposite in2="SourceAlpha" operator="in" result="lit"/>
<feOffset in="SourceAlpha" dx="16" dy="-10" result="other"/><feComposite in="SourceAlpha" in2="other" operator="out"/><feGaussianBlur stdDeviation="10" result="dark"/>
<feFlood flood-color="${shade}" flood-opacity=".38"/><feComposite in2="dark" operator="in"/><feComposite in2="SourceAlpha" operator="in" result="shaded"/>
<feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="shaded"/><feMergeNode in="lit"/></feMerge></filter>
</defs>
<g filter="url(#rim)">
<g fill="url(#hairBack)">${style.back ?? ''}</g>${layer('behind')}
<g transform="translate(0 -22) scale(1.16)">${outfit({ ...look, skinShade })}</g>
</g>
<g filter="url(#rim)">
<path d="M-102 14c-16-6-20 14-14 30s16 22 22 16zM102 14c16-6 20 14 14 30s-16 22-22 16z" fill="${mix(skin, '#f08a8a', 0.2)}"/>
<path d="${face(isFemale)}" fill="url(#skin)"/>
<g clip-path="url(#face)"><g transform="translate(0 13)" fill="${skinShade}" opacity=".55">${style.front}</g>
<ellipse cx="-58" cy="62" rx="27" ry="16" fill="url(#blush)"/><ellipse cx="58" cy="62" rx="27" ry="16" fill="url(#blush)"/></g>
${eyesOf(look)}
<path d="M3 48q7 13 -1 18" fill="none" stroke="${skinShade}" stroke-width="4" stroke-linecap="round"/>
<g transform="translate(0 9)">${mouths[look.mouth]}</g>
${layer('face')}
</g>
<g filter="url(#rim)"><g fill="url(#hair)">${style.front}</g>
<g fill="none" stroke="${darker(hair, 0.3)}" stroke-opacity=".5" stroke-width="3" stroke-linecap="round">${style.strands ?? ''}</g>
<path d="M-70 -82q70 -34 140 0" fill="none" stroke="${lighter(hair, 0.62)}" stroke-opacity=".55" stroke-width="9" stroke-linecap="round" stroke-dasharray="34 10 60 8 22 200"/>
${layer('front')}</g>`
}

/**
 * Used both as the filled shape and as the clip path, so hair shadow and blush end exactly at the
 * skin's edge.
 */
const face = (isFemale) =>
  isFemale
    ? 'M-95 -30C-97 28 -88 66 -58 102C-40 122 -16 137 0 137C16 137 40 122 58 102C88 66 97 28 95 -30C95 -92 54 -124 0 -124C-54 -124 -95 -92 -95 -30Z'
    : 'M-96 -30C-98 34 -93 76 -64 110C-44 130 -20 142 0 142C20 142 44 130 64 110C93 76 98 34 96 -30C96 -92 54 -124 0 -124C-54 -124 -96 -92 -96 -30Z'

/**
 * An eye is drawn once and mirrored by `side`, -1 or 1. Offsets meant to point the same way in
 * both eyes are therefore multiplied by `side`: with `gaze` 4 both irises move 3.36 to the right,
 * 4 times the scale 0.84. The highlights swap -6 and 8 for the same reason, so the larger one sits
 * left of the iris's middle in both eyes.
 */
function eyesOf({ isFemale, hair, gaze = 0, wink }) {
  const lash = darker(hair, 0.55)
  const height = isFemale ? 27 : 22
  const eye = (side) => `<g transform="translate(${side * 44} 20) scale(${side * 0.84} 0.8)">
<clipPath id="eye${side}"><path d="M-25 4Q-14 ${-height - 2} 6 ${-height}Q27 ${-height + 5} 27 2Q20 ${height - 2} 2 ${height - 2}Q-18 ${height - 3} -25 4Z"/></clipPath>
<g clip-path="url(#eye${side})"><rect x="-32" y="-34" width="64" height="68" fill="#fff"/><rect x="-32" y="-34" width="64" height="20" fill="#b9b5d8" opacity=".6"/>
<ellipse cx="${1 + gaze * side}" cy="0" rx="${isFemale ? 19 : 17}" ry="${height - 1}" fill="url(#iris)"/><ellipse cx="${1 + gaze * side}" cy="-2" rx="8" ry="${height * 0.45}" fill="#1a1226" opacity=".85"/>
<ellipse cx="${1 + gaze * side}" cy="${height * 0.55}" rx="11" ry="6" fill="#fff" opacity=".35"/></g>
<circle cx="${(side > 0 ? -6 : 8) + gaze * side}" cy="-10" r="6.5" fill="#fff"/><circle cx="${(side > 0 ? 8 : -6) + gaze * side}" cy="7" r="3.2" fill="#fff" opacity=".9"/>
<path d="M-27 3Q-15 ${-height - 4} 6 ${-height - 1}Q27 ${-height + 4} 29 1${isFemale ? 'l9 -7' : 'l3 -2'}" fill="none" stroke="${lash}" stroke-width="${isFemale ? 7 : 6}" stroke-linecap="round" stroke-linejoin="round"/>
<path d="M-12 ${height - 1}q14 4 28 -3" fill="none" stroke="${lash}" stroke-opacity=".45" stroke-width="2.5" stroke-linecap="round"/></g>`
  const closed = (side) =>
    `<path d="M${side * 22} 22q${side * 22} 15 ${side * 44} -2" fill="none" stroke="${lash}" stroke-width="5.5" stroke-linecap="round"/>`
  const brow = (side) =>
    `<path d="M${side * 22} ${isFemale ? -17 : -12}q${side * 22} ${isFemale ? -11 : -9} ${side * 46} ${isFemale ? 1 : 0}" fill="none" stroke="${darker(hair, 0.25)}" stroke-width="${isFemale ? 5 : 8}" stroke-linecap="round"/>`
  // A wink closes only the eye on the right of the drawing; its brow stays.
  return `${eye(-1)}${wink ? closed(1) : eye(1)}${brow(-1)}${brow(1)}`
}

const line = 'fill="none" stroke="#a3424f" stroke-width="4" stroke-linecap="round"'
/**
 * `open` brings its own fills: teeth and tongue follow the dark shape so that they lie on it.
 */
const mouths = {
  smile: `<path d="M-17 83q17 14 34 0" ${line}/>`,
  soft: `<path d="M-10 86q10 7 20 0" ${line}/>`,
  open: '<path d="M-19 80q19 5 38 0q-2 24 -19 24t-19 -24z" fill="#a8384a"/><path d="M-15 82q15 3.5 30 0l-1 5q-14 3 -28 0z" fill="#fff"/><ellipse cx="0" cy="100" rx="10" ry="5" fill="#ff8f93"/>',
  cat: `<path d="M-15 84q4 8 9 3q6 -5 12 0q5 5 9 -3" ${line}/>`,
  side: `<path d="M-12 87q14 5 26 -6" ${line}/>`,
}
