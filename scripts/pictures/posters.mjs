/*
 * Draws posters and banners as SVG strings from a few shared parts: a frame with a gradient, rays,
 * confetti, people, things and lettering. What comes later in a string lies on top, so backgrounds
 * stand first. The two exported tables hold functions, so a picture is only built when its entry
 * is called. People are embedded as pictures of their own, while the frame's gradient has the one
 * id `g`, which can repeat because every frame is a separate document.
 */
import { figure } from './people/figure.mjs'
import { dice, linear, many, svg } from './svg.mjs'
import { thing } from './things.mjs'

/**
 * The first family that is installed is used, so lettering can differ between machines.
 */
const font = 'font-family="Noto Sans CJK SC, PingFang SC, Microsoft YaHei, sans-serif" font-weight="900"'

/**
 * Writes the text twice: first a copy with a thick stroke in the edge colour, lowered by 0.07 of
 * the size, then the plain one over it. At size 100 the edge drops 7 and its stroke of 20 reaches
 * 10 beyond the letters. `y` is the baseline, and a negative `lean` tips the tops to the right.
 * The text goes into the markup as it is, so a bare ampersand in it would break the picture.
 */
export const title = (
  text,
  x,
  y,
  size,
  { fill = '#fff', edge = '#2a1660', anchor = 'middle', lean = -7 } = {},
) =>
  `<g transform="translate(${x} ${y}) skewX(${lean})" ${font} font-size="${size}" text-anchor="${anchor}"><text y="${size * 0.07}" fill="${edge}" stroke="${edge}" stroke-width="${size * 0.2}" stroke-linejoin="round">${text}</text><text fill="${fill}">${text}</text></g>`

const pill = (text, x, y, size, fill, colour) => {
  // Estimates the text's width, as nothing measures it here: ASCII letters count 0.6 of the size,
  // others 1, plus 1.8 for the round ends. `30 秒检测` at 30 comes to 144 + 54 = 198.
  const width = [...text].reduce(
    (sum, letter) => sum + (letter.charCodeAt(0) < 128 ? 0.6 : 1) * size,
    size * 1.8,
  )
  // `y` is the middle of the pill; the baseline lies 0.36 of the size lower, so the letters look
  // centred.
  return `<rect x="${x - width / 2}" y="${y - size}" width="${width}" height="${size * 2}" rx="${size}" fill="${fill}"/><text x="${x}" y="${y + size * 0.36}" ${font} font-size="${size}" text-anchor="middle" fill="${colour}">${text}</text>`
}

/**
 * Fourteen wedges about 25.7 degrees apart, each 120 wide at its far end. Their length of 1100
 * exceeds a poster's diagonal of about 995, so they reach past the edges from a centre anywhere
 * inside it.
 */
export const rays = (x, y, colour, opacity = 0.16) =>
  `<g transform="translate(${x} ${y})" fill="${colour}" opacity="${opacity}">${many(14, (at) => `<path d="M0 0L-60 -1100H60Z" transform="rotate(${(at * 360) / 14})"/>`)}</g>`

const confetti = (w, h, seed, colours) => {
  // Own dice from a fixed seed, so the pieces don't depend on what else is drawn.
  const d = dice(seed)
  return many(
    50,
    () =>
      `<rect x="${d.roll(0, w)}" y="${d.roll(0, h)}" width="${d.roll(8, 18)}" height="${d.roll(6, 11)}" rx="3" fill="${d.pick(colours)}" transform="rotate(${d.roll(-35, 35)})" opacity=".9"/>`,
  )
}

const bright = ['#ffe066', '#7ee0a8', '#ff8fab', '#8fd0ff', '#ffffff']

/**
 * Has the shape that `lookOf` returns and `figure` reads; some posters spread it and override
 * single fields. `wink` is left out, which keeps both eyes open.
 */
const her = {
  isFemale: true,
  skin: '#ffe6d8',
  hair: '#54382f',
  eyes: '#8a5a3c',
  hairstyle: 'waves',
  mouth: 'open',
  outfit: 'jacket',
  colours: ['#ff7aa8', '#fff3df'],
  wears: ['headset'],
  print: 0,
}
const him = {
  isFemale: false,
  skin: '#ffdcca',
  hair: '#33262f',
  eyes: '#6b4636',
  hairstyle: 'parted',
  mouth: 'smile',
  outfit: 'hoodie',
  colours: ['#2fc7a0', '#ffffff'],
  wears: ['headset'],
  print: 0,
}

