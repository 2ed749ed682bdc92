/*
 * Draws the pictures for companions who sign up: a waving cat, a title and sample portraits marked
 * as right or wrong. The cat is one string around its own origin, which callers shift and scale;
 * `catAt` adds emoji in the coordinates of the whole picture, so these don't shrink with it. The
 * portraits vary the `girl` of the profile setup. They are drawn while the module loads, so that
 * module must be ready first and can't import this one in return.
 */
import { figure } from '../people/figure.mjs'
import { linear, many } from '../svg.mjs'
import { font, picture, rounded, sign } from './picture.mjs'
import { girl } from './profile_setup.mjs'

/**
 * Drawn for the right side; a `side` of -1 mirrors it across x 0, the middle of the head. The
 * cat's head is painted after the ears and hides their lower ends.
 */
const ear = (side) => `<g transform="scale(${side} 1)">
<path d="M22 -70c8 -34 30 -52 44 -54c14 0 18 44 12 92z" fill="#ffc56b"/><path d="M40 -72c6 -20 16 -32 22 -33c6 3 8 26 4 50z" fill="#ffa9b9"/></g>`

/**
 * The fill `band` is defined in the cat's own `defs`, so this piece has no colour outside the cat.
 * It comes after the head, to lie on top of it.
 */
const headphone = (side) =>
  `<g transform="scale(${side} 1)"><rect x="74" y="-34" width="24" height="48" rx="12" fill="url(#band)"/><rect x="70" y="-27" width="10" height="34" rx="5" fill="#128a45"/></g>`

/** A cat with headphones that waves, about 210 wide and 240 high around the middle of its head. */
const cat = `<defs>${linear('fur', ['#ffffff', '#f1f6f3'])}${linear('shirt', ['#5fe39b', '#23c562'])}${linear('band', ['#ffd768', '#ffb02e'])}</defs>
<ellipse cx="0" cy="128" rx="104" ry="12" fill="#d9f7e4"/>
<path d="M62 118c34 6 50 -14 44 -34c-3 -9 -14 -8 -13 1c2 13 -10 20 -32 15z" fill="#f3f7f5"/>
<path d="M-58 130c-6 -44 14 -76 58 -76s64 32 58 76z" fill="url(#shirt)"/>
<path d="M-20 62q20 16 40 0l-4 -10h-32z" fill="#ffffff" opacity=".9"/>
<path d="M50 84c14 4 30 -8 36 -30" ${rounded} stroke="#3fd381" stroke-width="24"/><circle cx="88" cy="44" r="15" fill="url(#fur)"/>
<path d="M83 38v6M89 36v7M95 39v5" ${rounded} stroke="#ffb3c1" stroke-width="4"/>
<path d="M-50 84c-8 12 -8 26 2 34" ${rounded} stroke="#3fd381" stroke-width="22"/><circle cx="-42" cy="120" r="13" fill="url(#fur)"/>
<path d="M-86 -18c2 -60 38 -86 86 -86s84 26 86 86" ${rounded} stroke="url(#band)" stroke-width="10"/>
${ear(1)}${ear(-1)}
<path d="M-84 -12c0 -42 34 -66 84 -66s84 24 84 66c0 46 -36 66 -84 66s-84 -20 -84 -66z" fill="url(#fur)"/>
<path d="M-18 -76q18 -4 36 0l-6 24q-12 6 -24 0z" fill="#ffc56b"/>
${headphone(1)}${headphone(-1)}
<g fill="#26343a"><ellipse cx="-32" cy="-12" rx="9" ry="12"/><ellipse cx="32" cy="-12" rx="9" ry="12"/></g>
<g fill="#ffffff"><circle cx="-29" cy="-16" r="3.6"/><circle cx="35" cy="-16" r="3.6"/></g>
<g fill="#ffc2cd"><ellipse cx="-50" cy="10" rx="12" ry="7"/><ellipse cx="50" cy="10" rx="12" ry="7"/></g>
<path d="M-5 4h10l-5 5z" fill="#ff8fa3"/><path d="M0 9c-1 8 -12 9 -14 2M0 9c1 8 12 9 14 2" ${rounded} stroke="#26343a" stroke-width="3.4"/>`

