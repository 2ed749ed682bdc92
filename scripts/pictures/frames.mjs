/*
 * Draws the rings and ornaments that go around an avatar, each frame as a complete SVG picture.
 * Helpers make a shape at the origin or at the top of the ring, and others turn, mirror or carry
 * it to its place. The outer wrapper moves the origin to the middle of the picture and supplies
 * the shared shadow and glow filters. Colours are reached by gradient ids that each frame must
 * define for itself. Order matters, as what is drawn later covers what came before.
 */
import { emoji } from './emoji.mjs'
import { linear, many, radial, svg } from './svg.mjs'

/**
 * The frames that people wear around their avatars, with room for a circle in the middle that ends under the ring.
 * Beside the ring there is room in the corners only.
 */
const frame = (defs, drawn) =>
  svg(
    300,
    300,
    `<defs>${defs}<filter id="soft" x="-40%" y="-40%" width="180%" height="180%"><feDropShadow dx="0" dy="2" stdDeviation="2.5" flood-color="#2a1248" flood-opacity=".4"/></filter><filter id="glow" x="-40%" y="-40%" width="180%" height="180%"><feGaussianBlur stdDeviation="4"/></filter></defs><g transform="translate(150 150)">${drawn}</g>`,
  )

/**
 * The middle line of the ring, not its edge. Many paths hold their own distances, such as the
 * leaf's 112, and do not follow when this is changed.
 */
const RADIUS = 122

/**
 * Turns about the middle of the frame, so a shape drawn at the top travels round the ring and
 * leans with it: at 90° it is on the right, pointing outward.
 */
const turned = (angle, drawn) => `<g transform="rotate(${angle})">${drawn}</g>`
/**
 * Keeps the drawing and adds a copy flipped from left to right, so callers give one side only.
 */
const mirrored = (drawn) => `${drawn}<g transform="scale(-1 1)">${drawn}</g>`

/** Around the middle: 0° is at the top. */
const around = (angle, distance, drawn, more = '') => {
  // At 90° the sine is 1 and the cosine 0, so the shape lands straight to the right. It stays
  // upright there, unlike one that is turned; a rotation passed as the extra transform acts after
  // the move, about the shape's own origin.
  const turn = (angle * Math.PI) / 180
  return `<g transform="translate(${(Math.sin(turn) * distance).toFixed(1)} ${(-Math.cos(turn) * distance).toFixed(1)}) ${more}">${drawn}</g>`
}

/**
 * Centred on the origin so that it can be placed and rotated by its middle. The shadow it names
 * exists only inside a frame.
 */
const sticker = (code, size) =>
  `<image href="${emoji(code)}" x="${-size / 2}" y="${-size / 2}" width="${size}" height="${size}" filter="url(#soft)"/>`

/** A bent bar of light, as on a thing that is round and smooth. */
const gleam = (from, to, { radius = RADIUS + 4, width = 4, opacity = 0.75 } = {}) => {
  const place = (angle) =>
    `${(Math.sin((angle * Math.PI) / 180) * radius).toFixed(1)} ${(-Math.cos((angle * Math.PI) / 180) * radius).toFixed(1)}`
  // The flags ask for the shorter arc, clockwise. The second angle must therefore be the greater,
  // by less than 180.
  return `<path d="M${place(from)}A${radius} ${radius} 0 0 1 ${place(to)}" fill="none" stroke="#fff" stroke-width="${width}" stroke-linecap="round" opacity="${opacity}"/>`
}

/**
 * Half the stroke falls on either side of the radius: a width of 17 covers 113.5 to 130.5. A wider
 * ring drawn first shows as an edge, so 21 under 17 leaves 2 on each side.
 */
const ring = (paint, width, radius = RADIUS) =>
  `<circle r="${radius}" fill="none" stroke="${paint}" stroke-width="${width}"/>`

const star = (size, colour = '#fff') =>
  `<path d="M0-10 2.2-2.2 10 0 2.2 2.2 0 10-2.2 2.2-10 0-2.2-2.2Z" fill="${colour}" transform="scale(${size})"/>`