/** People's gradients carry names, so each stands in a picture of its own. */
const person = (look, x, y, scale, light) => {
  // The figure's origin lies at 320 250 of a 640 by 760 picture. As a separate document it keeps
  // its ids to itself, and base64 spares escaping its quotes and angle brackets.
  const drawn = svg(640, 760, `<g transform="translate(320 250)">${figure(look, { light })}</g>`)
  const [width, height] = [640 * scale, 760 * scale]
  // `x` is the middle and `y` the top: at scale 0.82 the picture is 524.8 wide, so with x 410 it
  // starts at 147.6.
  return `<image href="data:image/svg+xml;base64,${Buffer.from(drawn).toString('base64')}" x="${x - width / 2}" y="${y}" width="${width}" height="${height}"/>`
}

/**
 * For things that stand upright; those that need an angle call `thing` directly.
 */
const sized = (code, x, floor, size) => thing(code, { x, floor, size, isFlat: false })

const poster = (colours, content) =>
  svg(
    592,
    800,
    `<defs>${linear('g', colours, 'x2="0.4" y2="1"')}</defs><rect width="592" height="800" fill="url(#g)"/>${content}`,
  )
const square = (colours, content) =>
  svg(
    560,
    560,
    `<defs>${linear('g', colours, 'x2="1" y2="1"')}</defs><rect width="560" height="560" fill="url(#g)"/>${content}`,
  )

/**
 * Where both people appear, `him` comes before `her`, so she stands in front where they overlap.
 */
export const posters = {
  'party-night-1': () =>
    poster(
      ['#5a2fe0', '#a04af0', '#ff7ab8'],
      `${rays(296, 420, '#fff')}${confetti(592, 800, 3, bright)}${person(him, 410, 330, 0.82, '#ffd0f0')}${person(her, 200, 360, 0.86, '#ffe9b0')}
${title('周六', 296, 130, 104, { fill: '#ffe45c' })}${title('开黑夜', 296, 250, 122)}${pill('每周六 20:00', 296, 742, 30, '#ffe45c', '#4a1fa8')}`,
    ),
  'party-night-2': () =>
    poster(
      ['#ff9a3d', '#ff5f7a', '#8a35d8'],
      `${rays(296, 470, '#fff3b0', 0.22)}${title('赢一局', 296, 126, 92)}${title('得 20 钻石', 296, 234, 84, { fill: '#fff04a' })}
${thing('1f3c6', { x: 296, floor: 660, size: 390, isFlat: false })}${thing('1f48e', { x: 110, floor: 420, size: 140, angle: -14, isFlat: false })}${thing('1f48e', { x: 490, floor: 500, size: 110, angle: 16, isFlat: false })}${thing('1fa99', { x: 480, floor: 690, size: 120, angle: 10, isFlat: false })}${pill('五局三胜', 296, 742, 30, '#fff', '#d83f7a')}`,
    ),
  'party-night-3': () =>
    poster(
      ['#0fae8a', '#23c562', '#b7ec4a'],
      `${rays(296, 430, '#fff')}${title('随机组队', 296, 132, 100, { edge: '#0b5f4a' })}${title('全勤送头像框', 296, 226, 58, { fill: '#fff56a', edge: '#0b5f4a' })}
${thing('1f3ae', { x: 296, floor: 620, size: 360, angle: -8, isFlat: false })}${thing('1f3b2', { x: 110, floor: 660, size: 130, angle: -12, isFlat: false })}${thing('1f381', { x: 482, floor: 680, size: 150, angle: 8, isFlat: false })}${thing('26a1', { x: 480, floor: 390, size: 110, angle: 12, isFlat: false })}${pill('现在报名', 296, 742, 30, '#fff', '#0f8a5a')}`,
    ),
  'device-check-1': () =>
    poster(
      ['#2f6bff', '#3fb5f5', '#7ff0d8'],
      `${[250, 190, 130].map((r) => `<circle cx="296" cy="470" r="${r}" fill="#fff" opacity=".14"/>`).join('')}${title('上麦之前', 296, 132, 92, { edge: '#153a9c' })}${title('先试试声音', 296, 236, 82, { fill: '#fff56a', edge: '#153a9c' })}
${thing('1f3a7', { x: 296, floor: 660, size: 370, angle: -6, isFlat: false })}${thing('1f399-fe0f', { x: 480, floor: 690, size: 170, angle: 12, isFlat: false })}${pill('30 秒检测', 296, 742, 30, '#fff', '#2f6bff')}`,
    ),
  'device-check-2': () =>
    poster(
      ['#7a4af0', '#b56af5', '#ffb0d8'],
      `${rays(296, 460, '#fff', 0.14)}${title('声音清楚', 296, 132, 92)}${title('队友听得见', 296, 236, 80, { fill: '#9dffd0' })}
${person({ ...her, mouth: 'smile', hairstyle: 'layered', hair: '#33262f', colours: ['#8ecdf8', '#ffffff'] }, 296, 290, 0.94, '#ffe0f5')}${thing('1f50a', { x: 490, floor: 420, size: 120, angle: 10, isFlat: false })}${pill('麦克风 · 耳机 · 网络', 296, 742, 27, '#fff', '#7a3fd8')}`,
    ),
  'confession-wall': () =>
    square(
      ['#ff9ac0', '#ff5f94', '#c94ae0'],
      `${rays(280, 330, '#fff', 0.12)}${[
        [86, 300, -9, '#fff6c9'],
        [330, 262, 7, '#d8f7e4'],
        [200, 372, -2, '#fff'],
      ]
        .map(
          ([x, y, angle, fill]) =>
            `<g transform="translate(${x} ${y}) rotate(${angle})"><rect width="160" height="130" rx="14" fill="${fill}"/><rect x="22" y="30" width="112" height="10" rx="5" opacity=".14"/><rect x="22" y="54" width="84" height="10" rx="5" opacity=".14"/><rect x="22" y="78" width="98" height="10" rx="5" opacity=".14"/></g>`,
        )
        .join(
          '',
        )}${thing('1f48c', { x: 400, floor: 520, size: 190, angle: 10, isFlat: false })}${thing('1f496', { x: 120, floor: 530, size: 130, angle: -12, isFlat: false })}
${title('告白墙', 280, 140, 112, { edge: '#9c1f6a' })}${pill('写给心里的那个人', 280, 208, 25, '#ffffff', '#e0488a')}`,
    ),
  // The clip takes the place of the headset, as `wears` is overridden whole and not added to.
  newcomers: () =>
    square(
      ['#23c562', '#7de02d', '#ffe95c'],
      `${rays(280, 360, '#fff', 0.18)}${confetti(560, 560, 9, bright)}${person({ ...her, hairstyle: 'bob', hair: '#6d4636', colours: ['#fff4e2', '#ff9f43'], outfit: 'hoodie', wears: ['clip'] }, 280, 190, 0.78, '#ffffff')}${thing('1f423', { x: 468, floor: 530, size: 160, angle: 6, isFlat: false })}${thing('1f31f', { x: 86, floor: 380, size: 110, angle: -12, isFlat: false })}
${title('萌新陪玩师', 280, 124, 88, { edge: '#0b6b3a' })}${pill('首单有惊喜', 130, 500, 27, '#ffffff', '#0f8a4a')}`,
    ),
}

