/*
 * Draws six evening scenes as SVG fragments, without the outer svg element. Each lays its ground
 * first and then paints from back to front, since later shapes cover earlier ones. Sizes are
 * mostly shares of the width and height, with some fixed in pixels. Gradients, filters and clips
 * are found by fixed ids such as "lamp", so two scenes in one document would clash. Rolls are
 * taken in drawing order: with dice that follow a fixed sequence, one more roll changes all that
 * is rolled after it.
 */
import { blur, circle, ground, hills, rect, stars } from './landscape.mjs'
import { linear, many, radial } from './svg.mjs'

/**
 * Evenings to sit in, `w` wide and `h` high: the light is above, where the seats are, and whatever stands there stands
 * in the dark below, where people write. `d` throws the dice.
 */

const glow = (id, x, y, rx, ry, colour, opacity = 0.6) =>
  `<defs>${radial(id, [
    [colour, opacity],
    [colour, 0],
  ])}</defs><ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="url(#${id})"/>`

/** Small lights with a shine of their own. */
const lights = (count, d, [x1, y1, x2, y2], colours, size = 3) =>
  many(count, () => {
    // Rolled once and kept, because the halo and the light share place and colour. With size 3 the
    // light is 1.8 to 3 in radius and its halo four times that, 7.2 to 12.
    const [x, y, r, colour] = [d.roll(x1, x2), d.roll(y1, y2), d.roll(size * 0.6, size), d.pick(colours)]
    return `${circle(x, y, r * 4, colour, 'opacity=".12"')}${circle(x, y, r, colour, `opacity="${d.roll(0.45, 0.9)}"`)}`
  })

/** Houses from one side to the other, with somebody awake here and there. */
function street(w, h, d, top, fill, windows) {
  let houses = ''
  // There is no step in the loop head; the end of the body moves on by the house and a gap. A
  // house is at least 58 wide, so the loop ends, and the last one may run past the right side.
  for (let x = -10; x < w; ) {
    const width = d.roll(58, 112)
    // The given top is the highest a roof can be, and roofs fall up to 0.12 of the height below
    // it. The walls go down to the bottom of the picture, so a nearer street drawn later hides the
    // feet of the one behind.
    const roof = top + d.roll(0, h * 0.12)
    houses += rect(x, roof, width, h - roof, fill)
    // Rows start from this house's own roof. In a house 58 wide the columns begin at 12 and 32, as
    // the next, 52, is not below 42, so the windows keep off the right wall.
    for (let y = roof + 18; y < h * 0.93; y += 26)
      for (let column = x + 12; column < x + width - 16; column += 20)
        if (d.roll() < 0.16)
          houses += rect(column, y, 8, 11, d.pick(windows), `opacity="${d.roll(0.12, 0.4)}"`)
    x += width + d.roll(0, 16)
  }
  return houses
}

/**
 * The tip is 170 units above the given point and the foot 40 below it, so at size 0.6 the tree
 * runs from 102 above to 24 below.
 */
const fir = (x, y, size, fill) =>
  `<path transform="translate(${x} ${y}) scale(${size})" d="M0 -170L32 -98H18L50 -38H30L66 40H-66L-30 -38H-50L-18 -98H-32Z" fill="${fill}"/>`

