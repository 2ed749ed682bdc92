import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { confetti } from './confetti.mjs'
import * as draw from './drawings.mjs'
import { emblems, entryBanners } from './entry_banners.mjs'
import { whale } from './mount_drawings.mjs'
import * as mounts from './mounts.mjs'
import * as scenes from './scenes.mjs'
import { stickers } from './stickers.mjs'
import { frameCountOf, layOut, openStudio } from './studio.mjs'
import { writeSvga } from './svga_writer.mjs'

// Makes the sandbox's gifts and decorations anew: node scripts/effects/make.mjs [name …]. It needs ffmpeg.

const folder = 'sandbox/effects/assets'
const wanted = process.argv.slice(2)
const scratch = join(tmpdir(), `effects_${process.pid}`)
mkdirSync(folder, { recursive: true })
mkdirSync(scratch, { recursive: true })
const studio = await openStudio()

/** Runs ffmpeg on pictures that come one by one. */
async function ffmpeg(words, pictures = []) {
  const run = spawn('ffmpeg', ['-v', 'error', '-y', ...words.map(String)], {
    stdio: ['pipe', 'inherit', 'inherit'],
  })
  const ended = once(run, 'close')
  for await (const picture of pictures) if (!run.stdin.write(picture)) await once(run.stdin, 'drain')
  run.stdin.end()
  const [code] = await ended
  if (code !== 0) throw new Error(`ffmpeg ended with ${code}`)
}

/** An engine that swells and goes. */
const roar = (seconds) =>
  `anoisesrc=d=${seconds}:c=brown:r=32000:a=0.9:seed=7,lowpass=f=900,afade=t=in:d=0.9,afade=t=out:st=1.6:d=1.3`

const piped = (scene) => ['-f', 'image2pipe', '-framerate', scene.framesPerSecond, '-i', '-']

/** A faint glow has rough colours, which take half of a moving picture's size. These words give it a single one. */
const evenGlow = (color) => [
  '-vf',
  `split=3[shape][glow][picture];[shape]alphaextract[shape];[glow]lutrgb=${color}:255[glow];` +
    '[glow][picture]overlay[even];[even][shape]alphamerge',
  '-compression_level',
  6,
]

const files = {
  'rose.svga': (path) => makeSvga(path, scenes.rose, bells([784, 988, 1175, 1568])),
  'crown.svga': (path) => makeSvga(path, scenes.crown, bells([523, 659, 784, 1047, 1319])),
  'confetti.json': (path) => writeFileSync(path, JSON.stringify(confetti())),
  'rocket.vap.mp4': (path) => makeVap(path, scenes.rocket, roar(3)),
  'fireworks.mp4': (path) =>
    ffmpeg(
      [...piped(scenes.fireworks), ...h264(30), '-movflags', '+faststart', path],
      studio.frames(scenes.fireworks),
    ),
  'heart.webp': (path) => makeMovingPicture(path, scenes.heart, evenGlow('255:143:176')),
  'coin.gif': (path) =>
    ffmpeg(
      [
        ...piped(scenes.coin),
        '-lavfi',
        'split[a][b];[a]palettegen=max_colors=96[p];[b][p]paletteuse=dither=none',
        path,
      ],
      studio.frames(scenes.coin),
    ),
  'rose.webp': (path) => makePicture(path, draw.rose()),
  'crown.webp': (path) => makePicture(path, draw.crown()),
  'rocket.webp': (path) => makePicture(path, draw.rocket()),
  'whale.webp': (path) => makePicture(path, whale()),
  'popper.webp': (path) => makePicture(path, draw.popper()),
  ...filesOf(mounts, {
    'NAME.vap.mp4': makeVap,
    'mount_NAME.webp': (path, scene) => makeStill(path, scene, 480),
  }),
  ...filesOf(entryBanners, { 'banner_NAME.svga': makeSvga }),
  ...filesOf(emblems, { 'emblem_NAME.webp': (path, scene) => makeStill(path, scene, 240) }),
  ...filesOf(stickers, { 'sticker_NAME.webp': makeMovingPicture }),
}

for (const [name, make] of Object.entries(files)) {
  if (wanted.length > 0 && !wanted.includes(name)) continue
  await make(join(folder, name))
  console.log(`${name}: ${Math.ceil(statSync(join(folder, name)).size / 1024)} kB`)
}
await studio.close()
rmSync(scratch, { recursive: true })

/** A file of each kind for each scene: its path, and what makes it. */
function filesOf(all, makers) {
  const files = Object.entries(all).flatMap(([name, scene]) =>
    Object.entries(makers).map(([file, make]) => [file.replace('NAME', name), (path) => make(path, scene)]),
  )
  return Object.fromEntries(files)
}

