/*
 * Supplies the shapes that landscapes are put together from, each returned as a piece of SVG text.
 * Single objects are drawn around a fixed origin and then moved and scaled, while hills, peaks and
 * buildings roll their outlines across the whole width. Those outlines reach down to the bottom of
 * the picture, so callers should draw far things first and let near ones cover them.
 */
import { darker, lighter, linear, many } from './svg.mjs'

/** What backdrops are made of. `w` and `h` are the picture's, `d` throws the dice. */

export const rect = (x, y, w, h, fill, more = '') =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" fill="${fill}" ${more}/>`
/**
 * The extra text goes in as ready-made attributes. It must not repeat one already written, since
 * XML forbids an attribute given twice.
 */
export const circle = (x, y, r, fill, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" ${more}/>`
/**
 * The area is widened by 40% on each side, as a blur spreads past the shape and would otherwise be
 * cut off.
 */
export const blur = (id, size) =>
  `<filter id="${id}" x="-40%" y="-40%" width="180%" height="180%"><feGaussianBlur stdDeviation="${size}"/></filter>`
/**
 * A second ground in the same document needs an id of its own, or both would share one gradient.
 */
export const ground = (w, h, colours, id = 'sky') =>
  `<defs>${linear(id, colours)}</defs>${rect(0, 0, w, h, `url(#${id})`)}`

/** Lights out of focus. */
export const bokeh = (w, h, d, colours, count = 26) =>
  `<g style="mix-blend-mode:screen">${many(count, () =>
    circle(d.roll(0, w), d.roll(0, h), d.roll(8, 42), d.pick(colours), `opacity="${d.roll(0.1, 0.4)}"`),
  )}</g>`

/**
 * Here the height is only that of the band to fill from the top, so callers pass a share of the
 * picture's.
 */
export const stars = (w, h, d, count = 60) =>
  many(count, () =>
    circle(d.roll(0, w), d.roll(0, h) ** 1, d.roll(0.8, 2.6), '#fff', `opacity="${d.roll(0.3, 1)}"`),
  )

/**
 * The opacity is on the group, so the overlapping circles do not show through one another. The
 * foot is flat, 34 units below the given point.
 */
export const cloud = (x, y, size, fill, opacity = 0.8) =>
  `<g transform="translate(${x} ${y}) scale(${size})" fill="${fill}" opacity="${opacity}"><circle r="34"/><circle cx="42" cy="-14" r="44"/><circle cx="92" cy="2" r="32"/><rect x="-34" y="0" width="158" height="34" rx="17"/></g>`

export const beams = (w, h) =>
  `<g fill="#fff" opacity=".16" style="mix-blend-mode:soft-light"><path d="M${w * 0.5} 0L${w * 0.78} 0L${w * 0.35} ${h}L${-w * 0.1} ${h}Z"/><path d="M${w * 0.86} 0L${w} 0L${w * 0.7} ${h}L${w * 0.5} ${h}Z"/></g>`

/**
 * The leaves fan out from the given point, and the pot is drawn after them to hide where they
 * meet.
 */
export const plant = (x, y, size, pot = '#f3e4d2') =>
  `<g transform="translate(${x} ${y}) scale(${size})"><g fill="#3f9d69">${[-70, -42, -14, 16, 44, 72]
    .map(
      (angle, at) =>
        `<path d="M0 0C-26 -60 -20 -120 0 -150C20 -120 26 -60 0 0Z" transform="rotate(${angle}) scale(${at % 2 ? 1 : 0.84})" fill="${at % 2 ? '#52b57d' : '#3f9d69'}"/>`,
    )
    .join('')}</g><path d="M-40 -6H40L30 66Q0 76 -30 66Z" fill="${pot}"/></g>`

export const tree = (x, y, size, fill) =>
  `<g transform="translate(${x} ${y}) scale(${size})"><rect x="-8" y="-60" width="16" height="64" rx="6" fill="#8a5f4a"/><circle cy="-110" r="62" fill="${fill}"/><circle cx="-38" cy="-82" r="40" fill="${darker(fill, 0.1)}"/><circle cx="38" cy="-84" r="42" fill="${lighter(fill, 0.14)}"/></g>`

/**
 * The tiers are reversed so that the lowest is painted first and each one above overlaps it.
 */
export const pine = (x, y, size, fill, snow = '') =>
  `<g transform="translate(${x} ${y}) scale(${size})"><rect x="-6" y="-20" width="12" height="24" fill="#6b4a3e"/>${[
    0, 1, 2,
  ]
    .map(
      (at) =>
        `<path d="M0 ${-170 + at * 42}L${34 + at * 12} ${-78 + at * 32}Q0 ${-64 + at * 32} ${-34 - at * 12} ${-78 + at * 32}Z" fill="${fill}"/>${snow && `<path d="M0 ${-170 + at * 42}L${18 + at * 6} ${-122 + at * 38}Q0 ${-134 + at * 38} ${-18 - at * 6} ${-122 + at * 38}Z" fill="${snow}"/>`}`,
    )
    .reverse()
    .join('')}</g>`

/** A row of hills from one side to the other. */
export function hills(w, h, d, top, height, fill) {
  const points = Array.from({ length: 6 }, (_, at) => [(w * at) / 5, top + d.roll(-height, height)])
  const curve = points
    .slice(1)
    .map(([x, y], at) => {
      // The list was cut by one, so this index is the point before. Control points lie half a step
      // away at the height of their own ends, which keeps the line level at each point and the
      // joins smooth.
      const [px, py] = points[at]
      return `C${px + w / 10} ${py} ${x - w / 10} ${y} ${x} ${y}`
    })
    .join('')
  return `<path d="M0 ${points[0][1]}${curve}V${h}H0Z" fill="${fill}"/>`
}

export function peaks(w, h, d, top, height, fill, cap) {
  const count = Math.round(d.roll(2, 4))
  return many(count, () => {
    const [x, tall, wide] = [d.roll(0, w), d.roll(height * 0.6, height), d.roll(w * 0.3, w * 0.5)]
    // All peaks are measured from top + height, so the tallest possible one just touches the top.
    const y = top + height - tall
    // The cap follows the right slope for 0.16 of its length, and its four steps back add up to
    // 0.32 of the half width, ending at the same height on the left slope. The minus signs are
    // written in the text, so the tip must stay above the bottom of the picture.
    return `<path d="M${x - wide} ${h}L${x} ${y}L${x + wide} ${h}Z" fill="${fill}"/>${cap ? `<path d="M${x} ${y}l${wide * 0.16} ${(h - y) * 0.16}l-${wide * 0.08} -${(h - y) * 0.03}l-${wide * 0.08} ${(h - y) * 0.06}l-${wide * 0.07} -${(h - y) * 0.05}l-${wide * 0.09} ${(h - y) * 0.02}Z" fill="${cap}"/>` : ''}`
  })
}

export function buildings(w, h, d, base, tallest, fill, lights) {
  let content = ''
  for (let x = -20; x < w; ) {
    const width = d.roll(w * 0.07, w * 0.16)
    const top = base - d.roll(tallest * 0.35, tallest)
    content += rect(x, top, width, h - top, fill, 'rx="4"')
    if (lights) {
      // Windows stop above the base, though the wall goes on to the bottom of the picture.
      for (let row = top + 16; row < base - 14; row += 20)
        for (let column = x + 9; column < x + width - 12; column += 16)
          if (d.roll() < 0.42)
            content += rect(column, row, 8, 10, d.pick(lights), `opacity="${d.roll(0.5, 1)}"`)
    }
    x += width + d.roll(0, 10)
  }
  return content
}
