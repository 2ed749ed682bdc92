/*
 * Draws the SVG pictures that the mounts are put together from. Each exported function hands
 * `drawing` a width, the shapes and their gradients, which are found by id: `url(#tail)` needs a
 * `shade('tail', …)` beside it. Shapes lie around the point 0 0 with y growing downward, and later
 * ones cover earlier ones. The studio loads each picture as a separate image, so short ids can
 * repeat from one to the next.
 */
import { emoji } from '../pictures/emoji.mjs'
import { drawing, glowShade, shade, star, turned } from './drawing.mjs'

/** What people ride into a room on. */

const many = (count, draw) => Array.from({ length: count }, (_, at) => draw(at)).join('')

/**
 * The tail comes first and so tucks in behind the back, while the belly and its folds are laid
 * over it. The tail reaches x 306 and half of the width 620 is 310, so a larger tail needs a
 * larger width.
 */
export function whale() {
  // The four folds are one path with its numbers shifted by `i`: the first runs from -226 66 to
  // 130 80, the last from -160 108 to 52 107, so they get shorter toward the bottom.
  return drawing(
    620,
    `<path d="M180 0C214 -24 230 -48 234 -74C206 -82 182 -104 180 -142C216 -142 240 -122 250 -98C262 -122 282 -138 306 -136C304 -102 284 -82 266 -74C268 -34 256 14 226 46Z" fill="url(#tail)"/>
    <path d="M-262 18C-270 -92 -168 -150 -56 -146C76 -140 150 -64 232 -6C240 40 196 118 40 138C-120 158 -246 120 -262 18Z" fill="url(#back)"/>
    <path d="M-260 30C-160 82 20 70 150 60C190 56 214 40 232 10C232 52 190 118 40 138C-120 158 -240 124 -260 30Z" fill="url(#belly)"/>
    ${[0, 1, 2, 3].map((i) => `<path d="M${-226 + i * 22} ${66 + i * 14}C${-120 + i * 14} ${104 + i * 9} ${20 + i * 8} ${96 + i * 9} ${130 - i * 26} ${80 + i * 9}" stroke="#a9bcf5" stroke-width="4" fill="none" opacity=".75"/>`).join('')}
    <path d="M-40 70C-30 130 20 176 74 180C78 130 50 86 14 62Z" fill="url(#tail)"/>
    <circle cx="-176" cy="-2" r="15" fill="#1b2a6b"/><circle cx="-181" cy="-8" r="5.5" fill="#fff"/>
    <ellipse cx="-150" cy="32" rx="22" ry="11" fill="#ff9ecb" opacity=".65"/>
    <path d="M-206 26Q-190 42 -172 32" stroke="#1b2a6b" stroke-width="5" stroke-linecap="round" fill="none"/>
    <path d="M-200 -84C-140 -126 -50 -128 20 -104" stroke="#fff" stroke-width="12" stroke-linecap="round" fill="none" opacity=".35"/>
    ${[
      [-70, -90, 8],
      [-20, -70, 5],
      [40, -64, 8],
      [90, -30, 5],
      [-110, -66, 5],
      [10, -30, 4],
    ]
      .map(([x, y, r]) => `<path d="${star(r * 2.2, 0.3)}" transform="translate(${x} ${y})" fill="#fff6c9"/>`)
      .join('')}`,
    shade('back', [
      [0, '#8f9bff'],
      [0.5, '#5a63f0'],
      [1, '#3a37b8'],
    ]) +
      shade('belly', [
        [0, '#ffffff'],
        [1, '#c9d8ff'],
      ]) +
      shade('tail', [
        [0, '#8f9bff'],
        [1, '#4a46d0'],
      ]),
  )
}

/**
 * The wheels are left out because they turn. Dark arches at x -190 and 188 leave room for them,
 * and mounts.mjs uses the same two offsets, so both places must change together. The stroke
 * coloured by `line` is slightly bent for a reason: with SVG's usual box units a perfectly level
 * one has no height and wouldn't be painted.
 */
