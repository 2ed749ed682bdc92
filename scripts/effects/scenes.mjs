/*
 * Describes the scenes as data: a stage, and sprites listed from back to front. Each `at` works
 * from the time alone, and a false or undefined answer hides the sprite for that frame. Random
 * values are drawn once while the module loads, from fixed seeds, so the frames can be repeated;
 * adding a `roll` call changes the values that follow it. `fallingPetals`, `goldDust` and `burst`
 * are function declarations because they are called above or inside lists that run before their
 * lines are reached.
 */
import * as draw from './drawings.mjs'
import { between, dice, many, mix, smooth, spring, twinkles, visible } from './timing.mjs'

/**
 * Each scene is a list of pictures and where each is at a time: { x, y, scale, stretch, angle, alpha }, in degrees and
 * pixels of the stage, or nothing while it isn't to be seen. `stretch` makes it narrower or wider.
 */

export const rose = {
  width: 750,
  height: 1624,
  framesPerSecond: 30,
  seconds: 3,
  sprites: [
    {
      picture: draw.rays('#ffc2d1'),
      at: (s) => ({
        x: 375,
        y: 740,
        scale: mix(0.6, 1.25, smooth(between(0, 0.8, s))),
        angle: s * 22,
        alpha: visible(s, 0.1, 2.9),
      }),
    },
    {
      picture: draw.glow('#ff9db2'),
      at: (s) => ({ x: 375, y: 740, scale: 1.8, alpha: visible(s, 0, 2.9) * 0.9 }),
    },
    ...fallingPetals(16),
    {
      picture: draw.rose(),
      // Two turns add up: the swing from -70 to 8 degrees as the rose opens, and a slow 3 degrees
      // a second that keeps it alive afterwards. By 2.9 seconds it has faded out, just before the
      // scene ends.
      at: (s) => ({
        x: 375,
        y: 740 + Math.sin(s * 2.6) * 10,
        scale: 1.25 * Math.max(0, spring(between(0.1, 0.75, s))) * mix(1, 1.15, between(2.6, 2.9, s)),
        angle: mix(-70, 8, smooth(between(0.1, 1.1, s))) + s * 3,
        alpha: 1 - smooth(between(2.6, 2.9, s)),
      }),
    },
    ...twinkles(9, { seed: 11, x: [120, 630], y: [470, 1010], start: 0.7, end: 2.9 }),
  ],
}

function fallingPetals(count) {
  const roll = dice(5)
  const picture = draw.petal()
  return many(count, () => {
    const [x, start, size, sway, turn] = [
      roll(30, 720),
      roll(0.2, 1.5),
      roll(0.7, 1.5),
      roll(30, 90),
      roll(-200, 200),
    ]
    return {
      picture,
      at: (s) => {
        // A petal starts at 1.5 seconds at the latest and falls for 1.5, so the last one is gone
        // when the scene ends at 3.
        const t = between(start, start + 1.5, s)
        if (t <= 0 || t >= 1) return undefined
        // `stretch` passes through 0 into negative values, which mirrors the petal as if it turned
        // over. Adding `x` keeps the petals out of step.
        return {
          x: x + Math.sin(t * 7) * sway,
          y: mix(-40, 1670, t),
          scale: size,
          stretch: Math.cos(t * 9 + x),
          angle: turn * t,
          alpha: visible(t, 0, 1, 0.15),
        }
      },
    }
  })
}

/** The shine is cut to the crown's own shape. */
export const crown = {
  width: 750,
  height: 1624,
  framesPerSecond: 30,
  seconds: 3,
  sprites: (() => {
    // The crown and its matte share this function. If they moved apart, the shine would be cut to
    // a place where the crown isn't.
    const onHead = (s) => ({
      x: 375,
      y: mix(-260, 740, spring(between(0.1, 0.7, s))),
      scale: 1.2,
      stretch: 1 + 0.1 * Math.sin(between(0.55, 0.85, s) * Math.PI),
      angle: 4 * Math.sin(s * 3),
      alpha: 1 - smooth(between(2.6, 2.9, s)),
    })
    return [
      {
        picture: draw.rays(),
        at: (s) => ({ x: 375, y: 750, scale: 1.35, angle: s * 25, alpha: visible(s, 0.5, 2.9) }),
      },
      { picture: draw.glow(), at: (s) => ({ x: 375, y: 750, scale: 1.9, alpha: visible(s, 0.4, 2.9) }) },
      { picture: draw.crown(), at: onHead },
      { picture: draw.crown(), isMatte: true, at: onHead },
      ...[1, 1.9].map((start) => ({
        picture: draw.shine(),
        isMasked: true,
        // Before its start this gives `false`, which `layOut` treats like undefined. The shine
        // crosses from 60 to 690 in 0.55 seconds.
        at: (s) =>
          s > start && {
            x: mix(60, 690, between(start, start + 0.55, s)),
            y: 740,
            scale: 1.4,
            alpha: visible(s, start, start + 0.6, 0.1),
          },
      })),
      ...goldDust(26),
      ...twinkles(10, { seed: 3, x: [130, 620], y: [560, 930], start: 0.7, end: 2.9 }),
    ]
  })(),
}