export const evenings = {
  night: (w, h, d) =>
    `${ground(w, h, ['#17143d', '#2c2368', '#5b3285', ['#8c3f80', 1, 0.58], ['#2a1748', 1, 0.8], '#120d2c'])}
${glow('lamp', w / 2, h * 0.16, w * 0.5, h * 0.16, '#8f7bff', 0.4)}${stars(w, h * 0.42, d, 90)}
${street(w, h, d, h * 0.53, '#4a2768', ['#ffd98a'])}${street(w, h, d, h * 0.6, '#2b1a4d', ['#ffd98a', '#ffb38a', '#a8dcff'])}${street(w, h, d, h * 0.7, '#190f35', ['#ffd98a', '#ffb38a'])}`,

  // What people write stands before the horizon.
  neon: (w, h, d) => {
    // The horizon. The colours placed at 0.6 and 0.605 in the ground change at this same share of
    // the height, so all three must move together.
    const edge = h * 0.6
    const middle = w / 2
    // The clip cuts the sun off at the horizon, and its stripes get thinner as they rise. The
    // floor's lines are 34 apart at the horizon and 330 at the bottom, with number 7 upright in
    // the middle. The cross lines go by the square, so number 4 is only a quarter of the way down
    // and they crowd together far off.
    return `${ground(w, h, ['#12072e', '#2e0f5e', ['#561a70', 1, 0.52], ['#8f2a74', 1, 0.6], ['#160a33', 1, 0.605], '#0c0620'])}
<defs>${linear('sun', ['#ffd36b', '#ff4fa3'])}<clipPath id="above"><rect width="${w}" height="${edge}"/></clipPath></defs>
${glow('lamp', middle, h * 0.16, w * 0.5, h * 0.16, '#5f7bff', 0.4)}${stars(w, h * 0.4, d, 50)}
<g clip-path="url(#above)" opacity=".32">${glow('halo', middle, edge, w * 0.6, w * 0.42, '#ff4fa3', 0.7)}${circle(middle, edge, w * 0.25, 'url(#sun)')}${many(6, (at) => rect(0, edge - 18 - at * 30, w, 12 - at * 1.6, '#7a1f8f'))}</g>
<g stroke="#ff6bd6" stroke-width="2.5" opacity=".42">${many(15, (at) => `<path d="M${middle + (at - 7) * 34} ${edge}L${middle + (at - 7) * 330} ${h}"/>`)}${many(9, (at) => `<path d="M0 ${edge + (h - edge) * (at / 8) ** 2}H${w}"/>`)}</g>`
  },

  stage: (w, h, d) => {
    // Both places are shares of the width. The beam leaves the top 28 wide and ends 0.24 of the
    // width to either side of its aim: from 0.18 aimed at 0.6, it lands between 0.36 and 0.84.
    const beam = (x, to, colour, opacity) =>
      `<path d="M${w * x - 14} -30H${w * x + 14}L${w * (to + 0.24)} ${h * 0.8}H${w * (to - 0.24)}Z" fill="${colour}" opacity="${opacity}"/>`
    // A fold is more than 44 wide at every height, so neighbours set 44 apart leave no gap between
    // them.
    const fold = (x, at) =>
      `<path d="M${x - 30} -10C${x + 12} ${h * 0.3} ${x - 44} ${h * 0.55} ${x - 12} ${h * 0.84}H${x + 34}C${x + 2} ${h * 0.55} ${x + 56} ${h * 0.3} ${x + 26} -10Z" fill="${at % 2 ? '#8c1740' : '#5f0f33'}"/>`
    // The beams come after the curtains because the screen blend lightens what is already there.
    // They end at 0.8 of the height, where the glow of the boards lies.
    return `${ground(w, h, ['#2a0822', '#5c1238', ['#641737', 1, 0.42], ['#2b0a25', 1, 0.72], '#14061a'])}
<g opacity=".75">${many(4, (at) => fold(at * 44, at))}${many(4, (at) => fold(w - at * 44, at))}</g>
<defs>${blur('soft', 10)}</defs><g filter="url(#soft)" style="mix-blend-mode:screen">${beam(0.18, 0.6, '#ff7a5c', 0.13)}${beam(0.5, 0.5, '#ffe2a6', 0.12)}${beam(0.82, 0.4, '#ff5f9e', 0.13)}</g>
${glow('lamp', w / 2, h * 0.15, w * 0.42, h * 0.14, '#ffd9a0', 0.2)}${glow('boards', w / 2, h * 0.8, w * 0.62, h * 0.07, '#ffb46b', 0.5)}
${lights(30, d, [0, h * 0.05, w, h * 0.75], ['#ffe2a6', '#ffb38a', '#ffffff'], 2.6)}`
  },

  // Hills and firs take turns, and each nearer row is lower, larger and darker. The second row of
  // firs is shifted by 0.4 of a step so that it does not simply repeat the first. The lights come
  // last, in front of all the trees.
  forest: (w, h, d) =>
    `${ground(w, h, ['#041f2b', '#0a4248', ['#1d7466', 1, 0.45], ['#0a3336', 1, 0.72], '#041a1f'])}
<defs>${blur('veils', 26)}</defs><g filter="url(#veils)" fill="none" stroke-linecap="round"><path d="M-40 ${h * 0.2}C${w * 0.3} ${h * 0.02} ${w * 0.6} ${h * 0.26} ${w + 40} ${h * 0.08}" stroke="#4fe0a8" stroke-width="70" opacity=".34"/><path d="M-40 ${h * 0.3}C${w * 0.3} ${h * 0.14} ${w * 0.7} ${h * 0.34} ${w + 40} ${h * 0.2}" stroke="#3fb6d8" stroke-width="46" opacity=".26"/></g>
${stars(w, h * 0.36, d, 70)}
${hills(w, h, d, h * 0.53, 22, '#125850')}${many(12, (at) => fir((w * at) / 11, h * d.roll(0.56, 0.6), d.roll(0.6, 1), '#0e4b47'))}${hills(w, h, d, h * 0.63, 16, '#0b3c3c')}${many(9, (at) => fir((w * (at + 0.4)) / 8, h * d.roll(0.7, 0.76), d.roll(1.2, 1.8), '#07292d'))}${hills(w, h, d, h * 0.8, 14, '#051f24')}
${lights(34, d, [0, h * 0.4, w, h * 0.95], ['#e9ff9a', '#ffe98a'], 3.4)}`,

  party: (w, h, d) => {
    // A quadratic curve reaches only half way to its control point, so twice the sag there makes
    // the string hang by the sag itself. The bulbs follow the same curve 9 pixels lower: number 5
    // of 11 has share 0.5 and hangs at top + sag + 9.
    const garland = (top, sag, count) =>
      `<path d="M-10 ${top}Q${w / 2} ${top + sag * 2} ${w + 10} ${top}" fill="none" stroke="#1c0a38" stroke-width="3"/>${many(
        count,
        (at) => {
          const share = (at + 0.5) / count
          const [x, y] = [w * share, top + sag * 4 * share * (1 - share) + 9]
          const colour = ['#ffd36b', '#ff7ab8', '#7be0ff', '#9dffb0'][at % 4]
          return `${circle(x, y, 30, colour, 'opacity=".16"')}${circle(x, y, 8, colour, 'opacity=".92"')}`
        },
      )}`
    // Each scrap of paper turns about its own corner, so that point is rolled first and used both
    // for the place and for the rotation.
    return `${ground(w, h, ['#2a0f52', '#6a2390', ['#a8338a', 1, 0.42], ['#3d1258', 1, 0.62], '#1a0a38'])}
${glow('lamp', w / 2, h * 0.16, w * 0.5, h * 0.17, '#ff9ad5', 0.36)}${glow('left', 0, h * 0.4, w * 0.6, h * 0.16, '#ff8a5c', 0.36)}${glow('right', w, h * 0.42, w * 0.55, h * 0.2, '#5f7bff', 0.5)}
${garland(h * 0.012, h * 0.022, 11)}
${many(60, () => {
  const [x, y] = [d.roll(0, w), d.roll(h * 0.1, h * 0.95)]
  return rect(
    x,
    y,
    d.roll(5, 9),
    d.roll(9, 16),
    d.pick(['#ffd36b', '#ff7ab8', '#7be0ff', '#9dffb0', '#ffffff']),
    `rx="2" opacity="${d.roll(0.15, 0.5)}" transform="rotate(${d.roll(0, 180)} ${x} ${y})"`,
  )
})}`
  },

  sea: (w, h, d) => {
    // Where sky meets water. The ground's colours at 0.519 and 0.521 make a sharp change around
    // this share, so they must be moved with it.
    const line = h * 0.52
    // The strips of light under the dusk drift apart by the square: number 10 lies 70 pixels below
    // the horizon. They also widen and fade, from 0.5 by 0.016 a strip, which would fall below
    // nought from number 32 on.
    return `${ground(w, h, ['#0a1c4a', '#17417f', ['#3f86b8', 1, 0.46], ['#e59c93', 1, 0.519], ['#17567f', 1, 0.521], ['#0b2f55', 1, 0.75], '#071a38'])}
${glow('lamp', w / 2, h * 0.16, w * 0.5, h * 0.16, '#8fc4ff', 0.34)}${stars(w, h * 0.36, d, 70)}
${glow('dusk', w / 2, line, w * 0.5, h * 0.05, '#ffd9b0', 0.45)}
<g fill="#ffd9b0">${many(26, (at) => {
      const wide = d.roll(20, 60) + at * 5
      return rect(
        w / 2 - wide / 2 + d.roll(-24, 24),
        line + 8 + at * at * 0.62,
        wide,
        3 + at * 0.16,
        '#ffd9b0',
        `rx="3" opacity="${0.5 - at * 0.016}"`,
      )
    })}</g>
${many(30, () => rect(d.roll(-30, w), d.roll(line + 14, h * 0.86), d.roll(30, 130), 3, '#9fe0ff', `rx="1.5" opacity="${d.roll(0.06, 0.22)}"`))}
<path d="M0 ${h * 0.9}C${w * 0.3} ${h * 0.86} ${w * 0.5} ${h * 0.93} ${w} ${h * 0.88}V${h}H0Z" fill="#0a1630"/>`
  },
}
