const folder = '/media/effects'

/** An effect as the back end describes it, with the picture that stands for it in lists. */
const effect = (file: string, picture: string, fields: Readonly<Record<string, unknown>>) => ({
  url: `${folder}/${file}`,
  thumbnailUrl: `${folder}/${picture}`,
  ...fields,
})

const mount = (name: string) =>
  effect(`${name}.vap.mp4`, `mount_${name}.webp`, { width: 720, height: 720, durationMillis: 4000 })

const entryBanner = (name: string) =>
  effect(`banner_${name}.svga`, `emblem_${name}.webp`, { width: 936, height: 280, durationMillis: 2400 })

const fullScreen = { width: 750, height: 1624 }

/** What gifts play. `scripts/effects/make.mjs` draws these and the others. */
export const sampleEffects = {
  rose: effect('rose.svga', 'rose.webp', { ...fullScreen, durationMillis: 3000, soundEnabled: true }),
  crown: effect('crown.svga', 'crown.webp', { ...fullScreen, durationMillis: 3000, soundEnabled: true }),
  confetti: effect('confetti.json', 'popper.webp', { ...fullScreen, durationMillis: 3200 }),
  rocket: effect('rocket.vap.mp4', 'rocket.webp', {
    width: 640,
    height: 1384,
    durationMillis: 3000,
    soundEnabled: true,
  }),
  fireworks: effect('fireworks.mp4', 'popper.webp', { width: 640, height: 1384, durationMillis: 4000 }),
  heart: effect('heart.webp', 'heart.webp', { width: 480, height: 480 }),
  coin: effect('coin.gif', 'coin.gif', { width: 480, height: 480 }),
  whale: effect('whale.vap.mp4', 'whale.webp', { width: 720, height: 720, durationMillis: 4000 }),
} as const

/** What people ride into a room on. */
export const sampleMounts = {
  whale: mount('whale'),
  car: mount('car'),
  balloon: mount('balloon'),
  saucer: mount('saucer'),
} as const

/** The name of who enters stands on them. */
export const sampleEntryBanners = {
  rose: entryBanner('rose'),
  whale: entryBanner('whale'),
  rocket: entryBanner('rocket'),
  crown: entryBanner('crown'),
} as const
