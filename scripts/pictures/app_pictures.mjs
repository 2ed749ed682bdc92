import { emoji } from './emoji.mjs'
import { figure } from './people/figure.mjs'

/** The app's own pictures: by their path in src/assets, each with its size in design points. */

const green = '#16b45a'
const grey = '#9aa3ad'
const font = 'font-family="Noto Sans CJK SC, PingFang SC, Microsoft YaHei, sans-serif"'

const gradient = (id, colours, vector = 'x2="1" y2="1"') =>
  `<linearGradient id="${id}" ${vector}>${colours
    .map((colour, at) => `<stop offset="${at / (colours.length - 1)}" stop-color="${colour}"/>`)
    .join('')}</linearGradient>`

const picture = (width, height, content) => ({
  width,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`,
})

// The tabs: a figure of 24 by 24 over its word. `body` is filled when selected, `marks` lie on it.

const tabs = {
  home: {
    word: '首页',
    body: '<path d="M10.6 3.4 4 8.800a2.6 2.6 0 0 0-1 2v7a3 3 0 0 0 3 3h12a3 3 0 0 0 3-3v-7a2.6 2.6 0 0 0-1-2l-6.6-5.400a2.2 2.2 0 0 0-2.8 0z"/>',
    marks: '<path d="M8.6 14.700q3.4 2.8 6.8 0"/>',
  },
  order: {
    word: '约单',
    body: '<path d="M7.6 5.800h8.800c3 0 4.5 2.5 5 6.3.5 3.5-.3 6-2.3 6-1.6 0-2.3-2.5-3.9-2.500H8.800c-1.6 0-2.3 2.5-3.9 2.5-2 0-2.8-2.5-2.3-6 .5-3.8 2-6.3 5-6.300z"/>',
    marks: '<path d="M6.8 10.800h3.600M8.6 9v3.600M14.6 11.900h.01M17 9.700h.01"/>',
  },
  voice: {
    word: '语音房',
    body: '<rect x="8" y="2.6" width="8" height="12" rx="4"/>',
    around: '<path d="M4.6 11.200a7.4 7.4 0 0 0 14.8 0M12 18.600v2.700M8.8 21.300h6.4"/>',
    marks: '<path d="M10.6 7.300h2.800M10.6 10h2.8"/>',
  },
  chat: {
    word: '聊天',
    body: '<path d="M12 3.200c5.3 0 9.4 3.5 9.4 8.100s-4.1 8.1-9.4 8.100c-1 0-1.9-.1-2.8-.3l-3.7 1.800c-.6.3-1.2-.2-1.1-.8l.4-2.900C3.3 15.8 2.6 13.7 2.6 11.300c0-4.6 4.1-8.1 9.4-8.100z"/>',
    marks: '<path d="M8 11.400h.01M12 11.400h.01M16 11.400h.01"/>',
  },
  profile: {
    word: '我的',
    body: '<circle cx="12" cy="7.6" r="4.7"/><path d="M12 14.400c4.7 0 8.2 2.1 8.8 5.4.1.8-.4 1.4-1.2 1.400H4.400c-.8 0-1.3-.6-1.2-1.4.6-3.3 4.1-5.4 8.8-5.400z"/>',
    marks: '',
  },
}

function tab({ word, body, around = '', marks }, isSelected) {
  const lines = 'fill="none" stroke-linecap="round" stroke-linejoin="round"'
  const figure = isSelected
    ? `<g fill="url(#g)" stroke="url(#g)" stroke-width="1.5">${body}</g><g ${lines} stroke="url(#s)" stroke-width="2">${around}</g><g ${lines} stroke="#fff" stroke-width="2">${marks}</g>`
    : `<g ${lines} stroke="${grey}" stroke-width="1.7">${body}${around}${marks}</g>`
  const colours = ['#7de02d', '#23c562', '#1ddfb3']
  return picture(
    38,
    38,
    `<defs>${gradient('g', colours)}${gradient('s', ['#23c562', '#1ddfb3'], 'gradientUnits="userSpaceOnUse" x2="24" y2="24"')}</defs>
<g transform="translate(7 0)">${figure}</g>
<text x="19" y="35.5" text-anchor="middle" ${font} font-size="10.5" font-weight="${isSelected ? 700 : 500}" fill="${isSelected ? green : grey}">${word}</text>`,
  )
}

const tabPictures = Object.fromEntries(
  Object.entries(tabs).flatMap(([name, drawing]) => {
    // The home page shows these two the other way round.
    const isTurned = name === 'home' || name === 'profile'
    return [
      [`home/tabs/${name}-selected.webp`, tab(drawing, !isTurned)],
      [`home/tabs/${name}-unselected.webp`, tab(drawing, isTurned)],
    ]
  }),
)

const thing = (code, x, y, size, angle = 0, more = '') =>
  `<image href="${emoji(code)}" x="${x}" y="${y}" width="${size}" height="${size}" transform="rotate(${angle} ${x + size / 2} ${y + size / 2})" ${more}/>`

const headerButton = (ground, content) =>
  picture(
    38,
    38,
    `<defs>${content.defs ?? ''}</defs><circle cx="19" cy="19" r="19" fill="${ground}"/>${content.figure}`,
  )

const rounded = 'fill="none" stroke-linecap="round" stroke-linejoin="round"'
const figures = {
  person:
    '<circle cx="12" cy="7.8" r="4.3"/><path d="M12 14.200c4.5 0 7.8 2 8.4 5.1.1.9-.4 1.5-1.3 1.500H4.900c-.9 0-1.4-.6-1.3-1.5.6-3.1 3.9-5.1 8.4-5.100z"/>',
}

const smallIcon = (content) =>
  picture(
    24,
    24,
    `<defs>${gradient('g', ['#5bd83a', '#23c562', '#1ddfb3'], 'gradientUnits="userSpaceOnUse" x1="3" y1="2" x2="21" y2="22"')}</defs>${content}`,
  )

const girl = {
  isFemale: true,
  skin: '#ffe6d8',
  hair: '#54382f',
  eyes: '#8a5a3c',
  hairstyle: 'waves',
  mouth: 'smile',
  outfit: 'knit',
  colours: ['#fff4f6', '#ff5c8a'],
  wears: ['clip'],
}
const boy = {
  isFemale: false,
  skin: '#ffdcca',
  hair: '#33262f',
  eyes: '#6b4636',
  hairstyle: 'fluffy',
  mouth: 'smile',
  outfit: 'hoodie',
  colours: ['#f4f8ff', '#4d8df5'],
  wears: [],
}

/** Who one is, in a disc; pale without colours of its own. */
const gender = (look, colours) =>
  picture(
    96,
    96,
    `<defs>${gradient('g', colours ?? ['#f4f6f8', '#dde3e8'], 'x2="0" y2="1"')}<clipPath id="disc"><circle cx="48" cy="48" r="47"/></clipPath><filter id="pale"><feColorMatrix type="saturate" values=".12"/><feComponentTransfer><feFuncR type="linear" slope=".62" intercept=".34"/><feFuncG type="linear" slope=".62" intercept=".34"/><feFuncB type="linear" slope=".62" intercept=".35"/></feComponentTransfer></filter></defs>
<circle cx="48" cy="48" r="47" fill="url(#g)"/><g clip-path="url(#disc)"><g ${colours ? '' : 'filter="url(#pale)"'}><g transform="translate(48 49) scale(.235)">${figure(look)}</g></g></g>`,
  )

export const appPictures = {
  ...tabPictures,
  'home/header/search-button.webp': headerButton('#f3f6f8', {
    figure: `<g ${rounded} stroke="#2d3436" stroke-width="2.2"><circle cx="17.8" cy="17.8" r="6.3"/><path d="m22.7 22.7 4 4"/></g>`,
  }),
  'home/header/ranking-button.webp': headerButton('#fff4d6', { figure: thing('1f3c6', 8, 7.5, 22) }),
  'home/categories/more.webp': picture(
    50,
    50,
    `<circle cx="25" cy="25" r="22" fill="#eef7f2"/>
<g><rect x="15.5" y="15.5" width="8.2" height="8.2" rx="2.8" fill="#23c562"/><rect x="26.3" y="15.5" width="8.2" height="8.2" rx="4.1" fill="#ffb84d"/><rect x="15.5" y="26.3" width="8.2" height="8.2" rx="2.8" fill="#6f8dff"/><rect x="26.3" y="26.3" width="8.2" height="8.2" rx="2.8" fill="#1ddfb3"/></g>`,
  ),
  'home/top/fast-order-illustration.webp': picture(
    89,
    65,
    `${thing('1f3ae', 22, 4, 62, -10)}${thing('26a1', 2, 18, 28, -8)}`,
  ),
  'home/top/plaza-illustration.webp': picture(
    99,
    69,
    `${thing('1f4f8', 34, 6, 60, 8)}${thing('1f4ac', 4, 4, 34, -6)}${thing('1f496', 18, 36, 24, -12)}`,
  ),
  'home/cards/hot-recommend-badge.png': picture(18, 18, thing('1f525', 0, 0, 18)),
  'auth/profile_setup/person_icon.png': smallIcon(`<g fill="url(#g)">${figures.person}</g>`),
  'auth/profile_setup/birthday_icon.png': smallIcon(thing('1f382', 0, 0, 24)),
  'auth/profile_setup/nickname_field_icon.png': smallIcon(
    `<g fill="url(#g)"><rect x="2.5" y="4.5" width="19" height="15" rx="4"/></g><g fill="#fff"><circle cx="8.3" cy="10.2" r="2.1"/><path d="M4.9 15.600c.3-1.7 1.6-2.5 3.4-2.500s3.1.8 3.4 2.500z"/></g><path d="M14.3 10h4M14.3 14h2.6" ${rounded} stroke="#fff" stroke-width="1.7"/>`,
  ),
  'auth/profile_setup/nickname_refresh_icon.png': smallIcon(
    `<path d="M19.2 9.600A7.7 7.7 0 0 0 5.6 7.700M4.8 14.400a7.7 7.7 0 0 0 13.6 1.900M5.2 3.700v4.200h4.200M18.8 20.300v-4.200h-4.2" ${rounded} stroke="url(#g)" stroke-width="2.1"/>`,
  ),
  'auth/profile_setup/male_selected_icon.webp': gender(boy, ['#dcebff', '#7fb2ff']),
  'auth/profile_setup/male_icon.webp': gender(boy),
  'auth/profile_setup/female_icon.webp': gender(girl, ['#ffe3ec', '#ff9dba']),
  'auth/profile_setup/female_unselected_icon.webp': gender(girl),
}
