const backgrounds = [
  '#ffd6c9 #ff9a8b',
  '#cdeffd #7cc6f5',
  '#d9f7d6 #7ed69b',
  '#e5dcff #a996f3',
  '#fff0c2 #f9c55b',
]
const skins = ['#fbdcc6', '#f6cdb0', '#edb993']
const hairs = ['#2f2a35', '#5a3a2c', '#7b4a33', '#3c3f63', '#b06a4a']
const clothes = ['#ffffff', '#23c562', '#ffb84d', '#5b7cfa', '#ff7a9a', '#3d4454']

const long = ['M58 104q-6-66 42-66t42 66l6 62H52z', 'M56 100q-4-62 44-62t44 62q10 40-6 64H62q-16-24-6-64z']
const short = [
  'M62 88q-4-50 38-50t38 50q-10-26-38-26T62 88z',
  'M60 92q-8-58 44-56 42 2 36 56-8-22-20-30-24 12-46 2-10 10-14 28z',
]
const fringes = [
  'M64 90q2-38 36-38t36 38q-14-20-36-20T64 90z',
  'M64 92q0-40 38-40 34 0 34 40-30-4-42-24-8 18-30 24z',
]

/** A drawn face; the same number always gives the same person. */
export function portrait(isFemale: boolean, seed: number): string {
  const pick = <T>(list: readonly T[], salt: number): T =>
    list[Math.abs(Math.imul(seed + salt, 2654435761) >>> 8) % list.length] as T
  const [light, dark] = pick(backgrounds, 1).split(' ')
  const skin = pick(skins, 2)
  const hair = pick(hairs, 3)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200" width="400" height="400">
<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs>
<rect width="200" height="200" fill="url(#g)"/>
${isFemale ? `<path d="${pick(long, 4)}" fill="${hair}"/>` : ''}
<path d="M36 200q4-46 46-50h36q42 4 46 50z" fill="${pick(clothes, 5)}"/>
<path d="M86 130h28v20q-14 14-28 0z" fill="${skin}" filter="brightness(.94)"/>
<ellipse cx="100" cy="100" rx="35" ry="40" fill="${skin}"/>
<path d="${pick(isFemale ? fringes : short, 6)}" fill="${hair}"/>
<g fill="#2f2a35"><circle cx="86" cy="102" r="4"/><circle cx="114" cy="102" r="4"/></g>
<g fill="#ff8f8f" opacity=".45"><circle cx="78" cy="114" r="6"/><circle cx="122" cy="114" r="6"/></g>
<path d="M92 120q8 8 16 0" fill="none" stroke="#b5564c" stroke-width="3" stroke-linecap="round"/>
</svg>`
}
