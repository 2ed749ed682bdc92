/**
 * Drawings are SVG around the middle of their picture. `detail` says how many of its pixels a file needs: soft lights do
 * with few.
 */
export const drawing = (width, content, defs = '', { height = width, detail = 0.7 } = {}) => ({
  width,
  height,
  detail,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${-width / 2} ${-height / 2} ${width} ${height}"><defs>${defs}</defs>${content}</svg>`,
})

export const shade = (id, stops, vector = 'x1="0" y1="0" x2="0" y2="1"') =>
  `<linearGradient id="${id}" ${vector}>${toStops(stops)}</linearGradient>`

export const glowShade = (id, stops, vector = '') =>
  `<radialGradient id="${id}" ${vector}>${toStops(stops)}</radialGradient>`

export const toStops = (stops) =>
  stops
    .map(
      ([at, color, opacity = 1]) => `<stop offset="${at}" stop-color="${color}" stop-opacity="${opacity}"/>`,
    )
    .join('')

export const turned = (angle, content) => `<g transform="rotate(${angle})">${content}</g>`

export const star = (radius, inner = 0.18) => {
  const points = Array.from({ length: 8 }, (_, i) => {
    const r = i % 2 ? radius * inner : radius
    const a = (i * Math.PI) / 4
    return `${(r * Math.sin(a)).toFixed(1)} ${(-r * Math.cos(a)).toFixed(1)}`
  })
  return `M${points.join('L')}Z`
}
