/*
 * Builds clothes as strings of SVG paths, chosen by name from `clothes`. Each outfit lays the neck
 * down first, the body over it, then collar and details, and the folds last, so this order decides
 * what covers what. Colours come from `look.colours`, the main one first. The neck is filled with
 * `url(#neck)`, a gradient that `figure` defines, so these strings rely on its definitions.
 */
import { darker, lighter, mix } from '../svg.mjs'

/** Each draws neck and body: given the look, the SVG from the chin down. */

const neck = ({ isFemale }) =>
  isFemale
    ? '<path d="M-30 92C-28 130 -30 150 -46 166Q0 214 46 166C30 150 28 130 30 92Z" fill="url(#neck)"/>'
    : '<path d="M-40 92C-38 130 -40 146 -60 162Q0 210 60 162C40 146 38 130 40 92Z" fill="url(#neck)"/>'

/**
 * The hem lies at y 420 and reaches 188 to either side for women, 222 for men. One set of collars
 * and folds has to fit both outlines.
 */
const body = ({ isFemale }) =>
  isFemale
    ? 'M-46 158C-90 176 -140 182 -160 226C-178 270 -184 340 -188 420H188C184 340 178 270 160 226C140 182 90 176 46 158Q0 196 -46 158Z'
    : 'M-60 154C-110 176 -172 180 -194 226C-212 270 -218 340 -222 420H222C218 340 212 270 194 226C172 180 110 176 60 154Q0 194 -60 154Z'

/**
 * Takes the cloth's own colour, so the creases show as a darker tone of it.
 */
const folds = (colour) =>
  `<g fill="none" stroke="${darker(colour, 0.28)}" stroke-opacity=".45" stroke-width="5" stroke-linecap="round"><path d="M-128 300q8 50 4 110M128 300q-8 50 -4 110"/></g>`

/**
 * Chosen by `look.print`, 0 to 3; the last entry draws nothing, which leaves the cloth plain.
 * `lookOf` takes its number modulo 4, so a change in the count here has to be made there too.
 */
const prints = [
  (colour) =>
    `<path d="M-40 290a40 40 0 0 1 80 0z" fill="${colour}"/><path d="M-56 304h112" stroke="${colour}" stroke-width="8" stroke-linecap="round"/>`,
  (colour) =>
    `<g fill="${colour}"><path d="M-170 262H170V286H-170Z"/><path d="M-176 306H176V318H-176Z" opacity=".6"/></g>`,
  (colour) =>
    `<path d="M0 252l12 26 28 3 -21 19 6 28 -25 -14 -25 14 6 -28 -21 -19 28 -3z" fill="${colour}"/>`,
  () => '',
]

export const clothes = {
  hoodie(look) {
    const [main, second] = look.colours
    return `${neck(look)}<path d="${body(look)}" fill="${main}"/>
<path d="M-64 150C-120 160 -124 214 -84 238C-40 262 -14 262 0 276C14 262 40 262 84 238C124 214 120 160 64 150C56 190 24 214 0 214S-56 190 -64 150Z" fill="${darker(main, 0.14)}"/>
<path d="M-58 158C-50 196 -24 218 0 218S50 196 58 158" fill="none" stroke="${lighter(main, 0.3)}" stroke-width="6" stroke-linecap="round"/>
<g stroke="${second}" stroke-width="7" stroke-linecap="round"><path d="M-26 254v62M26 254v52"/></g>${folds(main)}`
  },
  shirt(look) {
    const [main, second] = look.colours
    return `${neck(look)}<path d="${body(look)}" fill="${main}"/>
<path d="M-46 156L-72 168L-52 232L0 204L52 232L72 168L46 156Q0 210 -46 156Z" fill="${lighter(main, 0.35)}" stroke="${darker(main, 0.2)}" stroke-opacity=".35" stroke-width="3" stroke-linejoin="round"/>
<path d="M0 206V420" stroke="${darker(main, 0.22)}" stroke-opacity=".6" stroke-width="4"/><g fill="${second}"><circle cx="0" cy="252" r="6"/><circle cx="0" cy="312" r="6"/></g>${folds(main)}`
  },
  knit(look) {
    const [main] = look.colours
    return `${neck(look)}<path d="${body(look)}" fill="${main}"/>
<path d="M-50 132C-56 156 -60 170 -58 186Q0 222 58 186C60 170 56 156 50 132Q0 168 -50 132Z" fill="${lighter(main, 0.16)}"/>
<g stroke="${darker(main, 0.2)}" stroke-opacity=".4" stroke-width="4" stroke-linecap="round"><path d="M-34 152v38M-12 160v42M12 160v42M34 152v38"/></g>${folds(main)}`
  },
  // The body is filled with the second colour as the shirt beneath; the two halves in the main
  // colour leave it showing between x -40 and 40 at the hem.
  jacket(look) {
    const [main, second] = look.colours
    return `${neck(look)}<path d="${body(look)}" fill="${second}"/>
<path d="M-54 156C-110 176 -150 182 -176 226C-200 270 -206 340 -210 420H-40C-30 340 -40 250 -66 190ZM54 156C110 176 150 182 176 226C200 270 206 340 210 420H40C30 340 40 250 66 190Z" fill="${main}"/>
<path d="M-54 154L-84 172L-74 250L-36 300C-34 250 -44 200 -54 154ZM54 154L84 172L74 250L36 300C34 250 44 200 54 154Z" fill="${darker(main, 0.16)}"/>${folds(main)}`
  },
  tee(look) {
    const [main, second] = look.colours
    return `${neck(look)}<path d="${body(look)}" fill="${main}"/>
<path d="M-56 158C-40 204 -16 214 0 214S40 204 56 158" fill="none" stroke="${second}" stroke-width="10" stroke-linecap="round"/>
${prints[look.print](second)}${folds(main)}`
  },
  // The body is painted as skin first and the dress laid over it from about y 182, so shoulders
  // and neckline stay bare. Dashes of 2 with round ends on a stroke of 8 become beads 10 long with
  // gaps of 6.
  dress(look) {
    const [main, second] = look.colours
    const skin = mix(look.skin, '#f08a8a', 0.12)
    return `${neck(look)}<path d="${body(look)}" fill="${skin}"/>
<path d="M-84 182C-96 220 -70 262 0 262S96 220 84 182L112 186C130 220 176 240 184 420H-184C-176 240 -130 220 -112 186Z" fill="${main}"/>
<path d="M-92 200C-84 246 -46 268 0 268S84 246 92 200" fill="none" stroke="${lighter(main, 0.4)}" stroke-width="8" stroke-linecap="round" stroke-dasharray="2 14"/>
<path d="M-30 176q30 26 60 0" fill="none" stroke="${second}" stroke-width="4"/><circle cx="0" cy="190" r="7" fill="${second}"/>${folds(main)}`
  },
}