export const carBody = () =>
  drawing(
    680,
    `<ellipse cy="112" rx="290" ry="16" fill="#150b33" opacity=".55"/>
    <path d="M-306 84C-318 58-312 34-292 24-238-2-176-14-118-18-82-58-40-88 30-92 96-94 150-66 198-26 238-24 276-18 300 0 318 16 318 60 300 84Z" fill="url(#body)"/>
    <path d="M-292 24C-238-2-176-14-118-18 0-12 120-20 198-26 238-24 276-18 300 0 160 6-120 8-300 34Z" fill="#fff" opacity=".28"/>
    <path d="M-98-18C-66-52-32-76 26-78L34-20C-10-16-56-15-98-18Z" fill="url(#glass)"/><path d="M44-78C94-76 132-58 168-28 128-22 88-20 52-20Z" fill="url(#glass)"/>
    <path d="M-70-26C-46-52-20-66 8-72" stroke="#fff" stroke-width="7" stroke-linecap="round" fill="none" opacity=".75"/><path d="M66-68C90-64 108-56 124-46" stroke="#fff" stroke-width="5" stroke-linecap="round" fill="none" opacity=".5"/>
    <path d="M208-44 306-66 314-48 246-24Z" fill="url(#wing)"/><path d="M252-26 262-50" stroke="#2a1670" stroke-width="8"/>
    <path d="M-300 34-230 20-244 38-304 48Z" fill="#fff8d0"/><path d="M-300 34-230 20-244 38-304 48Z" fill="none" stroke="#ffe38a" stroke-width="3"/>
    <path d="M268 14H308V30H272Z" fill="#ff2f5f"/><path d="M268 14H308" stroke="#ffb3c4" stroke-width="3"/>
    <path d="M-120 44C-40 30 60 30 122 44L110 78H-108Z" fill="#1c0f4d" opacity=".38"/><path d="M-110 36C-30 22 60 22 250 2" stroke="url(#line)" stroke-width="7" stroke-linecap="round" fill="none"/>
    <path d="M42-14 36 70" stroke="#2a1670" stroke-width="2.5" opacity=".5"/><rect x="58" y="4" width="30" height="6" rx="3" fill="#2a1670" opacity=".55"/>
    ${[-190, 188].map((x) => `<path d="M${x - 70} 92A70 70 0 0 1 ${x + 70} 92Z" fill="#150b33"/>`).join('')}
    <path d="M-108 84H106L98 96H-100Z" fill="url(#line)"/>`,
    shade('body', [
      [0, '#ff9ae0'],
      [0.4, '#c04bff'],
      [0.75, '#6a2ff2'],
      [1, '#3a16a8'],
    ]) +
      shade('glass', [
        [0, '#bdf3ff'],
        [0.5, '#3f6fe0'],
        [1, '#1b1a63'],
      ]) +
      shade('wing', [
        [0, '#ff8adf'],
        [1, '#6a2ff2'],
      ]) +
      shade(
        'line',
        [
          [0, '#28f0ff'],
          [0.6, '#a7fbff'],
          [1, '#ffffff'],
        ],
        'x1="0" x2="1"',
      ),
    { height: 300 },
  )

/**
 * Five spokes stand 72 degrees apart, so the wheel looks the same after a turn of 72. mounts.mjs
 * counts on that to close its loop, and another number of spokes needs another speed there.
 */
export const wheel = () =>
  drawing(
    130,
    `<circle r="58" fill="#1a1233"/><circle r="58" fill="none" stroke="#3b2d66" stroke-width="4"/><circle r="42" fill="url(#rim)"/>
    ${many(5, (at) => turned(at * 72, '<path d="M-7-8-11-40H11L7-8Z" fill="#f4f1ff"/><path d="M-7-8-11-40H-4L-2-8Z" fill="#b7aee6"/>'))}
    <circle r="43" fill="none" stroke="#28f0ff" stroke-width="4"/><circle r="11" fill="#ff5fd0" stroke="#fff" stroke-width="3"/>`,
    shade('rim', [
      [0, '#4a3d80'],
      [1, '#1d1540'],
    ]),
  )

