import { drawing, glowShade, shade, star, toStops, turned } from './drawing.mjs'

/** The things that the sample effects are made of. */

/** A rose seen from above: rings of petals, each lying over the next. */
export function rose() {
  const petal = (r) =>
    `M0 ${r * 0.1}C${-r * 0.75} ${-r * 0.1} ${-r * 0.8} ${-r} ${-r * 0.12} ${-r}C${-r * 0.04} ${-r * 1.04} ${r * 0.04} ${-r * 1.04} ${r * 0.12} ${-r}C${r * 0.8} ${-r} ${r * 0.75} ${-r * 0.1} 0 ${r * 0.1}Z`
  const rings = [
    [150, 6, 0],
    [126, 6, 30],
    [102, 5, 10],
    [78, 5, 46],
    [55, 4, 20],
    [34, 3, 70],
  ]
  const leaves = [205, 325, 85]
    .map((angle) =>
      turned(
        angle,
        '<path d="M0 -90C-75 -130 -58 -190 0 -226C58 -190 75 -130 0 -90Z" fill="url(#leaf)"/><path d="M0 -100V-205" stroke="#0c6b3d" stroke-width="3" opacity=".5"/>',
      ),
    )
    .join('')
  const petals = rings
    .flatMap(([r, count, start], ring) =>
      Array.from({ length: count }, (_, i) =>
        turned(
          start + (i * 360) / count,
          `<path d="${petal(r)}" fill="url(#petal${ring % 2})" stroke="#ffb3c1" stroke-opacity=".55" stroke-width="1.6" filter="url(#soft)"/>`,
        ),
      ),
    )
    .join('')
  return drawing(
    460,
    `${leaves}${petals}<circle r="12" fill="#7a0524"/>`,
    shade('petal0', [
      [0, '#ff5c80'],
      [0.45, '#dd1340'],
      [1, '#7d0a2b'],
    ]) +
      shade('petal1', [
        [0, '#ff8aa5'],
        [0.5, '#d80f3a'],
        [1, '#6b0825'],
      ]) +
      shade('leaf', [
        [0, '#58d68d'],
        [1, '#13804a'],
      ]) +
      '<filter id="soft" x="-30%" y="-30%" width="160%" height="160%"><feDropShadow dx="0" dy="0" stdDeviation="5" flood-color="#4d0018" flood-opacity=".55"/></filter>',
  )
}

/** One petal that has come off. */
export const petal = () =>
  drawing(
    70,
    '<path d="M-4 28C-34 18 -34 -22 -6 -28C4 -26 8 -24 14 -27C34 -16 30 16 -4 28Z" fill="url(#p)"/><path d="M-4 26C-8 4 0 -14 8 -22" stroke="#fff" stroke-opacity=".35" fill="none" stroke-width="2"/>',
    shade('p', [
      [0, '#ff9db2'],
      [1, '#d3123f'],
    ]),
  )

export const sparkle = () =>
  drawing(
    90,
    `<circle r="30" fill="url(#g)"/><path d="${star(42, 0.12)}" fill="#fff"/><path d="${star(20, 0.25)}" transform="rotate(45)" fill="#fff8d6"/>`,
    glowShade('g', [
      [0, '#fff3b0', 0.9],
      [1, '#fff3b0', 0],
    ]),
  )

/** A soft light behind things. */
export const glow = (color = '#ffd9a0') =>
  drawing(
    400,
    '<circle r="200" fill="url(#g)"/>',
    glowShade('g', [
      [0, color, 0.85],
      [0.4, color, 0.4],
      [1, color, 0],
    ]),
    { detail: 0.2 },
  )

/** A spark that flies upwards and leaves a trail. */
export const spark = (color) =>
  drawing(
    120,
    `<path d="M0 -52C9 -40 5 20 0 56C-5 20 -9 -40 0 -52Z" fill="url(#trail)"/><circle cy="-44" r="16" fill="url(#head)"/>`,
    shade('trail', [
      [0, '#ffffff'],
      [0.3, color, 0.9],
      [1, color, 0],
    ]) +
      glowShade('head', [
        [0, '#ffffff'],
        [0.35, color, 0.9],
        [1, color, 0],
      ]),
  )

/** Rays that turn slowly behind a gift. */
export const rays = (color = '#ffe8a8') =>
  drawing(
    640,
    Array.from({ length: 12 }, (_, i) =>
      turned(i * 30, '<path d="M0 0L-34 -310L34 -310Z" fill="url(#r)"/>'),
    ).join(''),
    `<radialGradient id="r" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="310">${toStops([
      [0, color, 0.75],
      [0.5, color, 0.35],
      [1, color, 0],
    ])}</radialGradient>`,
    { detail: 0.3 },
  )