/**
 * The id must be that of a gradient the frame has defined. The highlight sits up and to the left,
 * as the jewels' gradients have their bright point there too.
 */
const gem = (radius, id) =>
  `<circle r="${radius}" fill="url(#${id})" stroke="#fff" stroke-width="2"/><ellipse cx="${-radius * 0.3}" cy="${-radius * 0.4}" rx="${radius * 0.32}" ry="${radius * 0.2}" fill="#fff" opacity=".85"/>`

/** Leaves of metal on both sides, and a jewel at the top. */
function laurel(metal, jewel, dark) {
  // Drawn standing at the top, from 112 to 148 away from the middle, so turning alone spreads the
  // leaves along the ring.
  const leaf = `<path d="M0-112C-20-128-15-143 4-148 14-138 14-124 0-112Z" fill="url(#m)" stroke="${dark}" stroke-width="1.2"/><path d="M1-117C-3-126 0-138 4-144" fill="none" stroke="#fff" stroke-width="1.5" opacity=".6"/>`
  // The leaves are given for the right side and mirrored. The small jewels are not, so their
  // angles come in pairs about the bottom: 155 and 205 are each 25 from 180.
  return frame(
    linear('m', metal) + radial('j', jewel, 'cx=".35" cy=".3"'),
    `${ring('url(#m)', 17)}${ring('#fff', 1.5, RADIUS + 7)}${ring(dark, 1.5, RADIUS - 8)}
    ${mirrored([30, 43, 56, 69, 82].map((angle) => turned(angle, leaf)).join(''))}
    ${gleam(-28, -10)}${gleam(14, 24)}
    ${[130, 155, 205, 230].map((angle) => around(angle, RADIUS, gem(5, 'j'))).join('')}
    ${around(180, RADIUS, gem(9, 'j'))}
    ${around(0, RADIUS, `<path d="M0-27 9-9 27 0 9 9 0 22-9 9-27 0-9-9Z" fill="url(#m)" stroke="${dark}" stroke-width="1.5"/>${gem(11, 'j')}`)}`,
  )
}

/**
 * One ear and one cheek's stripes are drawn and then mirrored. The ears come before the rings,
 * which pass over them, while the stripes and the bell come after and lie on top.
 */
const cat = () =>
  frame(
    linear('r', ['#fff6ec', '#ffd9b8', '#ffb37e']) +
      linear('e', ['#ffe9d3', '#ffab73']) +
      linear('p', ['#ffb1c8', '#ff7fa5']) +
      radial('b', ['#fff3b0', '#ffc933', '#d98a00'], 'cx=".35" cy=".3"'),
    `${mirrored(
      turned(
        40,
        '<path d="M-49-103C-46-143-27-178-8-186 0-189 6-187 12-180 30-163 47-136 48-102Z" fill="url(#e)" stroke="#e98a52" stroke-width="2"/><path d="M-28-112C-26-140-14-161-3-166 12-155 27-134 30-110Z" fill="url(#p)"/>',
      ),
    )}
    ${ring('#e98a52', 21)}${ring('url(#r)', 17)}${gleam(-26, -4)}${gleam(2, 7)}
    ${mirrored([100, 118, 136].map((angle) => turned(angle, '<path d="M-5-131C-3-122-3-119-6-113L6-113C3-119 3-122 5-131Z" fill="#f2955b" opacity=".75"/>')).join(''))}
    ${around(180, RADIUS, '<path d="M-36-13C-20-3 20-3 36-13L33 1C18 9-18 9-33 1Z" fill="#f4476b"/><circle cy="7" r="17" fill="url(#b)" stroke="#b96f00" stroke-width="1.5"/><path d="M-15 5H15" stroke="#b96f00" stroke-width="2.5"/><circle cy="12" r="3" fill="#7a4300"/><path d="M0 14V22" stroke="#7a4300" stroke-width="2.5"/><ellipse cx="-6" cy="-3" rx="5" ry="3" fill="#fff" opacity=".8"/>')}`,
  )

