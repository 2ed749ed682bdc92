/*
 * Lists, for each mount, its sprites from back to front, with an `at` that gives the place of a
 * sprite from the time alone. Chance is used up while the module loads, from fixed seeds, so a
 * frame comes out the same whenever it is asked for. To close the loop, the periods used here go
 * into the 4 seconds a whole number of times, as 0.4, 0.8, 1 and 2 do.
 */
import { glow, puff } from './drawings.mjs'
import * as draw from './mount_drawings.mjs'
import { between, dice, many, mix, twinkles } from './timing.mjs'

/**
 * Mounts play again and again, so each ends as it begins. A picture that stands for one shows nothing but its
 * `body` sprites, on a part of the stage: its width and height, and where that begins.
 */
const stage = { width: 720, height: 720, framesPerSecond: 30, seconds: 4 }

/** Once there and back in so many seconds. */
const sway = (s, seconds = 4, ahead = 0) => Math.sin((s / seconds) * Math.PI * 2 + ahead)

/** What passes by from one side to the other, over and over. */
const passing = (picture, { count, seed, y, scale, seconds, alpha = 1 }) => {
  const roll = dice(seed)
  return many(count, (index) => {
    // The phases are spread evenly and then moved by up to half a slot, so two neighbours never
    // come closer than half a slot.
    const [height, size, phase] = [roll(...y), roll(...scale), index / count + roll(0, 0.5 / count)]
    return {
      picture,
      at: (s) => {
        const t = (s / seconds + phase) % 1
        // The stage has hard edges, so nothing reaches them.
        const reach = (size * picture.width) / 2
        // `alpha` is 0 at both ends, which hides the jump back to the left. A picture 300 wide at
        // scale 1.3 has a reach of 195 and so moves from 195 to 525.
        return {
          x: mix(reach, stage.width - reach, t),
          y: height,
          scale: size,
          alpha: alpha * Math.min(1, 4 * t, 4 * (1 - t)),
        }
      },
    }
  })
}

const roll = dice(33)
export const whale = {
  ...stage,
  bodyRoom: [660, 400, 30, 190],
  sprites: [
    { picture: glow('#9db4ff'), at: () => ({ x: 360, y: 380, scale: 1.75, alpha: 0.8 }) },
    ...many(12, () => {
      const [phase, x, size] = [roll(0, 4), roll(120, 640), roll(0.12, 0.3)]
      return {
        picture: puff(),
        at: (s) => {
          const t = ((s + phase) % 2) / 2
          // At t = 1 the sine for x hasn't come back to 0, but the bubble is transparent at that
          // moment and the jump can't be seen.
          return {
            x: x + 20 * Math.sin(t * 6),
            y: mix(680, 60, t),
            scale: size,
            alpha: Math.sin(t * Math.PI) * 0.9,
          }
        },
      }
    }),
    {
      body: true,
      picture: draw.whale(),
      at: (s) => ({ x: 360, y: 380 + sway(s, 2) * 24, scale: 1.02, angle: 4 * sway(s, 2, 1) }),
    },
    ...twinkles(12, { seed: 8, x: [60, 660], y: [60, 660], start: -1, end: 6 }),
  ],
}

const shake = (s) => 3 * sway(s, 0.4) + 2 * sway(s, 1)
const turning = (x) => ({
  body: true,
  picture: draw.wheel(),
  // The wheels take less than half of the body's shake, so the body seems to ride on springs. They
  // turn 504 degrees a second, which is 2016 in 4 seconds or 28 steps of 72, the angle between two
  // spokes.
  at: (s) => ({ x: 360 + x, y: 478 + 0.4 * shake(s), angle: -s * 72 * 7, scale: 0.96 }),
})
export const car = {
  ...stage,
  bodyRoom: [700, 290, 10, 280],
  sprites: [
    { picture: glow('#b56bff'), at: (s) => ({ x: 360, y: 386, scale: 1.6, alpha: 0.5 + 0.1 * sway(s, 2) }) },
    ...passing(draw.streak('#ff5fd0'), {
      count: 6,
      seed: 5,
      y: [250, 540],
      scale: [0.6, 1.3],
      seconds: 1,
      alpha: 0.8,
    }),
    {
      body: true,
      picture: draw.carBody(),
      at: (s) => ({ x: 360, y: 400 + shake(s), angle: 0.5 * sway(s, 0.8) }),
    },
    turning(-190),
    turning(188),
    ...passing(draw.streak('#28f0ff'), {
      count: 5,
      seed: 12,
      y: [512, 580],
      scale: [0.7, 1.5],
      seconds: 0.8,
    }),
    ...twinkles(8, { seed: 21, x: [100, 640], y: [240, 420], start: -1, end: 6 }),
  ],
}

const clouds = { count: 3, scale: [0.5, 0.8], seconds: 4 }
export const balloon = {
  ...stage,
  bodyRoom: [380, 560, 170, 60],
  sprites: [
    { picture: glow('#ffd0e4'), at: () => ({ x: 360, y: 350, scale: 1.7, alpha: 0.75 }) },
    ...passing(draw.cloud(), { ...clouds, seed: 4, y: [150, 520], alpha: 0.85 }),
    {
      body: true,
      picture: draw.balloon(),
      at: (s) => ({ x: 360 + 10 * sway(s, 4, 1), y: 340 + 16 * sway(s), angle: 2.5 * sway(s, 4, 2) }),
    },
    ...passing(draw.cloud(), { ...clouds, count: 2, seed: 9, y: [590, 650], scale: [0.8, 1] }),
    ...twinkles(10, { seed: 14, x: [60, 660], y: [60, 560], start: -1, end: 6 }),
  ],
}

/**
 * The saucer, its lamps and its beam all ask this for their place, which keeps them together.
 */
const hover = (s) => ({ x: 360 + 14 * sway(s, 4, 1), y: 330 + 18 * sway(s, 2), angle: 3 * sway(s) })
const lamps = [
  [-232, 36, '#ffd86b'],
  [-140, 62, '#ff6fae'],
  [140, 62, '#ff6fae'],
  [232, 36, '#ffd86b'],
]
export const saucer = {
  ...stage,
  bodyRoom: [640, 360, 50, 90],
  sprites: [
    { picture: glow('#a9c6ff'), at: () => ({ x: 360, y: 350, scale: 1.75, alpha: 0.7 }) },
    {
      picture: draw.beam(),
      // The beam takes over the place but not the angle, so it hangs straight down while the
      // saucer tilts.
      at: (s) => ({ x: hover(s).x, y: hover(s).y + 246, alpha: 0.75 + 0.25 * sway(s, 1) }),
    },
    { body: true, picture: draw.saucer(), at: hover },
    ...lamps.map(([x, y, color], index) => ({
      body: true,
      picture: draw.lamp(color),
      at: (s) => {
        const place = hover(s)
        const turn = (place.angle * Math.PI) / 180
        // Each lamp's offset is turned with the saucer, or the lamps would slide off the rim. At 3
        // degrees the offset 232, 36 becomes about 229.8, 48.1. The blinking of each lamp runs a
        // quarter of a second ahead of the one before.
        return {
          x: place.x + x * Math.cos(turn) - y * Math.sin(turn),
          y: place.y + y * Math.cos(turn) + x * Math.sin(turn),
          alpha: 0.35 + 0.65 * between(-0.4, 0.4, sway(s, 1, (index * Math.PI) / 2)),
        }
      },
    })),
    ...twinkles(12, { seed: 30, x: [50, 670], y: [50, 620], start: -1, end: 6 }),
  ],
}