async function makePicture(path, drawing, size = 240) {
  const png = await studio.picture(drawing, size / Math.max(drawing.width, drawing.height))
  await ffmpeg(['-f', 'image2pipe', '-i', '-', '-c:v', 'libwebp', '-quality', 82, path], [png])
}

function makeMovingPicture(path, scene, words = []) {
  const webp = ['-c:v', 'libwebp_anim', '-quality', 70, '-loop', 0, ...words, path]
  return ffmpeg([...piped(scene), ...webp], studio.frames(scene))
}

/** A scene's first picture, for where it stands still. */
function makeStill(path, { bodyRoom, ...scene }, width) {
  const crop = bodyRoom ? `crop=${bodyRoom.join(':')},` : ''
  const webp = ['-vf', `${crop}scale=${width}:-1`, '-c:v', 'libwebp', '-quality', 84, path]
  const sprites = scene.sprites.filter(({ body }) => body || !bodyRoom)
  const first = { ...scene, sprites, seconds: 1 / scene.framesPerSecond }
  return ffmpeg([...piped(scene), ...webp], studio.frames(first))
}

async function makeSvga(path, scene, sound) {
  const pictures = new Map()
  const keys = new Map()
  const sprites = []
  for (const { sprite, frames } of layOut(scene)) {
    const { picture, dot, isMatte, isMasked } = sprite
    const svg = picture?.svg
    if (svg && !keys.has(svg)) {
      keys.set(svg, `p${keys.size}`)
      pictures.set(keys.get(svg), await pack(await studio.picture(picture, picture.detail)))
    }
    const imageKey = dot ? `dot${sprites.length}.vector` : `${keys.get(svg)}${isMatte ? '.matte' : ''}`
    sprites.push({
      imageKey,
      isMasked,
      dot,
      frames,
      width: picture?.width ?? 0,
      height: picture?.height ?? 0,
    })
  }
  const matte = sprites.find(({ imageKey }) => imageKey.endsWith('.matte'))
  for (const sprite of sprites) if (sprite.isMasked) sprite.matteKey = matte.imageKey
  const movie = { ...scene, frameCount: frameCountOf(scene), sprites, pictures }
  writeFileSync(path, writeSvga({ ...movie, sound: sound && (await soundFile(sound, 'mp3')) }))
}

async function pack(png) {
  const path = join(scratch, 'picture.png')
  await ffmpeg(['-f', 'image2pipe', '-i', '-', '-pred', 'mixed', path], [png])
  return readFileSync(path)
}

async function makeVap(path, scene, sound) {
  const { width, height, framesPerSecond } = scene
  const sounds = sound ? ['-f', 'lavfi', '-i', sound, '-c:a', 'aac', '-b:a', '48k', '-shortest'] : []
  await ffmpeg(
    [...piped(scene), ...sounds, ...h264(33), '-movflags', '+faststart', path],
    studio.frames(scene, { vap: true }),
  )
  const info = {
    v: 2,
    f: frameCountOf(scene),
    w: width,
    h: height,
    fps: framesPerSecond,
    videoW: width + width / 2 + 8,
    videoH: height,
    rgbFrame: [0, 0, width, height],
    aFrame: [width + 8, 0, width / 2, height / 2],
    isVapx: 0,
    orien: 0,
  }
  const content = Buffer.from(JSON.stringify({ info }))
  const head = Buffer.from('\0\0\0\0vapc')
  head.writeUInt32BE(content.length + 8)
  writeFileSync(path, Buffer.concat([readFileSync(path), head, content]))
}

function h264(quality) {
  return ['-c:v', 'libx264', '-pix_fmt', 'yuv420p', '-preset', 'slow', '-tune', 'animation', '-crf', quality]
}

async function soundFile(source, type) {
  const path = join(scratch, `sound.${type}`)
  await ffmpeg(['-f', 'lavfi', '-i', source, '-b:a', '48k', '-ac', 1, path])
  return readFileSync(path)
}

/** Bells that ring one after another. */
function bells(tones) {
  const ring = (tone, index) => {
    const [start, since] = [(index * 0.14).toFixed(2), `max(0,t-${(index * 0.14).toFixed(2)})`]
    const partial = (ratio, volume, decay) =>
      `${volume}*sin(2*PI*${Math.round(tone * ratio)}*t)*exp(-${decay}*${since})*gte(t,${start})`
    return `${partial(1, 0.22, 5)}+${partial(2.76, 0.07, 9)}`
  }
  return `aevalsrc='${tones.map(ring).join('+')}':d=2:s=32000`
}