const sakura = () => {
  const petal = (colour) => `<path d="M0-8C7-5 7 4 0 8-7 4-7-5 0-8Z" fill="${colour}"/>`
  // In the list of loose petals each row is angle, distance, size and turn. The turn also chooses
  // the colour: multiples of 40, such as 80, give the deeper pink, and 30 gives the pale one, so
  // altering a turn can recolour a petal.
  return frame(
    linear('r', ['#fff0f6', '#ffc2da', '#ff8db8'], 'x2="1" y2="1"'),
    `${ring('url(#r)', 13)}${ring('#fff', 1.5, RADIUS + 4)}${ring('#f0699d', 1.5, RADIUS - 6.5)}
    <path d="M-138-28C-140-80-104-130-44-139" fill="none" stroke="#8a5a4a" stroke-width="5" stroke-linecap="round"/><path d="M-132-66C-146-76-146-88-144-98M-98-118C-102-130-98-138-92-144" fill="none" stroke="#8a5a4a" stroke-width="3" stroke-linecap="round"/>
    ${around(-44, 145, sticker('1f338', 78), 'rotate(-12)')}${around(-76, 131, sticker('1f338', 44), 'rotate(24)')}${around(-12, 129, sticker('1f338', 40), 'rotate(40)')}
    ${around(134, 141, sticker('1f338', 60), 'rotate(18)')}${around(109, 130, sticker('1f338', 33), 'rotate(-20)')}
    ${[
      [28, 126, 1.1, 30],
      [48, 138, 0.8, 80],
      [74, 127, 1, 140],
      [158, 130, 0.9, 10],
      [196, 124, 1.1, 60],
      [226, 134, 0.9, 120],
      [250, 124, 0.7, 40],
    ]
      .map(([angle, far, size, turn]) =>
        around(angle, far, petal(turn % 40 ? '#ffd3e4' : '#ff9fc4'), `rotate(${turn}) scale(${size})`),
      )
      .join('')}`,
  )
}

const neon = () => {
  const arc = (from, to, radius, colour, width) => {
    const place = (angle) =>
      `${Math.sin((angle * Math.PI) / 180) * radius} ${-Math.cos((angle * Math.PI) / 180) * radius}`
    // The tag is left open on purpose, for the next line closes it in two ways. The large-arc flag
    // is needed only for spans over 180; from -150 to 20 is 170 and gives 0.
    const path = `<path d="M${place(from)}A${radius} ${radius} 0 ${to - from > 180 ? 1 : 0} 1 ${place(to)}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round"`
    // A blurred copy lies under a sharp one, which makes the tube seem to shine.
    return `${path} filter="url(#glow)"/>${path}/>`
  }
  // The dashes stand 15° apart. Numbers 10 to 14, from 150° to 210°, are left out to make room for
  // the sticker at the bottom.
  return frame(
    linear('r', ['#3b2a86', '#1a1440']),
    `${ring('url(#r)', 22)}
    ${arc(-150, 20, 133, '#26e6ff', 4)}${arc(30, 150, 133, '#ff3fc8', 4)}${arc(60, 200, 113, '#26e6ff', 2.5)}${arc(-130, 40, 113, '#ff3fc8', 2.5)}
    ${many(24, (at) => (at > 9 && at < 15 ? '' : around(at * 15, RADIUS, `<rect x="-5" y="-1.5" width="10" height="3" rx="1.5" fill="${at % 3 ? '#6d5bd6' : '#b9f5ff'}"/>`, `rotate(${at * 15})`)))}
    ${around(45, 143, '<path d="M5-27-17 5H-3L-8 27 17-7H3Z" fill="#ffe14d" stroke="#fff" stroke-width="2.5" stroke-linejoin="round" filter="url(#soft)"/>', 'rotate(12)')}
    ${around(-45, 140, `${star(1.9, '#26e6ff')}${star(1.1)}`)}${around(-66, 138, star(0.8, '#ff3fc8'))}
    ${around(180, 114, sticker('1f3ae', 72))}`,
  )
}

/**
 * Both ends of the crescent lie 143 from the middle, which leaves about 7 to the picture's side.
 * Its outer edge runs from the top round the left to the lower right, and the craters' angles, -78
 * to -140, keep them on that left part.
 */