const wide = (colours, content) =>
  svg(
    686,
    184,
    `<defs>${linear('g', colours, 'x2="1" y2="0.3"')}</defs><rect width="686" height="184" fill="url(#g)"/>${content}`,
  )

/**
 * Starts at x 36 and grows to the right, so a longer text runs towards the pictures on that side.
 */
const left = (text, y, size, edge, fill = '#fff') => title(text, 36, y, size, { edge, fill, anchor: 'start' })

/**
 * `thing` is a picture's code here and hides the imported function of that name, so the drawing
 * goes through `sized`.
 */
const small = (colours, thing, words) =>
  svg(
    240,
    240,
    `<defs>${linear('g', colours, 'x2="1" y2="1"')}</defs><rect width="240" height="240" fill="url(#g)"/>${rays(120, 110, '#fff')}${sized(thing, 120, 166, 140)}${title(words, 120, 208, 38)}`,
  )

/** For lists, and for the corner of a voice room. */
export const banners = {
  'party-night-wide': () =>
    wide(
      ['#5a2fe0', '#a04af0', '#ff7ab8'],
      `${rays(520, 130, '#fff')}${person(him, 560, 18, 0.36, '#ffd0f0')}${person(her, 470, 26, 0.38, '#ffe9b0')}${sized('1f3c6', 640, 168, 78)}${left('周六开黑夜', 92, 58, '#2a1660')}${left('随机组队 · 五局三胜', 142, 26, '#2a1660', '#ffe45c')}`,
    ),
  /** Without words: the app writes the title over it. */
  'leaderboard-wide': () =>
    wide(
      ['#ff8a3d', '#ffb23f', '#ffe06a'],
      `${rays(343, 170, '#fff', 0.2)}${sized('1f3c6', 110, 168, 140)}${sized('1f31f', 560, 120, 78)}${sized('1f451', 628, 168, 96)}`,
    ),
  'starlight-wide': () =>
    wide(
      ['#1b2a78', '#3f3fb5', '#8a5be8'],
      `${confetti(686, 184, 5, ['#ffe066', '#ffffff', '#c9b8ff'])}${sized('1f30c', 560, 172, 150)}${sized('1f320', 640, 92, 74)}${left('星光音乐节', 92, 56, '#12195a')}${left('新版本中开场', 142, 26, '#12195a', '#ffe45c')}`,
    ),
  'party-night-square': () => small(['#5a2fe0', '#ff7ab8'], '1f3ae', '周六开黑夜'),
  'leaderboard-square': () => small(['#ff8a3d', '#ffd45c'], '1f3c6', '本周人气榜'),
  'starlight-square': () => small(['#1b2a78', '#8a5be8'], '1f30c', '星光音乐节'),
}