/** What the car leaves behind: light that is faster than the eye. */
export const streak = (color) =>
  drawing(
    300,
    '<rect x="-150" y="-4" width="300" height="8" rx="4" fill="url(#s)"/>',
    shade(
      's',
      [
        [0, color],
        [0.25, '#ffffff', 0.9],
        [1, color, 0],
      ],
      'x1="0" x2="1"',
    ),
    { height: 10 },
  )

/**
 * The basket comes after the passenger, whose picture ends at y 210. The rim starts at 188 and
 * hides the lower 22 units, so the passenger seems to sit inside.
 */
export const balloon = () => {
  // One colour for each stripe: this list, the 6 given to `many` and the seven edges belong
  // together. A stripe without a colour would get the fill `undefined`.
  const colors = ['#ff8fb3', '#ffd66e', '#7fe0c3', '#8fb8ff', '#c79bff', '#ff9f7a']
  // Seen from the side, the stripes in the middle look widest.
  const edges = [-1, -0.82, -0.42, 0, 0.42, 0.82, 1]
  const stripe = (at) => {
    // An edge is a share of the half width 176, so stripe 0 lies between -176 and -144.32.
    // Neighbours share an edge, which leaves no gap between them.
    const [a, b] = [edges[at] * 176, edges[at + 1] * 176]
    // The left side goes down, `H` crosses the foot and the right side comes back up. With a =
    // -176 the bends lie at about -232 and -229 and the foot at -39. The `round` shading over the
    // stripes repeats these numbers by hand, so a new width must be carried over there.
    return `<path d="M0-262C${a * 1.32}-262 ${a * 1.3} -20 ${a * 0.22} 108H${b * 0.22}C${b * 1.3}-20 ${b * 1.32}-262 0-262Z" fill="${colors[at]}"/>`
  }
  // The stars follow the sag of the white band: y is 22 in the middle, about 19.2 at x 50 and 10.9
  // at x 100.
  return drawing(
    620,
    `<path d="M-38 106-40 188M38 106 40 188M-14 110-16 188M14 110 16 188" stroke="#8a5a33" stroke-width="4"/>
    <image href="${emoji('1f43b')}" x="-48" y="114" width="96" height="96"/>
    ${many(6, stripe)}
    <path d="M0-262C-232-262-229-20-39 108H39C229-20 232-262 0-262Z" fill="url(#round)"/>
    <path d="M-118-150C-104-196-74-222-40-234" stroke="#fff" stroke-width="18" stroke-linecap="round" fill="none" opacity=".7"/><circle cx="-128" cy="-112" r="9" fill="#fff" opacity=".7"/>
    <path d="M-152-14C-70 24 70 24 152-14L136 12C60 46-60 46-136 12Z" fill="#fff" opacity=".92"/>
    ${[-100, -50, 0, 50, 100].map((x) => `<path transform="translate(${x} ${22 - (x * x) / 900})" d="${star(11, 0.42)}" fill="#ff8fb3"/>`).join('')}
    <path d="M-41 104H41L36 118H-36Z" fill="#a8643a"/>
    <path d="M-58 194H58L48 262Q0 274-48 262Z" fill="url(#basket)"/><path d="M-54 214H54M-51 234H51M-28 196-24 266M0 196V270M28 196 24 266" stroke="#9a5a2a" stroke-width="3" opacity=".6"/>
    <rect x="-64" y="188" width="128" height="16" rx="8" fill="#f2b26b" stroke="#a8643a" stroke-width="2"/>
    <path d="M-58 206Q-40 224-22 206T14 206T58 206" stroke="#ff8fb3" stroke-width="5" fill="none" stroke-linecap="round"/>`,
    glowShade(
      'round',
      [
        [0, '#ffffff', 0.35],
        [0.45, '#ffffff', 0],
        [1, '#4b1a7a', 0.38],
      ],
      'cx=".36" cy=".28" r=".78"',
    ) +
      shade('basket', [
        [0, '#e59a52'],
        [1, '#a8612f'],
      ]),
  )
}