export function crown() {
  const gem = (x, y, r, id) =>
    `<circle cx="${x}" cy="${y}" r="${r}" fill="url(#${id})" stroke="#fff3c4" stroke-width="3"/><ellipse cx="${x - r * 0.3}" cy="${y - r * 0.38}" rx="${r * 0.34}" ry="${r * 0.2}" fill="#fff" opacity=".8"/>`
  return drawing(
    420,
    `<path d="M-150 92L-178 -62Q-116 -6 -84 -40Q-60 -70 0 -142Q60 -70 84 -40Q116 -6 178 -62L150 92Q0 132 -150 92Z" fill="url(#gold)" stroke="#a85a00" stroke-width="3"/>
    <path d="M-138 66L-160 -36" stroke="#fff" stroke-width="10" stroke-linecap="round" opacity=".5"/><path d="M-66 -38Q-44 -58 -8 -112" stroke="#fff" stroke-width="8" stroke-linecap="round" fill="none" opacity=".6"/>
    <path d="M-150 92Q0 132 150 92L156 58Q0 98 -156 58Z" fill="url(#band)" stroke="#a85a00" stroke-width="2.5"/>
    ${gem(-178, -74, 17, 'ruby')}${gem(0, -158, 22, 'ruby')}${gem(178, -74, 17, 'ruby')}
    ${gem(0, 20, 32, 'sapphire')}${gem(-82, 26, 19, 'emerald')}${gem(82, 26, 19, 'emerald')}
    ${[-110, -60, 0, 60, 110].map((x) => gem(x, 93 - Math.abs(x) * 0.1, 9, 'pearl')).join('')}`,
    shade('gold', [
      [0, '#fff4b8'],
      [0.35, '#ffc93c'],
      [0.7, '#f59e0b'],
      [1, '#c76a00'],
    ]) +
      shade('band', [
        [0, '#ffe27a'],
        [0.5, '#f0a020'],
        [1, '#b85c00'],
      ]) +
      glowShade(
        'ruby',
        [
          [0, '#ff9aa8'],
          [0.5, '#ee1c4e'],
          [1, '#8a0328'],
        ],
        'cx=".35" cy=".3"',
      ) +
      glowShade(
        'sapphire',
        [
          [0, '#b5e3ff'],
          [0.5, '#2476ff'],
          [1, '#0b2a8a'],
        ],
        'cx=".35" cy=".3"',
      ) +
      glowShade(
        'emerald',
        [
          [0, '#c6ffdf'],
          [0.5, '#13b870'],
          [1, '#045c39'],
        ],
        'cx=".35" cy=".3"',
      ) +
      glowShade(
        'pearl',
        [
          [0, '#ffffff'],
          [0.6, '#fde9ef'],
          [1, '#d9a7b8'],
        ],
        'cx=".35" cy=".3"',
      ),
  )
}

/** A slanting bar of light that sweeps over things. */
export const shine = () =>
  drawing(
    420,
    '<path d="M-20 -210H70L20 210H-70Z" fill="url(#s)"/>',
    shade(
      's',
      [
        [0, '#fff', 0],
        [0.5, '#fff', 0.85],
        [1, '#fff', 0],
      ],
      'x1="0" x2="1"',
    ),
    { detail: 0.3 },
  )

export function rocket() {
  return drawing(
    520,
    `<path d="M-62 90C-128 108 -134 178 -120 214C-98 178 -80 164 -50 158Z" fill="url(#fin)"/>
    <path d="M62 90C128 108 134 178 120 214C98 178 80 164 50 158Z" fill="url(#finDark)"/>
    <path d="M-36 168H36L28 196H-28Z" fill="#4a5170"/><path d="M-36 168H36L34 176H-34Z" fill="#7d86ab"/>
    <path d="M0 -246C74 -176 98 -60 66 168C30 180 -30 180 -66 168C-98 -60 -74 -176 0 -246Z" fill="url(#body)"/>
    <path d="M0 -246C40 -208 64 -156 76 -98C30 -112 -30 -112 -76 -98C-64 -156 -40 -208 0 -246Z" fill="url(#nose)"/>
    <path d="M-77 -92C-30 -106 30 -106 77 -92L79 -78C30 -92 -30 -92 -79 -78Z" fill="#ffd257"/>
    <path d="M-78 118C-30 132 30 132 74 118L71 138C30 150 -30 150 -71 138Z" fill="#ff5470"/>
    <circle cy="-10" r="42" fill="#c9d2ee"/><circle cy="-10" r="33" fill="url(#window)"/>
    <path d="M-22 -20A24 24 0 0 1 2 -34" stroke="#fff" stroke-width="7" stroke-linecap="round" fill="none" opacity=".9"/>
    <circle cy="74" r="17" fill="#c9d2ee"/><circle cy="74" r="11" fill="url(#window)"/>
    <path d="M-7 96C-12 130 -10 190 0 222C10 190 12 130 7 96Z" fill="url(#fin)"/>
    <path d="M-52 -78C-68 10 -62 90 -50 150" stroke="#fff" stroke-width="10" stroke-linecap="round" fill="none" opacity=".65"/>`,
    shade(
      'body',
      [
        [0, '#ffffff'],
        [0.45, '#eef2ff'],
        [1, '#a9b4dc'],
      ],
      'x1="0" x2="1"',
    ) +
      shade(
        'nose',
        [
          [0, '#ff8a9b'],
          [0.5, '#ff4765'],
          [1, '#c51645'],
        ],
        'x1="0" x2="1"',
      ) +
      shade('fin', [
        [0, '#ff7c8f'],
        [1, '#d81e4d'],
      ]) +
      shade('finDark', [
        [0, '#e93a5c'],
        [1, '#a30f3a'],
      ]) +
      glowShade(
        'window',
        [
          [0, '#bdf3ff'],
          [0.5, '#36a9f5'],
          [1, '#1146a8'],
        ],
        'cx=".35" cy=".3"',
      ),
  )
}