/** Specks of gold, drawn as outlines instead of pictures. */
function goldDust(count) {
  const roll = dice(21)
  const colors = [
    [1, 0.85, 0.35],
    [1, 0.95, 0.7],
    [1, 0.65, 0.2],
  ]
  return many(count, (index) => {
    const [angle, far, size, start] = [roll(0, 360), roll(220, 420), roll(5, 13), roll(0.6, 0.8)]
    return {
      dot: { radius: size, color: colors[index % 3], isSquare: index % 2 === 0 },
      at: (s) => {
        const t = between(start, start + 1.6, s)
        if (t <= 0 || t >= 1) return undefined
        // Fast at first, then slowing: halfway through its time a speck has gone 87.5% of its way.
        // The 300 * t * t below then pulls it down.
        const reach = far * (1 - (1 - t) ** 3)
        return {
          x: 375 + Math.sin((angle * Math.PI) / 180) * reach,
          y: 760 - Math.cos((angle * Math.PI) / 180) * reach + 300 * t * t,
          stretch: Math.cos(t * 12 + index),
          angle: angle + t * 300,
          alpha: visible(t, 0, 1, 0.2),
        }
      },
    }
  })
}

export const rocket = {
  width: 640,
  height: 1384,
  framesPerSecond: 60,
  seconds: 3,
  sprites: (() => {
    // The rocket waits below the stage at 1664, rises to 1104 by 0.9 seconds, stands until 1.2 and
    // leaves at the top, reaching -1146 at 2.7. The power of 2.4 makes the start heavy: halfway
    // through the climb only about 19% of the way is done.
    const height = (s) => 1664 - 560 * smooth(between(0, 0.9, s)) - 2250 * between(1.2, 2.7, s) ** 2.4
    const shake = (s) => Math.sin(s * 47) * 5 * (1 - between(1.2, 1.8, s))
    const roll = dice(9)
    const picture = draw.puff()
    return [
      ...many(34, (index) => {
        const [start, side, size] = [0.45 + index * 0.055, roll(-1, 1), roll(0.9, 1.9)]
        return {
          picture,
          at: (s) => {
            const t = between(start, start + 1, s)
            if (t <= 0 || t >= 1) return undefined
            // A puff stays where the rocket left it, hence `height(start)` and not `height(s)`.
            // The limit of 1340 keeps it on the ground: at a start of 1 second, 1104 + 360 = 1464
            // becomes 1340.
            return {
              x: 320 + side * mix(30, 300, Math.sqrt(t)),
              y: Math.min(1340, height(start) + 360) + 50 * t,
              scale: size * mix(0.5, 1.7, Math.sqrt(t)),
              alpha: (1 - t) * Math.min(1, t * 10),
            }
          },
        }
      }),
      {
        picture: draw.glow('#ffb347'),
        at: (s) => ({
          x: 320,
          y: height(s) + 260,
          scale: 1.3,
          alpha: visible(s, 0.2, 2.8) * (0.8 + 0.2 * Math.sin(s * 60)),
        }),
      },
      {
        picture: draw.flame(),
        at: (s) => ({
          x: 320 + shake(s),
          y: height(s) + 300 + 20 * between(1.2, 2, s),
          scale: (0.9 + 0.5 * between(1.1, 1.7, s)) * (1 + 0.08 * Math.sin(s * 71)),
          stretch: 0.95 + 0.1 * Math.sin(s * 53),
        }),
      },
      { picture: draw.rocket(), at: (s) => ({ x: 320 + shake(s), y: height(s), angle: shake(s) * 0.25 }) },
      ...twinkles(16, { seed: 17, x: [50, 590], y: [80, 1080], start: 1.3, end: 3 }),
    ]
  })(),
}