/**
 * The shapes inherit the fill one by one, and with box units each would get a gradient of its own
 * and show where they overlap. `userSpaceOnUse` stretches a single gradient across them from y -70
 * to 60.
 */
export const cloud = () =>
  drawing(
    320,
    '<g fill="url(#c)"><circle cx="-74" cy="14" r="44"/><circle cx="-16" cy="-14" r="62"/><circle cx="56" cy="0" r="50"/><circle cx="104" cy="22" r="32"/><rect x="-112" y="6" width="240" height="52" rx="26"/></g>',
    shade(
      'c',
      [
        [0, '#ffffff'],
        [1, '#dfe3ff'],
      ],
      'gradientUnits="userSpaceOnUse" x1="0" y1="-70" x2="0" y2="60"',
    ),
    { height: 170, detail: 0.5 },
  )

/**
 * The dome is drawn twice with the same outline, filled behind the passenger and as thin glass in
 * front, so both paths must change together. The disc comes later and covers the passenger's lower
 * edge.
 */
export const saucer = () =>
  drawing(
    620,
    `<path d="M0-176C-104-176-138-96-138-26H138C138-96 104-176 0-176Z" fill="url(#inside)"/>
    <image href="${emoji('1f431')}" x="-58" y="-164" width="116" height="116"/>
    <path d="M0-176C-104-176-138-96-138-26H138C138-96 104-176 0-176Z" fill="url(#dome)" stroke="#e6fbff" stroke-width="4"/>
    <path d="M-104-66C-98-112-74-142-40-154" stroke="#fff" stroke-width="13" stroke-linecap="round" fill="none" opacity=".9"/>
    <path d="M0-62C170-62 292-12 292 26 292 74 170 104 0 104S-292 74-292 26C-292-12-170-62 0-62Z" fill="url(#disc)"/>
    <path d="M0-62C120-62 216-38 262-8 190-30 100-38 0-38S-190-30-262-8C-216-38-120-62 0-62Z" fill="#fff" opacity=".6"/>
    <path d="M0 104C-170 104-292 74-292 26-292 20-289 14-284 8-270 48-150 74 0 74S270 48 284 8C289 14 292 20 292 26 292 74 170 104 0 104Z" fill="#3b1d9a" opacity=".45"/>
    <path d="M-138-34C-110-14 110-14 138-34" stroke="#ffd86b" stroke-width="9" stroke-linecap="round" fill="none"/>
    <ellipse cy="98" rx="92" ry="20" fill="#2a1670"/><ellipse cy="96" rx="70" ry="12" fill="#8dffd9"/>
    <path d="M0-176V-212" stroke="#d9ccff" stroke-width="7"/><circle cy="-220" r="15" fill="#ff6fae" stroke="#fff" stroke-width="4"/>`,
    shade('inside', [
      [0, '#5b6cf0'],
      [1, '#8de8ff'],
    ]) +
      shade('dome', [
        [0, '#ffffff', 0.35],
        [0.6, '#bdf3ff', 0.18],
        [1, '#8de8ff', 0.4],
      ]) +
      shade('disc', [
        [0, '#e6d9ff'],
        [0.45, '#a98bff'],
        [1, '#6a3ff0'],
      ]),
  )

export const lamp = (color) =>
  drawing(
    80,
    '<circle r="38" fill="url(#l)"/><circle r="15" fill="#fff"/>',
    glowShade('l', [
      [0, '#ffffff'],
      [0.35, color],
      [1, color, 0],
    ]),
  )

/**
 * The top edge lies at y -150. mounts.mjs places the beam's middle 246 below the saucer's, and 246
 * - 150 = 96 is where the saucer has its opening, so a new height must be matched there.
 */
export const beam = () =>
  drawing(
    420,
    '<path d="M-66-150H66L190 150H-190Z" fill="url(#b)"/>',
    shade('b', [
      [0, '#c9fff0', 0.95],
      [0.4, '#8dffd9', 0.45],
      [1, '#8dffd9', 0],
    ]),
    { height: 300, detail: 0.4 },
  )
