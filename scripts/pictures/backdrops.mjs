/*
 * Builds places as strings of SVG markup, one method for each place. A method first lets `d`
 * choose the colours, then works out the lines that several shapes share, and last fills its
 * templates, where later shapes cover earlier ones. Positions are mostly fractions of `w` and `h`,
 * while many strokes and radii are fixed numbers. Ids such as `wood`, `glow` and `screen` come
 * back in several methods, so two backdrops in one document would clash. With a seeded `d`, an
 * added or moved call changes what the calls after it get.
 */
import {
  beams,
  blur,
  bokeh,
  buildings,
  circle,
  cloud,
  ground,
  hills,
  peaks,
  pine,
  plant,
  rect,
  stars,
  tree,
} from './landscape.mjs'
import { darker, lighter, linear, many, mix } from './svg.mjs'

/**
 * Places for things and people, `w` wide and `h` high. Each gives what lies behind, where things stand in it (`floor`,
 * from the top), and what falls over all of it in front. `d` throws the dice: no two are alike.
 */

const walls = [
  ['#fdeee0', '#f8d9c4'],
  ['#e6f3ea', '#c7e6d3'],
  ['#e8eefc', '#cbd9f8'],
  ['#fbe4ea', '#f5c6d3'],
  ['#fff3d4', '#fbdf9f'],
  ['#ece5fa', '#d3c5f1'],
]
/**
 * One tone each, unlike the pairs in `walls`: `table` and `study` make the light end of their
 * gradient from it with `lighter`.
 */
const woods = ['#d9a277', '#c98d63', '#e5bd94', '#a9714f', '#f0d9bf']

/**
 * All methods take the same arguments, return the same three keys and use no `this`, so a caller
 * can choose one by its key. `floor` lies between 0.8 and 0.95 of `h`: with `h` = 800 that is 640
 * to 760. An empty `front` means that nothing covers the figures. Some shapes run past the edges
 * on purpose, so the picture around them has to cut them off.
 */
