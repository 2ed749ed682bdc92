/*
 * Derives a person's appearance from a number. Dice seeded by the number alone settle skin, hair
 * colour, eyes and glasses; a second set, seeded by number and `take`, settles mouth, wink and the
 * other things worn. Hairstyle, outfit, colours and print come from remainders. The order of rolls
 * matters: one more in between changes those after it.
 */
import { dice } from '../svg.mjs'

const naturalHair = ['#33262f', '#3d2b2b', '#54382f', '#6d4636', '#2b2d42', '#8a5a40']
const dyedHair = ['#c48a5a', '#e3b394', '#7d6cb8', '#d488a0', '#4a7c8c', '#b9b4cc']
const skins = ['#ffe6d8', '#ffdcca', '#fbd0b8', '#f3c0a0']
const brownEyes = ['#6b4636', '#8a5a3c', '#5a3b36', '#a06a3e', '#4a3b52']
const lenses = ['#4d6fa8', '#5b8f6a', '#7a5fae']
/**
 * Names that stand twice are chosen more often. `isFemale` has to be a real boolean, as it becomes
 * the key `true` or `false`.
 */
const styles = {
  true: ['straight', 'waves', 'bob', 'layered', 'pony', 'bun', 'waves', 'straight', 'fluffy'],
  false: ['fluffy', 'parted', 'swept', 'curls', 'parted', 'fluffy'],
}
const outfits = {
  true: ['knit', 'shirt', 'hoodie', 'jacket', 'dress', 'tee'],
  false: ['hoodie', 'jacket', 'shirt', 'tee', 'knit'],
}
/** Cloth and what goes with it. */
const palettes = [
  ['#ffb8c6', '#ff5c8a'],
  ['#a5d3f7', '#2f7fe0'],
  ['#fff4e2', '#ff9f43'],
  ['#bfe8c8', '#1fae62'],
  ['#37355a', '#7de02d'],
  ['#cfc0f5', '#7a5fe0'],
  ['#fdfdff', '#ff7a9a'],
  ['#ffd877', '#ef6a4a'],
  ['#2f4a5c', '#ffb84d'],
  ['#f2a08a', '#fff0dc'],
  ['#7fb8a8', '#fff3d0'],
  ['#e9ecf5', '#4d6fe0'],
]
const jewels = ['clip', 'flower', 'earring', 'earring']
const hats = ['beanie', 'cap']
const hairBelowHats = ['straight', 'layered', 'bob', 'fluffy']

/** Who somebody is stays the same; `take` changes clothes and mood. */
export function lookOf(number, isFemale, isGamer, take = 0) {
  const d = dice(number * 31 + 5)
  const self = {
    isFemale,
    skin: d.pick(skins),
    hair: d.pick(d.roll() < 0.68 ? naturalHair : dyedHair),
    eyes: d.pick(d.roll() < 0.78 ? brownEyes : lenses),
    hairstyle: styles[isFemale][number % styles[isFemale].length],
  }
  const wearsGlasses = d.roll() < 0.14
  const now = dice(number * 57 + take * 1013)
  // One roll serves headset, jewel and hat in ranges that don't overlap, so at most one is worn:
  // 0.3 gives a gamer a headset, 0.6 a woman a jewel, 0.9 a hat if the hairstyle allows.
  const extra = now.roll()
  const wears = [
    ...(wearsGlasses ? ['glasses'] : []),
    ...(isGamer && extra < 0.45 ? [isFemale && extra < 0.16 ? 'catset' : 'headset'] : []),
    ...(extra > 0.88 && hairBelowHats.includes(self.hairstyle) ? [now.pick(hats)] : []),
    ...(isFemale && extra > 0.5 && extra < 0.88 ? [now.pick(jewels)] : []),
  ]
  // Number 3 takes palette 21 % 12 = 9, and with `take` 1 palette 26 % 12 = 2.
  return {
    ...self,
    mouth: now.pick(['smile', 'smile', 'soft', 'open', 'side']),
    wink: now.roll() < 0.08,
    outfit: outfits[isFemale][(number * 5 + take * 2) % outfits[isFemale].length],
    colours: palettes[(number * 7 + take * 5) % palettes.length],
    print: (number + take) % 4,
    wears,
  }
}