/** The cat with emoji beside it. */
export const catAt = (x, y, scale, beside) =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${cat}</g>${beside.map((args) => sign(...args)).join('')}`

/**
 * The last tag is left open on purpose: `example` adds the white stroke and the closing `/>`. A
 * mark that closed itself would break the markup. The disc has no centre given, so it lies at 0, 0
 * and is moved to the portrait's lower right.
 */
const right = '<circle r="8" fill="#23c562"/><path d="m-3.6 .2 2.5 2.6 4.7 -5"'
const wrong = '<circle r="8" fill="#ff4d5e"/><path d="m-2.8 -2.8 5.6 5.600m0 -5.6 -5.6 5.6"'

/** A portrait as applicants may have it or not, with what it shows written below. */
const example = (label, { look = {}, size = 0.155, y = 29, over = '', blur = 0, mark = wrong }) =>
  picture(
    72,
    76,
    `<defs>${linear('b', ['#e4f0ff', '#bcd6ff'])}<clipPath id="disc"><circle cx="36" cy="28" r="27"/></clipPath><filter id="blur"><feGaussianBlur stdDeviation="${blur}"/></filter></defs>
<g clip-path="url(#disc)"><g${blur ? ' filter="url(#blur)"' : ''}><path d="M0 0h72v60H0z" fill="url(#b)"/><g transform="translate(36 ${y}) scale(${size})">${figure({ ...girl, wears: [], ...look })}</g></g>${over}</g>
<g transform="translate(56 47)"><circle r="9.5" fill="#f5f8fa"/>${mark} ${rounded} stroke="#ffffff" stroke-width="2"/></g>
<text x="36" y="71" text-anchor="middle" ${font} font-size="11" fill="#636e72">${label}</text>`,
  )

const tiles = ['#f3c3ad', '#ffd9c7', '#e9ad95', '#fbe3d6']
/**
 * Three rows of eight tiles, each 7 by 6, cover x 9 to 65 and y 39 to 57. The tile's number times
 * 7 plus its row picks the colour, so neighbours differ both across and down: tile 0 takes colour
 * 0, tile 1 takes 3 and tile 8, right below tile 0, takes 1. The portrait's disc cuts off what
 * sticks out at the sides.
 */
const mosaic = many(
  24,
  (at) =>
    `<path d="M${9 + (at % 8) * 7} ${39 + Math.floor(at / 8) * 6}h7v6h-7z" fill="${tiles[(at * 7 + Math.floor(at / 8)) % 4]}"/>`,
)

/**
 * An example counts as wrong unless it passes `mark: right`. Each one starts from the girl without
 * her clip, and `look` is spread last, so it can change the hair or outfit or put things back into
 * `wears`. What is given as `over` is painted after the blurred group and stays sharp. A `blur` of
 * 0 leaves the filter off the portrait altogether.
 */
export const onboarding = {
  'companion/onboarding/personal_profile_cat_figma.webp': picture(
    81,
    81,
    `<g transform="translate(37 41) scale(.3)">${cat}</g>${sign('1f4dd', 53, 47, 27, 8)}`,
  ),
  'companion/onboarding/avatar_camera_icon_figma.png': picture(
    24,
    24,
    `<path d="M4.5 7H8l1.5-2.500h5L16 7h3.500A1.5 1.5 0 0 1 21 8.500v10a1.5 1.5 0 0 1-1.5 1.500h-15A1.5 1.5 0 0 1 3 18.500v-10A1.5 1.5 0 0 1 4.5 7z" fill="#9aa4af"/><circle cx="12" cy="13.3" r="3.4" fill="none" stroke="#ffffff" stroke-width="1.8"/>`,
  ),
  'companion/onboarding/avatar_example_standard_figma.webp': example('标准头像', { mark: right }),
  'companion/onboarding/avatar_example_exposure_item_figma.webp': example('过分暴露', {
    look: { hairstyle: 'bun', outfit: 'dress' },
    size: 0.115,
    y: 20,
    over: mosaic,
  }),
  'companion/onboarding/avatar_example_fake_item_figma.webp': example('名人假图', {
    look: { hairstyle: 'pony', outfit: 'jacket', wears: ['glasses', 'earring'] },
    over: sign('2b50', 8, 8, 12, -12) + sign('2b50', 49, 6, 13, 12) + sign('1f451', 25, -1, 22, 4),
  }),
  'companion/onboarding/avatar_example_blur_figma.webp': example('模糊不清', { blur: 2.4 }),
  'companion/onboarding/intro_cat.webp': picture(
    240,
    240,
    catAt(120, 126, 0.86, [
      ['1f3ae', 8, 164, 52, -14],
      ['1f4ac', 14, 26, 40, -8],
      ['2728', 190, 20, 34, 8],
    ]),
  ),
  'companion/onboarding/intro_title.webp': picture(
    240,
    56,
    `<defs>${linear('t', ['#23c562', '#7de02d', '#1ddfb3'], 'x2="1" y2="0"')}</defs><path d="M34 46q86 -12 172 -1" ${rounded} stroke="#d9f7e4" stroke-width="12"/>
<text x="120" y="40" text-anchor="middle" ${font} font-size="32" font-weight="900" letter-spacing="2" fill="url(#t)">寻找有趣的你</text>`,
  ),
}