export const backdrops = {
  // Things stand on the round mat: it reaches from 0.66 to 0.89 of the height, and `floor` is 0.8.
  table(w, h, d) {
    const [light, dark] = d.pick(walls)
    const wood = d.pick(woods)
    // The far side of the table top. The plant gets it as its foot, the wood begins here, and the
    // grooves are spaced from here down: with `h` = 1000 the edge is at 520 and the four grooves
    // lie at about 587, 702, 818 and 933.
    const edge = h * 0.52
    const mat = d.pick(['#ffffff', '#fff1d9', '#dff3ea', '#ffe1e6', '#e2e9ff'])
    // Only the window and the plant are in the blurred group. The wood is painted after them, so
    // it cuts their blur off in a sharp line at `edge`.
    return {
      floor: h * 0.8,
      behind: `${ground(w, h, [light, dark])}<defs>${linear('wood', [lighter(wood, 0.2), wood])}${blur('far', 5)}</defs>
<g filter="url(#far)">${rect(w * 0.08, -20, w * 0.42, h * 0.4, '#fff', 'opacity=".75" rx="12"')}${rect(w * 0.27, -20, 12, h * 0.4, dark)}${plant(w * d.roll(0.7, 0.9), edge, w / 640)}</g>
${rect(0, edge, w, h - edge, 'url(#wood)')}${many(4, (at) => `<path d="M0 ${edge + (h - edge) * (0.14 + at * 0.24)}H${w}" stroke="${darker(wood, 0.22)}" stroke-opacity=".22" stroke-width="3"/>`)}
<ellipse cx="${w / 2}" cy="${h * 0.79}" rx="${w * 0.4}" ry="${h * 0.12}" fill="#4a2a1c" opacity=".16"/><ellipse cx="${w / 2}" cy="${h * 0.775}" rx="${w * 0.39}" ry="${h * 0.115}" fill="${mat}"/><ellipse cx="${w / 2}" cy="${h * 0.772}" rx="${w * 0.31}" ry="${h * 0.085}" fill="${darker(mat, 0.05)}"/>`,
      front: beams(w, h),
    }
  },
  // The counter begins at 0.65 of the height, and `floor` at 0.83 falls on the white plate that
  // lies on it.
  cafe(w, h, d) {
    const tone = d.pick(['#6b4636', '#3f5a52', '#5b4a6e', '#7a4a4a'])
    // Changes just the sky behind the window; the lamps and the spots of light are drawn either
    // way.
    const isEvening = d.roll() < 0.5
    const outside = isEvening ? ['#3b3f73', '#c9738a', '#ffc58a'] : ['#cfe8fb', '#f8eedd', '#ffdcb3']
    // The window posts end at 0.66 of the height, a little below the counter's top edge at 0.65,
    // so the counter hides their ends and no gap shows. Each lamp hangs 0.035 of the height lower
    // than the one to its left: with `h` = 600 the bulbs are at 120, 141 and 162.
    return {
      floor: h * 0.83,
      behind: `${ground(w, h, outside)}${bokeh(w, h * 0.6, d, ['#ffd58a', '#fff1cf', '#ff9f80', '#bfe3ff'])}
${rect(0, 0, w, h * 0.07, tone)}${rect(w * 0.32, 0, 14, h * 0.66, tone)}${rect(w * 0.68, 0, 14, h * 0.66, tone)}
${[0.18, 0.52, 0.85].map((x, at) => `<path d="M${w * x} 0v${h * (0.12 + at * 0.035)}" stroke="${darker(tone, 0.3)}" stroke-width="5"/><path d="M${w * x - 44} ${h * (0.2 + at * 0.035)}q8 -48 44 -54q36 6 44 54z" fill="${darker(tone, 0.35)}"/><circle cx="${w * x}" cy="${h * (0.2 + at * 0.035)}" r="17" fill="#fff2c4"/><circle cx="${w * x}" cy="${h * (0.2 + at * 0.035)}" r="70" fill="#ffd98a" opacity=".25"/>`).join('')}
<defs>${linear('bar', [lighter(tone, 0.32), tone])}</defs>${rect(0, h * 0.65, w, h * 0.35, 'url(#bar)')}${rect(0, h * 0.65, w, 10, lighter(tone, 0.5))}
<ellipse cx="${w / 2}" cy="${h * 0.84}" rx="${w * 0.33}" ry="${h * 0.06}" fill="#fff" opacity=".92"/><ellipse cx="${w / 2}" cy="${h * 0.836}" rx="${w * 0.24}" ry="${h * 0.04}" fill="${lighter(tone, 0.75)}"/>`,
      front: '',
    }
  },
  // Figures sit rather than stand here: `floor` at 0.82 lies on the seat, which reaches from 0.62
  // to 0.92, and not on the strip of ground that begins at 0.93.
  sofa(w, h, d) {
    const [light, dark] = d.pick(walls)
    const cloth = d.pick(['#7ec8a9', '#f2a488', '#8fb1ea', '#e9b94f', '#b79ae0', '#6f9a8d'])
    // The seat is painted after the back cushions and hides their lower end: with `h` = 1000 they
    // reach from 440 to 720, and the seat covers them from 620.
    const seat = h * 0.62
    // Painted from the wall forward: pictures, lamp, back, cushions, seat, arms, pillow. The arms
    // stick out 0.04 of the width on both sides. The pillow takes both its sides from `w`, which
    // keeps it square at any height.
    return {
      floor: h * 0.82,
      behind: `${ground(w, h, [light, dark])}
${rect(w * 0.12, h * 0.1, w * 0.22, h * 0.2, '#fff', 'rx="8"')}${rect(w * 0.14, h * 0.12, w * 0.18, h * 0.16, d.pick(['#ffd9a8', '#bfe3ff', '#c9f0d5']), 'rx="4"')}<circle cx="${w * 0.26}" cy="${h * 0.17}" r="15" fill="#fff" opacity=".8"/>${rect(w * 0.38, h * 0.06, w * 0.15, h * 0.17, '#fff', 'rx="8"')}${rect(w * 0.395, h * 0.077, w * 0.12, h * 0.136, mix(cloth, '#ffffff', 0.4), 'rx="4"')}
<path d="M${w * 0.86} ${h * 0.28}V${h}" stroke="#8d7464" stroke-width="8"/><path d="M${w * 0.76} ${h * 0.3}L${w * 0.81} ${h * 0.13}H${w * 0.91}L${w * 0.96} ${h * 0.3}Z" fill="#fff3cd"/><circle cx="${w * 0.86}" cy="${h * 0.28}" r="${w * 0.24}" fill="#ffe9a8" opacity=".35"/>
${rect(w * 0.04, h * 0.4, w * 0.92, h * 0.4, darker(cloth, 0.1), `rx="${w * 0.08}"`)}${rect(w * 0.1, h * 0.44, w * 0.39, h * 0.28, cloth, 'rx="30"')}${rect(w * 0.51, h * 0.44, w * 0.39, h * 0.28, cloth, 'rx="30"')}
${rect(w * 0.02, seat, w * 0.96, h * 0.3, lighter(cloth, 0.16), 'rx="36"')}${rect(-w * 0.04, h * 0.52, w * 0.14, h * 0.42, darker(cloth, 0.06), 'rx="34"')}${rect(w * 0.9, h * 0.52, w * 0.14, h * 0.42, darker(cloth, 0.06), 'rx="34"')}
<rect x="${w * 0.13}" y="${h * 0.47}" width="${w * 0.2}" height="${w * 0.2}" rx="24" fill="${d.pick(['#fff', '#ffd36b', '#ff9db0'])}" transform="rotate(-12 ${w * 0.23} ${h * 0.56})"/>${rect(0, h * 0.93, w, h * 0.07, darker(dark, 0.22))}`,
      front: '',
    }
  },
  // `floor` at 0.95 lies on the walkway in front of the water, which begins at 0.9.
  skyline(w, h, d) {
    const [top, middle, low] = d.pick([
      ['#15163f', '#3c3a8c', '#e0709a'],
      ['#0d1b3f', '#1f4b87', '#62b7d9'],
      ['#241347', '#6a3390', '#ff8d79'],
      ['#2b2d6b', '#a25a9c', '#ffc07a'],
    ])
    // Serves the two nearer rows of buildings and the glints on the water, so that both shine in
    // the same colours. The farthest row gets no lights.
    const lights = ['#ffe08a', '#ffd0a3', '#bfe9ff', '#ff9fc0']
    // The shore line, shared by the three rows of buildings and the water. The glints start 6
    // below it, so none of them touches the houses.
    const water = h * 0.78
    // Mixed from the two lower sky colours, so that the farthest houses fade into the sky behind
    // them.
    const far = mix(middle, low, 0.35)
    // The rows go from far to near with falling heights of 0.42, 0.36 and 0.22, or the near ones
    // would hide the rest. The nine railing posts stand in the middle of equal parts: with `w` =
    // 900 at 50, 150 and so on to 850. They end at 0.92 of the height, and the walkway, painted
    // later from 0.9, covers their feet.
    return {
      floor: h * 0.95,
      behind: `${ground(w, h, [top, middle, low])}${stars(w, h * 0.4, d)}<circle cx="${w * d.roll(0.15, 0.85)}" cy="${h * d.roll(0.1, 0.24)}" r="${d.roll(30, 52)}" fill="#fff4d1"/>
${buildings(w, water, d, water, h * 0.42, far)}${buildings(w, water, d, water, h * 0.36, mix(top, middle, 0.5), lights)}${buildings(w, water, d, water, h * 0.22, darker(top, 0.2), lights)}
<defs>${linear('water', [mix(low, top, 0.4), top])}</defs>${rect(0, water, w, h - water, 'url(#water)')}${many(46, () => rect(d.roll(0, w), d.roll(water + 6, h), d.roll(20, 90), 4, d.pick(lights), `rx="2" opacity="${d.roll(0.08, 0.4)}"`))}
<g stroke="${darker(top, 0.45)}" stroke-width="7">${many(9, (at) => `<path d="M${(w * (at + 0.5)) / 9} ${h * 0.83}V${h * 0.92}"/>`)}<path d="M0 ${h * 0.835}H${w}" stroke-width="9"/></g>${rect(0, h * 0.9, w, h * 0.1, mix(top, middle, 0.3))}${rect(0, h * 0.9, w, 5, mix(low, middle, 0.4))}`,
      front: '',
    }
  },
  // A screen with a game on it above a desk with a keyboard. `glow` and `second` colour the
  // screen, its light and the keys alike.
  desk(w, h, d) {
    const [glow, second] = d.pick([
      ['#8d5bff', '#26d9c7'],
      ['#ff5c9d', '#5b8cff'],
      ['#23c562', '#b7ff5b'],
      ['#ff8a3d', '#ff4f7b'],
      ['#3fa7ff', '#a06bff'],
    ])
    const dark = mix('#14122b', glow, 0.1)
    // The screen's box, which the frame, the clip path, the light around it and all that is shown
    // on it are measured from. The frame adds 12 on each side, hence 24 to the width and height.
    const [sx, sy, sw, sh] = [w * 0.1, h * 0.12, w * 0.8, h * 0.42]
    // Just the `L` steps of the dotted route; the template puts the starting `M` before them, and
    // without it the path would draw nothing. The points keep off the rim: with `w` = 1000 the
    // screen reaches from 100 to 900 and they fall between 148 and 852.
    const path = many(5, () => `L${sx + d.roll(0.06, 0.94) * sw} ${sy + d.roll(0.1, 0.9) * sh}`)
    // The hills are drawn for the full `w`, wider than the screen, and only the clip path keeps
    // them inside it. On the keyboard, `column / 13` runs from 0 to 1 over the 14 columns, so each
    // row shows the whole blend of the two colours. The circle in `front` uses the screen blend,
    // which can lighten the figures but not darken them.
    return {
      floor: h * 0.88,
      behind: `${ground(w, h, [mix(dark, glow, 0.3), dark])}<defs>${blur('glow', 34)}${linear('screen', [mix(glow, '#101030', 0.25), mix(second, '#101030', 0.35)], 'x2="1" y2="1"')}<clipPath id="inside"><rect x="${sx}" y="${sy}" width="${sw}" height="${sh}" rx="14"/></clipPath></defs>
<rect x="${sx}" y="${sy}" width="${sw}" height="${sh}" fill="${glow}" opacity=".75" filter="url(#glow)"/>
${rect(sx - 12, sy - 12, sw + 24, sh + 24, '#1b1930', 'rx="22"')}${rect(sx, sy, sw, sh, 'url(#screen)', 'rx="14"')}
<g clip-path="url(#inside)">${hills(w, h, d, sy + sh * 0.62, sh * 0.1, mix(second, '#1c1c44', 0.35))}${hills(w, h, d, sy + sh * 0.8, sh * 0.07, mix(glow, '#1c1c44', 0.55))}
<path d="M${sx + sw * 0.05} ${sy + sh * 0.9}${path}" fill="none" stroke="#fff" stroke-opacity=".28" stroke-width="6" stroke-linejoin="round" stroke-dasharray="2 16" stroke-linecap="round"/>${many(7, () => circle(sx + d.roll(0, sw), sy + d.roll(0, sh), d.roll(4, 9), d.pick([second, '#ffffff', '#ffd36b']), 'opacity=".85"'))}
${rect(sx + 18, sy + 18, sw * 0.26, 12, '#fff', 'rx="6" opacity=".85"')}${rect(sx + 18, sy + 38, sw * 0.18, 9, '#7dffb2', 'rx="4.5"')}${rect(sx + sw - 92, sy + 18, 74, 74, '#000', 'rx="10" opacity=".35"')}${circle(sx + sw - 58, sy + 52, 7, second)}</g>
${rect(w * 0.45, sy + sh + 12, w * 0.1, h * 0.07, '#26243f')}
<defs>${linear('top', [mix('#3a3557', glow, 0.2), '#1d1a33'])}</defs>${rect(0, h * 0.64, w, h * 0.36, 'url(#top)')}${rect(0, h * 0.64, w, 6, lighter(glow, 0.3))}
<g transform="translate(${w * 0.12} ${h * 0.74})">${rect(0, 0, w * 0.76, h * 0.15, '#15132a', 'rx="16"')}${many(4, (row) => many(14, (column) => rect(14 + (column * (w * 0.76 - 20)) / 14, 10 + (row * (h * 0.15 - 14)) / 4, (w * 0.76) / 14 - 10, (h * 0.15) / 4 - 8, mix(glow, second, column / 13), 'rx="5" opacity=".75"')))}</g>`,
      front: `<circle cx="${w / 2}" cy="${h * 0.3}" r="${w * 0.6}" fill="${glow}" opacity=".12" style="mix-blend-mode:screen"/>`,
    }
  },
  // `floor` is the middle of the pale pool of light on the boards, both at 0.87 of the height, so
  // moving one means moving the other.
  stage(w, h, d) {
    const [a, b] = d.pick([
      ['#ff5f8f', '#6a35d8'],
      ['#ffb14a', '#d83a6a'],
      ['#3fd0e8', '#3a45c8'],
      ['#8fe05a', '#1b8a78'],
      ['#b58cff', '#4a2a9e'],
    ])
    // A beam from above the top edge, at `x`, to a foot 0.4 of the width wide whose middle is `x +
    // lean`. The outer two lean inwards: 0.1 with 0.34 lands on 0.24 to 0.64, and 0.9 with -0.34
    // on 0.36 to 0.76, so all three meet where the figures stand.
    const cone = (x, lean, colour) =>
      `<path d="M${w * x} -20L${w * (x + lean - 0.2)} ${h * 0.92}H${w * (x + lean + 0.2)}Z" fill="${colour}" opacity=".3"/>`
    // The beams share a group with the screen blend, which brightens the curtain behind them. They
    // end at 0.92 of the height, but the boards, painted later from 0.78, cover their feet. The
    // notes in `front` fly before the figures.
    return {
      floor: h * 0.87,
      behind: `${ground(w, h, [darker(b, 0.62), darker(b, 0.25), mix(a, b, 0.5)])}
<g fill="${darker(b, 0.45)}">${many(9, (at) => `<path d="M${(w * at) / 8 - 46} 0q46 ${h * 0.4} 0 ${h * 0.8}h60q-40 -${h * 0.4} 0 -${h * 0.8}z" opacity="${at % 2 ? 0.5 : 0.8}"/>`)}</g>
<g style="mix-blend-mode:screen">${cone(0.1, 0.34, a)}${cone(0.5, 0, '#fff3d0')}${cone(0.9, -0.34, lighter(a, 0.3))}</g>${bokeh(w, h * 0.7, d, [a, '#ffffff', lighter(b, 0.3)], 16)}
<defs>${linear('boards', [mix(a, b, 0.6), darker(b, 0.4)])}</defs>${rect(0, h * 0.78, w, h * 0.22, 'url(#boards)')}<ellipse cx="${w / 2}" cy="${h * 0.87}" rx="${w * 0.4}" ry="${h * 0.06}" fill="#fff6dc" opacity=".75"/>`,
      front: `<g fill="#fff">${many(5, (at) => `<g transform="translate(${w * (0.1 + at * 0.2)} ${h * d.roll(0.12, 0.5)}) rotate(${d.roll(-20, 20)}) scale(${d.roll(0.8, 1.5)})" opacity="${d.roll(0.45, 0.9)}"><ellipse cx="0" cy="0" rx="11" ry="8" transform="rotate(-20)"/><path d="M8 -2V-44q18 4 18 20" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/></g>`)}</g>`,
    }
  },
  // `floor` at 0.88 lies on the sand, well below the edge of the water.
  sea(w, h, d) {
    const [top, low, water, deep] = d.pick([
      ['#7fd0ff', '#e3f7ff', '#5fd6d8', '#2a9fc9'],
      ['#ff9a76', '#ffe0a1', '#ff9fa0', '#6a6fc4'],
      ['#8fa5f0', '#ffd1dc', '#9fb9ee', '#5a74c8'],
      ['#4fb4ee', '#c9f0ff', '#43c9b8', '#1e8fae'],
    ])
    // The horizon. The sun's middle is at least 10 above it, and the sea is painted after the sun,
    // so a low sun looks half sunk. Clouds stay between 40 and `line - 60`, a range that runs the
    // right way only when `h` is above about 238.
    const line = h * 0.42
    const sand = d.pick(['#fbe3b5', '#f7d8a8', '#ffeacb'])
    // Foam and sand are the same curve, the sand 0.03 of the height lower, which leaves a white
    // band along the shore. Change both paths together, or the band becomes uneven. The sea's box
    // is `h` high from the horizon on and so runs past the bottom, where the sand covers it.
    return {
      floor: h * 0.88,
      behind: `${ground(w, h, [top, low])}<circle cx="${w * d.roll(0.2, 0.8)}" cy="${line - d.roll(10, h * 0.2)}" r="${d.roll(44, 70)}" fill="#fff7d8"/>${many(3, () => cloud(d.roll(0, w), d.roll(40, line - 60), d.roll(0.5, 1.1), '#fff', 0.7))}
<defs>${linear('sea', [water, deep])}</defs>${rect(0, line, w, h, 'url(#sea)')}${many(22, () => rect(d.roll(-30, w), line + d.roll(8, h * 0.26), d.roll(30, 130), 5, '#fff', `rx="2.5" opacity="${d.roll(0.15, 0.6)}"`))}
<path d="M0 ${h * 0.7}C${w * 0.2} ${h * 0.64} ${w * 0.34} ${h * 0.74} ${w * 0.55} ${h * 0.69}S${w * 0.86} ${h * 0.66} ${w} ${h * 0.72}V${h}H0Z" fill="#fff" opacity=".85"/><path d="M0 ${h * 0.73}C${w * 0.2} ${h * 0.67} ${w * 0.34} ${h * 0.77} ${w * 0.55} ${h * 0.72}S${w * 0.86} ${h * 0.69} ${w} ${h * 0.75}V${h}H0Z" fill="${sand}"/>${many(40, () => circle(d.roll(0, w), d.roll(h * 0.8, h), d.roll(1.5, 3.5), darker(sand, 0.2), 'opacity=".5"'))}`,
      front: '',
    }
  },
  map(w, h, d) {
    const [paper, park, water] = d.pick([
      ['#f7f1e3', '#cdeac2', '#bfe3f5'],
      ['#eef3f7', '#c9ecd6', '#b5d7f7'],
      ['#fdf0e6', '#d9e8b5', '#c6dff5'],
    ])
    // Thrown once for the whole map, so that all streets slant the same way.
    const lean = d.roll(-50, 50)
    // Two streets in one path, one going down and one going across. `at` is the place of the first
    // from the left and of the second from the top, though the caller works it out from `w` alone.
    // Colour, line ends and the missing fill come from the group around it.
    const street = (at, wide) =>
      `<path d="M${at + lean} -20C${at} ${h * 0.3} ${at + 40} ${h * 0.6} ${at - lean} ${h + 20}M-20 ${at - lean}C${w * 0.3} ${at + 30} ${w * 0.6} ${at - 30} ${w + 20} ${at + lean}" stroke-width="${wide}"/>`
    // The two ends of the route, one on the left and one on the right. Their ranges lie 0.38 of
    // the width apart at the least, so with `w` = 1000 the pins are never closer than 380.
    const [x1, y1, x2, y2] = [
      w * d.roll(0.12, 0.3),
      h * d.roll(0.16, 0.3),
      w * d.roll(0.68, 0.86),
      h * d.roll(0.14, 0.34),
    ]
    // `x` and `y` are the tip, so the pin points exactly at the end of the route; its body rises
    // 96 above that.
    const pin = (x, y, colour) =>
      `<ellipse cx="${x}" cy="${y}" rx="16" ry="6" opacity=".25"/><path d="M${x} ${y}C${x - 46} ${y - 52} ${x - 34} ${y - 96} ${x} ${y - 96}S${x + 46} ${y - 52} ${x} ${y}Z" fill="${colour}"/><circle cx="${x}" cy="${y - 62}" r="13" fill="#fff"/>`
    // Painted like a printed map: water, parks, streets, route, pins, and over them all two faint
    // folds at the thirds. Odd streets are 22 wide and even ones 9, which gives two main roads and
    // three lanes each way.
    return {
      floor: h * 0.9,
      behind: `${ground(w, h, [paper, darker(paper, 0.04)])}<path d="M${d.roll(-40, w * 0.4)} -20C${w * 0.2} ${h * 0.4} ${w * 0.9} ${h * 0.3} ${w * 1.05} ${h * 0.8}" fill="none" stroke="${water}" stroke-width="${d.roll(50, 90)}"/>${many(6, () => rect(d.roll(-40, w * 0.8), d.roll(0, h * 0.9), d.roll(70, 190), d.roll(60, 160), park, 'rx="26"'))}
<g fill="none" stroke="#fff" stroke-linecap="round">${many(5, (at) => street(w * (0.1 + at * 0.2) + d.roll(-20, 20), at % 2 ? 22 : 9))}</g>
<path d="M${x1} ${y1}C${w * 0.3} ${h * 0.66} ${w * 0.6} ${h * 0.04} ${x2} ${y2}" fill="none" stroke="#ff6b6b" stroke-width="9" stroke-linecap="round" stroke-dasharray="2 20"/>${pin(x1, y1, '#23c562')}${pin(x2, y2, '#ff6b6b')}
<path d="M${w / 3} 0V${h}M${(w * 2) / 3} 0V${h}" stroke="#000" stroke-opacity=".06" stroke-width="10"/>`,
      front: '',
    }
  },
  mountain(w, h, d) {
    // Decided before the colours, since sky, ridges and what hangs in the sky all depend on it.
    // The night has one fixed palette and makes no further pick, so the two cases take different
    // numbers of throws from `d`.
    const isNight = d.roll() < 0.5
    const [top, low] = isNight
      ? ['#0f1a45', '#5a5fb0']
      : d.pick([
          ['#ff9e80', '#ffe3ae'],
          ['#86c9f7', '#eaf7ff'],
        ])
    // By day the far ridge is mixed with the chosen sky colour, so it suits either sky; the near
    // colour stays the same.
    const [far, near] = isNight ? ['#3a4390', '#1c2358'] : [mix(top, '#5a78b0', 0.5), '#3f7f78']
    // Layers go from far to near, each with a lower line: 0.22, 0.42, 0.74 and 0.86 of the height.
    // The pines come between the last two, so the front hill can cover their feet. `floor` at 0.9
    // is on that front hill.
    return {
      floor: h * 0.9,
      behind: `${ground(w, h, [top, low])}${isNight ? `${stars(w, h * 0.6, d, 110)}<path d="M${w * 0.1} ${h * 0.5}Q${w * 0.5} ${h * 0.1} ${w} 0" stroke="#fff" stroke-opacity=".1" stroke-width="70" fill="none"/>` : `<circle cx="${w * d.roll(0.2, 0.8)}" cy="${h * 0.34}" r="52" fill="#fff6d6"/>${many(3, () => cloud(d.roll(0, w), d.roll(30, h * 0.3), d.roll(0.5, 1), '#fff', 0.75))}`}
${peaks(w, h, d, h * 0.22, h * 0.4, far, '#ffffff')}${peaks(w, h, d, h * 0.42, h * 0.3, mix(far, near, 0.5))}${hills(w, h, d, h * 0.74, 26, near)}${many(8, () => pine(d.roll(0, w), h * d.roll(0.76, 0.84), d.roll(0.5, 0.9), darker(near, 0.2)))}${hills(w, h, d, h * 0.86, 12, darker(near, 0.12))}`,
      front: '',
    }
  },
  // A view through a wet window; `floor` at 0.86 is on the sill, which begins at 0.78.
  rain(w, h, d) {
    const [top, low] = d.pick([
      ['#30466e', '#7f9cc4'],
      ['#3a3a63', '#9a84b8'],
      ['#2f5a66', '#8fc0bd'],
    ])
    // Only the houses are blurred, while the drops stay sharp, which puts them on the glass. The
    // frame and the sill come last and cover drops that reach over them. A drop's path isn't
    // closed, but a fill closes it by itself. The minus in `q-${...}` is part of the text, so the
    // thrown number must be positive.
    return {
      floor: h * 0.86,
      behind: `${ground(w, h, [top, low])}<defs>${blur('wet', 9)}</defs><g filter="url(#wet)">${buildings(w, h * 0.8, d, h * 0.8, h * 0.5, darker(top, 0.1), ['#ffd98a', '#ffb38a', '#a8dcff'])}</g>${bokeh(w, h * 0.8, d, ['#ffd98a', '#ff9f9f', '#9fd8ff'], 24)}
<g fill="#fff">${many(70, () => `<path d="M${d.roll(0, w)} ${d.roll(0, h * 0.78)}q-${d.roll(3, 8)} ${d.roll(8, 18)} 0 ${d.roll(12, 22)}q${d.roll(3, 8)} -6 0 -${d.roll(12, 20)}" opacity="${d.roll(0.25, 0.7)}"/>`)}</g><g stroke="#fff" stroke-linecap="round">${many(16, () => `<path d="M${d.roll(0, w)} ${d.roll(0, h * 0.5)}v${d.roll(30, 140)}" stroke-width="${d.roll(2, 4)}" stroke-opacity="${d.roll(0.12, 0.3)}"/>`)}</g>
${rect(w * 0.49, 0, 14, h * 0.78, '#f4ede4')}${rect(0, h * 0.78, w, h * 0.22, '#f4ede4')}${rect(0, h * 0.78, w, 10, '#fff')}${rect(0, h * 0.95, w, h * 0.05, '#ddd0c2')}`,
      front: '',
    }
  },
  park(w, h, d) {
    const [top, low, grass] = d.pick([
      ['#8fd6ff', '#eafaff', '#8ed66f'],
      ['#ffd9a0', '#fff4dc', '#a9cf5e'],
      ['#a8e0f0', '#f4fff0', '#6fc98a'],
      ['#ffc59a', '#fff0d8', '#d9a24a'],
    ])
    // The trees stand at even steps, moved by up to 20: with `w` = 1000 around 80, 300, 520, 740
    // and 960. The near hill is painted after them and hides what reaches below its line. The path
    // widens from 0.06 of the width at the hill to 0.6 at the bottom, which gives the lawn its
    // depth.
    return {
      floor: h * 0.88,
      behind: `${ground(w, h, [top, low])}${many(3, () => cloud(d.roll(0, w), d.roll(30, h * 0.28), d.roll(0.6, 1.2), '#fff'))}${hills(w, h, d, h * 0.5, 26, lighter(grass, 0.35))}${many(5, (at) => tree(w * (0.08 + at * 0.22) + d.roll(-20, 20), h * d.roll(0.54, 0.62), d.roll(0.7, 1.3), d.pick([grass, darker(grass, 0.12), lighter(grass, 0.1)])))}${hills(w, h, d, h * 0.62, 14, grass)}
<path d="M${w * 0.44} ${h * 0.62}C${w * 0.6} ${h * 0.74} ${w * 0.2} ${h * 0.82} ${w * 0.24} ${h}H${w * 0.84}C${w * 0.72} ${h * 0.8} ${w * 0.62} ${h * 0.74} ${w * 0.5} ${h * 0.62}Z" fill="#fbeed5"/>${many(18, () => circle(d.roll(0, w), d.roll(h * 0.7, h), d.roll(3, 7), d.pick(['#fff', '#ffd95e', '#ff9fb5'])))}`,
      front: beams(w, h),
    }
  },
  study(w, h, d) {
    const wood = d.pick(woods)
    // Also the choice of colours for the lamp's shade.
    const books = ['#ff8f8f', '#6fb4f0', '#ffd067', '#7ed6a0', '#b39af0']
    // A book's height is thrown first, because its top is the shelf's line less that height; so
    // every book stands on the shelf. With `w` = 1000 books are 42 wide in steps of 50, leaving
    // gaps of 8. The notebook's fold is at 0.27 of the width, and its written lines end at 0.23 on
    // the left page at the latest, so none crosses it.
    return {
      floor: h * 0.86,
      behind: `${ground(w, h, d.pick(walls))}${rect(w * 0.05, h * 0.3, w * 0.9, 14, darker(wood, 0.1), 'rx="4"')}${many(
        11,
        (at) => {
          const tall = h * d.roll(0.12, 0.2)
          return rect(w * (0.09 + at * 0.05), h * 0.3 - tall, w * 0.042, tall, d.pick(books), 'rx="4"')
        },
      )}${plant(w * 0.82, h * 0.24, 0.7)}
<defs>${linear('wood', [lighter(wood, 0.25), wood])}</defs>${rect(0, h * 0.58, w, h * 0.42, 'url(#wood)')}<ellipse cx="${w * 0.5}" cy="${h * 0.78}" rx="${w * 0.5}" ry="${h * 0.2}" fill="#fff3c9" opacity=".5"/>
<g transform="translate(${w * 0.22} ${h * 0.68}) rotate(-7)">${rect(0, 0, w * 0.54, h * 0.25, '#fff', 'rx="10"')}<path d="M${w * 0.27} 0v${h * 0.25}" stroke="#d9dfe6" stroke-width="5"/>${many(5, (at) => rect(w * 0.03, h * (0.035 + at * 0.04), w * d.roll(0.12, 0.2), 6, '#c9d6e4', 'rx="3"'))}${many(4, (at) => rect(w * 0.3, h * (0.035 + at * 0.04), w * d.roll(0.12, 0.2), 6, '#c9d6e4', 'rx="3"'))}</g>
<g transform="translate(${w * 0.87} ${h * 0.6})"><path d="M0 0V-${h * 0.14}L-${w * 0.1} -${h * 0.22}" fill="none" stroke="#4a4a68" stroke-width="9" stroke-linejoin="round"/><ellipse rx="44" ry="12" fill="#4a4a68"/><path d="M-${w * 0.04} -${h * 0.25}L-${w * 0.2} -${h * 0.17}L-${w * 0.11} -${h * 0.11}Z" fill="${d.pick(books)}"/></g>`,
      front: '',
    }
  },
  party(w, h, d) {
    const [a, b] = d.pick([
      ['#ffb3c8', '#ff7a9a'],
      ['#b9a5ff', '#7a5fe0'],
      ['#8fe3d0', '#23b58a'],
      ['#ffd27a', '#ff9340'],
      ['#9cc9ff', '#4a7de8'],
    ])
    // Lanterns and balloons choose from this with `% 5`, so a shorter list would give them an
    // undefined colour and a longer one would leave its last colours to the confetti alone.
    const paper = ['#ffe066', '#7ee0a8', '#ff8fab', '#8fd0ff', '#fff']
    // Drawn around the middle of the balloon, so `x` and `y` are that middle and `size` scales the
    // string with it. The string is painted first and its upper end vanishes behind the balloon.
    const balloon = (x, y, size, colour) =>
      `<g transform="translate(${x} ${y}) scale(${size})"><path d="M0 64q-16 60 6 130" fill="none" stroke="#fff" stroke-opacity=".7" stroke-width="3"/><ellipse rx="48" ry="60" fill="${colour}"/><ellipse cx="-16" cy="-22" rx="10" ry="17" fill="#fff" opacity=".5" transform="rotate(20)"/><path d="M-9 66L0 56L9 66Z" fill="${colour}"/></g>`
    // `T` mirrors the curve before it, so the garland sags on the left and rises on the right. One
    // full sine wave hangs the 12 lanterns roughly along it; a change to the curve needs one to
    // the wave. The balloons keep to 0.1, 0.24, 0.68, 0.8 and 0.92 of the width and leave the
    // middle to the figures.
    return {
      floor: h * 0.86,
      behind: `${ground(w, h, [b, a])}${bokeh(w, h, d, ['#fff', lighter(a, 0.5)], 18)}
<path d="M-10 ${h * 0.08}Q${w * 0.25} ${h * 0.24} ${w * 0.5} ${h * 0.1}T${w + 10} ${h * 0.08}" fill="none" stroke="#fff" stroke-opacity=".8" stroke-width="4"/>${many(12, (at) => circle((w * (at + 0.5)) / 12, h * (0.11 + 0.05 * Math.sin((at / 11) * Math.PI * 2)) + 8, 11, paper[at % 5]))}
${many(5, (at) => balloon(w * [0.1, 0.24, 0.8, 0.92, 0.68][at], h * d.roll(0.24, 0.46), d.roll(0.8, 1.25), paper[(at + 1) % 5]))}
${rect(0, h * 0.78, w, h * 0.22, '#fff', 'opacity=".92"')}<path d="${many(9, (at) => `M${(w * at) / 8 - 46} ${h * 0.78}a46 40 0 0 0 92 0z`)}" fill="${lighter(b, 0.35)}"/>`,
      front: many(46, () =>
        rect(
          d.roll(0, w),
          d.roll(0, h * 0.9),
          d.roll(7, 14),
          d.roll(5, 9),
          d.pick(paper),
          `rx="2" transform="rotate(${d.roll(-30, 30)})"`,
        ),
      ),
    }
  },
  cinema(w, h, d) {
    // From light to dark. The film's gradient takes them the other way round, and the lightest is
    // also the light that falls from the screen into the room.
    const [a, b, c] = d.pick([
      ['#ffcf8a', '#f0728f', '#5b3fa0'],
      ['#bff0ff', '#5fa8e8', '#2b3f8c'],
      ['#d8ffd0', '#4fc08f', '#1f5a66'],
      ['#ffe3f0', '#c87fe0', '#4a2f8c'],
    ])
    // The screen's box: the glow, the clip path, the film and the upper corners of the falling
    // light all use it.
    const [x, y, sw, sh] = [w * 0.08, h * 0.1, w * 0.84, h * 0.4]
    // The second row of seats is 0.08 of the height lower, painted later and shifted by 0.1 of the
    // width, half a seat's step, so its seats fill the gaps of the first. A seat is 0.17 of the
    // width wide with two corners of 30, so its straight top needs a `w` above about 353.
    return {
      floor: h * 0.92,
      behind: `${ground(w, h, ['#17132e', '#2c2144'])}<defs>${linear('film', [c, b, a])}${blur('glow', 40)}<clipPath id="screen"><rect x="${x}" y="${y}" width="${sw}" height="${sh}" rx="8"/></clipPath></defs>
<rect x="${x}" y="${y}" width="${sw}" height="${sh}" fill="${b}" filter="url(#glow)" opacity=".8"/>${rect(x, y, sw, sh, 'url(#film)', 'rx="8"')}<g clip-path="url(#screen)">${circle(w * d.roll(0.3, 0.7), y + sh * 0.62, sh * 0.24, '#fff8df')}${hills(w, h, d, y + sh * 0.74, sh * 0.07, darker(c, 0.1))}${hills(w, h, d, y + sh * 0.88, sh * 0.05, darker(c, 0.4))}</g>
<path d="M${x} ${y + sh}L${-w * 0.2} ${h}H${w * 1.2}L${x + sw} ${y + sh}Z" fill="${a}" opacity=".12"/>
${[0, 1].map((row) => many(6, (at) => `<path d="M${w * (at * 0.2 - 0.08 + row * 0.1)} ${h * (0.84 + row * 0.08)}v-${h * 0.12}q0 -30 30 -30h${w * 0.17 - 60}q30 0 30 30v${h * 0.3}z" fill="${row ? '#8a2f4f' : '#5e2040'}"/>`)).join('')}`,
      front: '',
    }
  },
  snow(w, h, d) {
    const [top, low] = d.pick([
      ['#7fa8e8', '#eaf3ff'],
      ['#5a5fa8', '#f3c9dc'],
      ['#9fd0ec', '#ffffff'],
    ])
    // All 70 flakes are in `front` and spread over the full height, so it snows on the figures
    // too.
    return {
      floor: h * 0.88,
      behind: `${ground(w, h, [top, low])}${peaks(w, h, d, h * 0.26, h * 0.34, mix(top, '#ffffff', 0.35), '#fff')}${hills(w, h, d, h * 0.6, 22, '#dfeafa')}${many(9, () => pine(d.roll(0, w), h * d.roll(0.6, 0.72), d.roll(0.7, 1.3), d.pick(['#4f8a86', '#3f7478', '#6a9f98']), '#fff'))}${hills(w, h, d, h * 0.76, 14, '#fff')}${hills(w, h, d, h * 0.9, 8, '#eef4fd')}`,
      front: `<g fill="#fff">${many(70, () => circle(d.roll(0, w), d.roll(0, h), d.roll(2, 7), '#fff', `opacity="${d.roll(0.4, 0.95)}"`))}</g>`,
    }
  },
  flowers(w, h, d) {
    const [top, low, field] = d.pick([
      ['#a8dcff', '#fff3f6', '#9bd88a'],
      ['#ffd3c2', '#fff7e4', '#b5d97a'],
      ['#cfc6ff', '#fff0fa', '#8fcf9f'],
    ])
    // `bloom` picks among exactly three, and the petals in `front` take the middle one.
    const tones = d.pick([
      ['#ff8fb0', '#ffc2d4', '#fff'],
      ['#ffd24a', '#ffe999', '#ff9f5a'],
      ['#b39af5', '#dccfff', '#fff'],
    ])
    // The colour comes from the place and costs no throw: `x` = 200.4 rounds to 200, and 200 % 3
    // is 2, the third tone. `x` must not be negative, or the index could be too. The five petals
    // are one ellipse turned in steps of 72 degrees.
    const bloom = (x, y, size) =>
      `<g transform="translate(${x} ${y}) scale(${size})"><path d="M0 0v60" stroke="#5faa62" stroke-width="6"/>${[0, 72, 144, 216, 288].map((angle) => `<ellipse cy="-15" rx="11" ry="16" fill="${tones[Math.round(x) % 3]}" transform="rotate(${angle})"/>`).join('')}<circle r="8" fill="#ffe27a"/></g>`
    // `at` sets both height and size: the first flower is at 0.62 of the height with size 0.5, the
    // last at about 0.92 with size 1.23. Nearer ones are thus larger and, painted later, cover
    // those behind.
    return {
      floor: h * 0.9,
      behind: `${ground(w, h, [top, low])}${many(3, () => cloud(d.roll(0, w), d.roll(30, h * 0.24), d.roll(0.6, 1.1), '#fff'))}${hills(w, h, d, h * 0.5, 20, lighter(field, 0.4))}${hills(w, h, d, h * 0.6, 16, field)}${many(34, (at) => bloom(d.roll(0, w), h * (0.62 + at * 0.009), 0.5 + at * 0.022))}`,
      front: `${many(14, () => `<ellipse cx="${d.roll(0, w)}" cy="${d.roll(0, h)}" rx="10" ry="6" fill="${tones[1]}" opacity=".9" transform="rotate(${d.roll(-20, 20)})"/>`)}${beams(w, h)}`,
    }
  },
  bedroom(w, h, d) {
    const [wall, cloth] = d.pick([
      ['#34376e', '#8f9cf0'],
      ['#43306b', '#c79be8'],
      ['#27506b', '#86cbd8'],
      ['#5a3558', '#f0a3b5'],
    ])
    // The window's box. The frame adds 12 on each side, and the curtains hang from 20 above it.
    const [x, y, sw, sh] = [w * 0.22, h * 0.08, w * 0.56, h * 0.42]
    // The inner `svg` has its own zero point at the window's corner and cuts off what leaves it,
    // so stars and moon are placed in `sw` and `sh` alone. The bulbs follow the cord by half a
    // sine wave: with `h` = 1000 the cord is lowest at 105 and the sixth bulb hangs at 111.
    // `floor` at 0.82 lies on the blanket.
    return {
      floor: h * 0.82,
      behind: `${ground(w, h, [darker(wall, 0.15), wall])}<defs>${linear('night', ['#131a4a', '#5a62b8'])}</defs>${rect(x - 12, y - 12, sw + 24, sh + 24, lighter(wall, 0.5), 'rx="18"')}${rect(x, y, sw, sh, 'url(#night)', 'rx="10"')}<svg x="${x}" y="${y}" width="${sw}" height="${sh}">${stars(sw, sh, d, 40)}<path d="M${sw * 0.7} ${sh * 0.2}a44 44 0 1 0 34 62a36 36 0 0 1 -34 -62z" fill="#fff1c4"/></svg>${rect(x + sw / 2 - 5, y, 10, sh, lighter(wall, 0.5))}
<path d="M${x - 40} ${y - 20}h90q-10 ${sh * 0.7} -70 ${sh * 1.1}h-60z" fill="${cloth}" opacity=".85"/><path d="M${x + sw + 40} ${y - 20}h-90q10 ${sh * 0.7} 70 ${sh * 1.1}h60z" fill="${cloth}" opacity=".85"/>
<path d="M0 ${h * 0.05}Q${w * 0.5} ${h * 0.16} ${w} ${h * 0.05}" fill="none" stroke="#1a1838" stroke-width="3"/>${many(11, (at) => circle((w * (at + 0.5)) / 11, h * (0.05 + 0.055 * Math.sin(((at + 0.5) / 11) * Math.PI)) + 6, 8, '#ffe39a') + circle((w * (at + 0.5)) / 11, h * (0.05 + 0.055 * Math.sin(((at + 0.5) / 11) * Math.PI)) + 6, 24, '#ffdf8a', 'opacity=".22"'))}
${rect(-10, h * 0.6, w + 20, h * 0.5, lighter(cloth, 0.3), 'rx="60"')}${rect(w * 0.06, h * 0.55, w * 0.36, h * 0.16, '#fff', 'rx="44"')}${rect(w * 0.56, h * 0.55, w * 0.36, h * 0.16, '#f3f0ff', 'rx="44"')}<path d="M-10 ${h * 0.74}Q${w * 0.5} ${h * 0.66} ${w + 10} ${h * 0.74}V${h}H-10Z" fill="${cloth}"/><path d="M-10 ${h * 0.76}Q${w * 0.5} ${h * 0.68} ${w + 10} ${h * 0.76}" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="8"/>`,
      front: '',
    }
  },
}