export const fireworks = {
  width: 640,
  height: 1384,
  framesPerSecond: 30,
  seconds: 4,
  background: ['#070b2e', '#1b1650', '#4a2470'],
  sprites: [
    [0.1, 200, 460, '#ff7aa8'],
    [0.7, 460, 360, '#ffd76a'],
    [1.3, 290, 780, '#7cc8ff'],
    [1.9, 480, 620, '#b58cff'],
    [2.4, 190, 430, '#8dffb5'],
  ].flatMap(([start, x, y, color], index) => burst(start, x, y, color, index)),
}

/**
 * One firework in three steps: the rocket climbs until `start + 0.5`, the flash begins 0.02
 * seconds earlier to cover the change, and the sparks fly until `start + 1.9`. `seed` gives each
 * firework its own scatter.
 */
function burst(start, x, y, color, seed) {
  const spark = draw.spark(color)
  const roll = dice(40 + seed)
  const rocket = {
    picture: spark,
    at: (s) => {
      const t = between(start - 0.1, start + 0.5, s)
      return t > 0 && t < 1 && { x, y: mix(1400, y, 1 - (1 - t) ** 2), scale: 0.7 }
    },
  }
  const flash = {
    picture: draw.glow(color),
    at: (s) => {
      const t = between(start + 0.48, start + 1.1, s)
      return t > 0 && t < 1 && { x, y, scale: 1.9, alpha: (1 - t) ** 2 }
    },
  }
  const sparks = many(90, (index) => {
    const ring = index % 3
    // 90 sparks at 4 degrees each make a full circle. The rings lie at 0.4, 0.7 and 1 times the
    // roll, so the inner one reaches 100 to 120 and the outer one 250 to 300.
    const [far, angle] = [(0.4 + 0.3 * ring) * roll(250, 300), index * 4 + roll(-2, 2)]
    return {
      picture: spark,
      at: (s) => {
        const t = between(start + 0.5, start + 1.9, s)
        if (t <= 0 || t >= 1) return undefined
        const reach = far * (1 - (1 - t) ** 3)
        const [sin, cos] = [Math.sin((angle * Math.PI) / 180), Math.cos((angle * Math.PI) / 180)]
        return {
          x: x + sin * reach,
          y: y - cos * reach + 110 * t * t,
          scale: 0.62 * (1 - t * 0.55),
          // Sparks that lose their speed begin to fall.
          angle: angle + (sin > 0 ? 1 : -1) * 70 * t * t,
          alpha: (1 - t) ** 0.6 * (t > 0.6 ? 0.6 + 0.4 * Math.sin(index * 9 + s * 50) : 1),
        }
      },
    }
  })
  return [rocket, flash, ...sparks]
}

export const heart = {
  width: 480,
  height: 480,
  framesPerSecond: 15,
  seconds: 1.2,
  sprites: [
    {
      picture: draw.glow('#ff8fb0'),
      at: (s) => ({ x: 240, y: 248, scale: 1.16, alpha: 0.5 + 0.4 * beat(s) }),
    },
    { picture: draw.heart(), at: (s) => ({ x: 240, y: 248, scale: 1.36 + 0.22 * beat(s) }) },
  ],
}

/**
 * Two bumps, a full one at 0.25 seconds and one of 0.6 at 0.5, so the heart grows from 1.36 to
 * about 1.58 and then to about 1.49. Both are practically 0 at the start and at 1.2, which lets
 * the loop close.
 */
const beat = (s) => Math.exp(-(((s - 0.25) / 0.1) ** 2)) + 0.6 * Math.exp(-(((s - 0.5) / 0.1) ** 2))

/** Half a turn: the other side looks the same. */
export const coin = {
  width: 480,
  height: 480,
  framesPerSecond: 16,
  seconds: 0.5,
  sprites: [
    {
      picture: draw.coin(),
      // The cosine goes from 1 to -1 in half a second, and `Math.abs` folds it so that the end
      // meets the start. At 0.25 seconds the coin stands on its edge, and the floor of 0.01 keeps
      // a sliver of it.
      at: (s) => ({
        x: 240,
        y: 240,
        scale: 2.1,
        stretch: Math.max(0.01, Math.abs(Math.cos(s * Math.PI * 2))),
      }),
    },
  ],
}