const moon = () =>
  frame(
    linear('r', ['#8f86ff', '#4a3fc4', '#2c2289']) +
      linear('m', ['#fffbd9', '#ffe07a', '#f2a63b'], 'x2="1" y2="1"'),
    `${ring('url(#r)', 15)}${ring('#cfc9ff', 1.5, RADIUS + 6)}
    ${gleam(20, 34, { opacity: 0.5 })}
    <path d="M-34-139A143 143 0 1 0 96 106 122 122 0 0 1-34-139Z" fill="url(#m)" stroke="#d98b2b" stroke-width="1.5" filter="url(#soft)"/>
    ${[
      [-118, 130, 5],
      [-98, 133, 3.5],
      [-140, 128, 3.5],
      [-78, 128, 4],
    ]
      .map(([angle, far, size]) => around(angle, far, `<circle r="${size}" fill="#e9a23b" opacity=".55"/>`))
      .join('')}
    ${around(46, 142, `<path d="M0-30V-14" stroke="#ffe9a8" stroke-width="2"/>${sticker('2b50', 54)}`, 'rotate(10)')}
    ${around(20, 131, star(1, '#fff3b8'))}${around(70, 132, star(0.8))}${around(88, 126, star(0.55, '#fff3b8'))}
    ${around(135, 132, sticker('2601-fe0f', 78))}`,
  )

const berry = () => {
  // The angle places a drip, and its position in this list picks one of four lengths in turn. Both
  // sides of the path read the same length, so they must be changed together.
  const drips = [-64, -50, -37, -22, -8, 6, 20, 35, 50, 64]
  // The cream covers the upper half between 116 and 133, and circles of radius 9 at 125 round off
  // its two ends. Drips start at 126, inside the cream, so no seam shows. The gleam is put at the
  // lower left, where the ring is bare.
  return frame(
    linear('c', ['#ffffff', '#ffe6ee']) + linear('r', ['#ffc4d6', '#ff8fb0', '#f0608c']),
    `${ring('url(#r)', 18)}
    <path d="M-133 8A133 133 0 0 1 133 8L116 8A116 116 0 0 0-116 8Z" fill="url(#c)"/>
    ${drips.map((angle, at) => turned(angle, `<path d="M-9-126V${[-104, -109, -101, -107][at % 4]}A8 8 0 0 0 8 ${[-104, -109, -101, -107][at % 4]}V-126Z" fill="#fff3f7"/>`)).join('')}
    <circle cx="-125" cy="8" r="9" fill="#ffe9f0"/><circle cx="125" cy="8" r="9" fill="#ffe9f0"/>
    ${[-75, -58, 12, 28, 58, 76].map((angle, at) => around(angle, 127, `<rect x="-5" y="-1.7" width="10" height="3.4" rx="1.7" fill="${['#ff7aa2', '#7fd8c4', '#ffd166', '#9db8ff'][at % 4]}"/>`, `rotate(${angle * 3})`)).join('')}
    ${gleam(196, 220, { radius: RADIUS, opacity: 0.6 })}
    ${around(-42, 143, sticker('1f353', 76), 'rotate(-24)')}${around(-14, 131, sticker('1f353', 42), 'rotate(14)')}
    ${around(136, 138, sticker('1f352', 68), 'rotate(8)')}`,
  )
}

/**
 * Each pair is a feather's angle and how far its tip is from the middle. Long feathers belong near
 * the corner: 188 at 44° reaches about 131 across and 135 up, but at 92° it would pass the side,
 * which is only 150 away. Later feathers overlap earlier ones.
 */
