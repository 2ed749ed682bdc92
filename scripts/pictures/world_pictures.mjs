import { createServer } from 'vite'
import { animalAvatars, skillBadges, systemAvatar } from './badges.mjs'
import { bubbleCard, bubbles } from './bubbles.mjs'
import { frames } from './frames.mjs'
import { certificate } from './levels.mjs'
import { face, portrait } from './people/portraits.mjs'
import { banners, posters } from './posters.mjs'
import { roomBackground, roomCover } from './rooms.mjs'
import { scene } from './scenes.mjs'

/** What the sandbox's world shows, drawn from its own lists: [path, how to draw it, its width and quality]. */
export async function worldPictures() {
  const vite = await createServer({
    server: { middlewareMode: true, ws: false, hmr: false },
    logLevel: 'warn',
  })
  const load = (path) => vite.ssrLoadModule(`/sandbox/${path}`)
  const { people, residents } = await load('accounts/people.ts')
  const { samplePosts } = await load('posts/sample_posts.ts')
  const { sampleRooms, roomThemes } = await load('rooms/sample_rooms.ts')
  const { allSkills } = await load('skills/catalogue.ts')
  await vite.close()
  const levels = new Map(allSkills.flatMap((skill) => skill.levels.map((level) => [level.id, level])))

  const persons = residents.map(({ skillIds }, at) => ({
    number: at + 1,
    isFemale: people[at].gender === 'FEMALE',
    skillIds,
  }))
  return [
    ...persons.map((who) => [
      `faces/${who.number}`,
      () => face({ ...who, skillId: who.skillIds[0] }),
      { width: 240, quality: 0.86 },
    ]),
    ...persons.flatMap((who) =>
      [0, 1].map((take) => [
        `portraits/${who.number}-${take + 1}`,
        () => portrait({ ...who, skillId: who.skillIds[take] ?? who.skillIds[0] }, take),
        { width: 640, quality: 0.84 },
      ]),
    ),
    ...samplePosts.flatMap(([words], at) =>
      words === '' ? [] : [[`posts/${at + 1}`, () => scene(words, at + 1), { width: 640, quality: 0.84 }]],
    ),
    ...sampleRooms.map(([, , themeId, things], at) => [
      `rooms/${at + 1}`,
      () => roomCover({ themeId, things }, at + 1),
      { width: 480, quality: 0.8 },
    ]),
    ...roomThemes.flatMap(({ id }, at) => [
      [`themes/${id}`, () => roomBackground(id, at + 1), { width: 750, quality: 0.7 }],
      [`themes/${id}-cover`, () => roomBackground(id, at + 1), { width: 240, quality: 0.75 }],
    ]),
    ...skillBadges.map(([id, drawn]) => [`skills/${id}`, () => drawn, { width: 176, quality: 0.86 }]),
    ...[...levels].map(([id, level]) => [
      `levels/${id}`,
      () => certificate(level),
      { width: 690, quality: 0.85 },
    ]),
    ...animalAvatars.map((drawn, at) => [`avatars/${at + 1}`, () => drawn, { width: 240, quality: 0.86 }]),
    ...Object.entries(bubbles).flatMap(([name, drawn]) => [
      [`bubbles/${name}`, () => drawn, { width: 180 }],
      [`bubbles/${name}-card`, () => bubbleCard(name), { width: 240, quality: 0.9 }],
    ]),
    ...Object.entries(frames).map(([name, draw]) => [`frames/${name}`, draw, { width: 300, quality: 0.88 }]),
    ['avatars/system', () => systemAvatar, { width: 240, quality: 0.86 }],
    ...Object.entries(banners).map(([name, draw]) => [
      `banners/${name}`,
      draw,
      { width: name.endsWith('wide') ? 1029 : 360, quality: 0.85 },
    ]),
    ...Object.entries(posters).map(([name, draw]) => [
      `posters/${name}`,
      draw,
      { width: 592, quality: 0.82 },
    ]),
  ].map(([path, draw, options]) => [`sandbox/pictures/files/${path}.webp`, draw, options])
}