export const flame = () =>
  drawing(
    300,
    '<path d="M0 -140C64 -120 74 -40 44 40C30 84 10 112 0 146C-10 112 -30 84 -44 40C-74 -40 -64 -120 0 -140Z" fill="url(#outer)"/><path d="M0 -140C34 -124 40 -60 22 -10C14 20 6 40 0 62C-6 40 -14 20 -22 -10C-40 -60 -34 -124 0 -140Z" fill="url(#inner)"/>',
    shade('outer', [
      [0, '#ffe45c'],
      [0.35, '#ff9d2e'],
      [0.75, '#ff4d3d', 0.85],
      [1, '#ff2d78', 0],
    ]) +
      shade('inner', [
        [0, '#ffffff'],
        [0.6, '#fff6b0'],
        [1, '#ffe45c', 0],
      ]),
  )

export const puff = () =>
  drawing(
    200,
    '<circle r="98" fill="url(#p)"/>',
    glowShade('p', [
      [0, '#ffffff', 0.95],
      [0.45, '#efeaff', 0.8],
      [0.8, '#d9d0ff', 0.25],
      [1, '#cfc6ff', 0],
    ]),
    { detail: 0.4 },
  )

export const heart = () =>
  drawing(
    260,
    `<path d="M0 96C-130 10 -112 -92 -52 -92C-22 -92 -6 -70 0 -54C6 -70 22 -92 52 -92C112 -92 130 10 0 96Z" fill="url(#h)"/>
    <path d="M-78 -30C-80 -58 -64 -70 -48 -70" stroke="#fff" stroke-width="13" stroke-linecap="round" fill="none" opacity=".8"/>`,
    glowShade(
      'h',
      [
        [0, '#ff8fb0'],
        [0.55, '#ff2f6d'],
        [1, '#c2084a'],
      ],
      'cx=".4" cy=".3" r=".8"',
    ),
  )

export const coin = () =>
  drawing(
    240,
    `<circle r="104" fill="url(#rim)"/><circle r="86" fill="url(#face)" stroke="#b86a00" stroke-width="3"/>
    <path d="M0 -52L15 -18L52 -15L24 10L33 46L0 26L-33 46L-24 10L-52 -15L-15 -18Z" fill="#fff2b0" stroke="#c27a00" stroke-width="4" stroke-linejoin="round"/>
    <path d="M-66 -40A78 78 0 0 1 -20 -74" stroke="#fff" stroke-width="9" stroke-linecap="round" fill="none" opacity=".75"/>`,
    shade('rim', [
      [0, '#ffe78a'],
      [0.5, '#f7ad1c'],
      [1, '#b86200'],
    ]) +
      shade('face', [
        [0, '#ffd447'],
        [1, '#f09a0e'],
      ]),
  )

/** A cone that bursts with paper. */
export const popper = () =>
  drawing(
    300,
    `<path d="M-122 122L-56 -48Q40 -20 50 56Z" fill="url(#cone)"/><path d="M-99 62L-82 20L-19 82L-62 99Z" fill="#fff" opacity=".35"/>
    <ellipse cx="-3" cy="4" rx="74" ry="30" transform="rotate(44 -3 4)" fill="#7a2be0"/>
    ${[
      [20, -70, '#ff5d8f'],
      [66, -24, '#ffd34d'],
      [-20, -96, '#4dd0ff'],
      [96, 30, '#6ee7a0'],
      [60, -96, '#b78cff'],
      [112, -64, '#ff8f4d'],
      [10, -128, '#ffd34d'],
      [122, -8, '#ff5d8f'],
    ]
      .map(
        ([x, y, color], i) =>
          `<rect x="-9" y="-14" width="18" height="28" rx="4" fill="${color}" transform="translate(${x} ${y}) rotate(${i * 53})"/>`,
      )
      .join('')}
    <path d="M14 -20C30 -60 60 -50 58 -86" stroke="#ff5d8f" stroke-width="8" fill="none" stroke-linecap="round"/><path d="M34 2C70 -8 72 -44 104 -36" stroke="#4dd0ff" stroke-width="8" fill="none" stroke-linecap="round"/>`,
    shade(
      'cone',
      [
        [0, '#ffb14d'],
        [0.5, '#ff6d6d'],
        [1, '#c63ce8'],
      ],
      'x1="1" x2="0" y1="0" y2="1"',
    ),
  )