const wings = () =>
  frame(
    linear('m', ['#fffdf0', '#ffe08a', '#e39a1f']) +
      linear('w', ['#ffffff', '#cfdcff', '#8ea4ee']) +
      radial('j', ['#e3d0ff', '#8b5cf6', '#4c1d95'], 'cx=".35" cy=".3"'),
    `${mirrored(
      [
        [92, 149],
        [80, 154],
        [68, 163],
        [56, 176],
        [44, 188],
      ]
        .map(([angle, tip]) =>
          turned(
            angle,
            `<path d="M-13-115C-19-${tip - 26}-13-${tip - 6} 3-${tip}C17-${tip - 12} 17-${tip - 30} 12-115Z" fill="url(#w)" stroke="#7f92d8" stroke-width="1.4"/><path d="M0-124V-${tip - 14}" stroke="#fff" stroke-width="2" opacity=".8"/>`,
          ),
        )
        .join(''),
    )}
    ${ring('#b8740a', 18)}${ring('url(#m)', 15)}${ring('#fff', 1.2, RADIUS + 5)}
    ${gleam(-62, -32)}${gleam(30, 40)}
    ${[60, 80, 100, -60, -80, -100].map((angle) => around(angle, RADIUS, '<circle r="3.2" fill="#fff" stroke="#c98a1b" stroke-width="1"/>')).join('')}
    ${around(180, RADIUS, `<path d="M-26 0-9-11 0-24 9-11 26 0 9 11 0 24-9 11Z" fill="url(#m)" stroke="#b8740a" stroke-width="1.5"/>${gem(10, 'j')}`)}
    ${around(0, 112, sticker('1f451', 82))}`,
  )

const flame = () => {
  // The move comes before the scale, so the root stays 112 from the middle at any size and only
  // the flame grows. At size 1.05 its tip is about 158 away.
  const tongue = (angle, size) =>
    turned(
      angle,
      `<g transform="translate(0 -112) scale(${size})"><path d="M-17 4C-24-20-8-24-7-44 6-34 4-26 9-22 12-27 11-32 10-36 26-18 22-4 16 4Z" fill="url(#f)"/><path d="M-8 4C-12-9-3-12-2-23 8-14 10-4 8 4Z" fill="#fff1a6" opacity=".9"/></g>`,
    )
  // The rings lie over the flames, so outside the ring only what passes 132 is seen. The scales
  // are 18° apart, and numbers 0 and 10 are skipped because the two diamonds sit there, at the top
  // and the bottom.
  return frame(
    linear('f', ['#ffd34d', '#ff7a1a', '#e0182d']) + linear('r', ['#ffb84d', '#e5322d', '#8f0f2c']),
    `${mirrored(
      [
        [26, 0.72],
        [42, 1.05],
        [58, 0.8],
        [76, 0.66],
        [94, 0.6],
        [112, 0.7],
        [130, 0.95],
        [148, 0.7],
      ]
        .map(([angle, size]) => tongue(angle, size))
        .join(''),
    )}
    ${ring('#7a0d24', 20)}${ring('url(#r)', 16)}${ring('#ffe08a', 2, RADIUS + 6)}${ring('#ffe08a', 1.5, RADIUS - 6)}
    ${gleam(-58, -34, { opacity: 0.55 })}
    ${many(20, (at) => (at % 10 === 0 ? '' : around(at * 18, RADIUS, '<path d="M-6 4A6 6 0 0 1 6 4" fill="none" stroke="#ffd98a" stroke-width="1.8" opacity=".8"/>', `rotate(${at * 18})`)))}
    ${around(180, RADIUS, '<path d="M0-17 15 0 0 17-15 0Z" fill="#ffe08a" stroke="#a8480a" stroke-width="1.5"/><path d="M0-9 8 0 0 9-8 0Z" fill="#e0182d"/>')}
    ${around(0, RADIUS, '<path d="M0-22 14-2 0 17-14-2Z" fill="#ffe08a" stroke="#a8480a" stroke-width="1.5"/><path d="M0-13 8-2 0 9-8-2Z" fill="#e0182d"/>')}
    ${around(133, 134, sticker('1f409', 104))}`,
  )
}

/**
 * Every entry is a function, so a frame is drawn, and its emoji read, only when it is asked for.
 */
export const frames = {
  gold: () => laurel(['#fffbe0', '#ffdf7a', '#e28a00'], ['#ffb3c4', '#f0386b', '#8f0a35'], '#b56a00'),
  ice: () => laurel(['#ffffff', '#b9e6ff', '#3b7bff'], ['#e3d6ff', '#8a5cff', '#3c1a9c'], '#2f5fc9'),
  cat,
  sakura,
  neon,
  moon,
  berry,
  wings,
  flame,
}
