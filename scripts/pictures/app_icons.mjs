import { readFileSync } from 'node:fs'

const folder = 'src/assets/startup'
const icon = readFileSync(`${folder}/app_icon_clean.svg`, 'utf8')
const STEPS = 96

/** The same colours in steps that nobody sees: a browser's smooth ones make a file five times as big. */
const inSteps = icon.replace(/<stop.*<\/linearGradient>/s, () => {
  const colors = [...icon.matchAll(/stop-color="#(..)(..)(..)"/g)].map(([, ...parts]) =>
    parts.map((part) => Number.parseInt(part, 16)),
  )
  const colorAt = (place) => {
    const [from, to] = place < 0.5 ? colors : colors.slice(1)
    return from.map((part, at) => Math.round(part + (to[at] - part) * ((place * 2) % 1)))
  }
  const stops = Array.from({ length: STEPS }, (_, step) => {
    const color = `stop-color="rgb(${colorAt((step + 0.5) / STEPS)})"`
    return `<stop offset="${step / STEPS}" ${color}/><stop offset="${(step + 1) / STEPS}" ${color}/>`
  })
  return `${stops.join('')}</linearGradient>`
})

/** What an installed app shows on the phone's own screens. */
export const appIcons = () => [
  [`${folder}/app_icon_192.png`, () => inSteps, { width: 192 }],
  // Whole, since systems cut their own shape out of it.
  [
    `${folder}/app_icon_512.png`,
    () => inSteps.replace(/d="M84 0C[^"]*"/, 'd="M0 0H168V168H0Z"'),
    { width: 512 },
  ],
]
