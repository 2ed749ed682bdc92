/*
 * Draws each tab of the bottom bar twice, in colour for the selected state and in grey for the
 * other. A table holds the word and the line drawing of each tab; `tab` renders one state, and the
 * export pairs both states with their paths.
 */
import { linear } from '../svg.mjs'
import { font, picture, rounded } from './picture.mjs'

const green = '#16b45a'
const grey = '#9aa3ad'

/** A figure of 24 by 24 over its word. `body` is filled when selected, `marks` lie on it. */
const drawings = {
  home: {
    word: '首页',
    body: '<path d="M10.6 3.4 4 8.8a2.6 2.6 0 0 0-1 2v7a3 3 0 0 0 3 3h12a3 3 0 0 0 3-3v-7a2.6 2.6 0 0 0-1-2l-6.6-5.4a2.2 2.2 0 0 0-2.8 0z"/>',
    marks: '<path d="M8.6 14.7q3.4 2.8 6.8 0"/>',
  },
  order: {
    word: '约单',
    body: '<path d="M7.6 5.8h8.8c3 0 4.5 2.5 5 6.3.5 3.5-.3 6-2.3 6-1.6 0-2.3-2.5-3.9-2.5H8.8c-1.6 0-2.3 2.5-3.9 2.5-2 0-2.8-2.5-2.3-6 .5-3.8 2-6.3 5-6.3z"/>',
    marks: '<path d="M6.8 10.8h3.6M8.6 9v3.6M14.6 11.9h.01M17 9.7h.01"/>',
  },
  voice: {
    word: '语音房',
    body: '<rect x="8" y="2.6" width="8" height="12" rx="4"/>',
    around: '<path d="M4.6 11.2a7.4 7.4 0 0 0 14.8 0M12 18.6v2.7M8.8 21.3h6.4"/>',
    marks: '<path d="M10.6 7.3h2.8M10.6 10h2.8"/>',
  },
  chat: {
    word: '聊天',
    body: '<path d="M12 3.2c5.3 0 9.4 3.5 9.4 8.1s-4.1 8.1-9.4 8.1c-1 0-1.9-.1-2.8-.3l-3.7 1.8c-.6.3-1.2-.2-1.1-.8l.4-2.9C3.3 15.8 2.6 13.7 2.6 11.3c0-4.6 4.1-8.1 9.4-8.1z"/>',
    marks: '<path d="M8 11.4h.01M12 11.4h.01M16 11.4h.01"/>',
  },
  profile: {
    word: '我的',
    body: '<circle cx="12" cy="7.6" r="4.7"/><path d="M12 14.4c4.7 0 8.2 2.1 8.8 5.4.1.8-.4 1.4-1.2 1.4H4.4c-.8 0-1.3-.6-1.2-1.4.6-3.3 4.1-5.4 8.8-5.4z"/>',
    marks: '',
  },
}

/**
 * `around` holds open lines beside the body, which a fill would spoil; just `voice` has them, so
 * it defaults to nothing. The shift by 7 centres the figure of 24 in the width of 38.
 */
function tab({ word, body, around = '', marks }, isSelected) {
  // When selected, the marks turn white and come last, as they would vanish in the filled body
  // otherwise. When not, all three parts share one grey outline and nothing is filled.
  const figure = isSelected
    ? `<g fill="url(#g)" stroke="url(#g)" stroke-width="1.5">${body}</g><g ${rounded} stroke="url(#s)" stroke-width="2">${around}</g><g ${rounded} stroke="#fff" stroke-width="2">${marks}</g>`
    : `<g ${rounded} stroke="${grey}" stroke-width="1.7">${body}${around}${marks}</g>`
  const colours = ['#7de02d', '#23c562', '#1ddfb3']
  return picture(
    38,
    38,
    `<defs>${linear('g', colours, 'x2="1" y2="1"')}${linear('s', ['#23c562', '#1ddfb3'], 'gradientUnits="userSpaceOnUse" x2="24" y2="24"')}</defs>
<g transform="translate(7 0)">${figure}</g>
<text x="19" y="35.5" text-anchor="middle" ${font} font-size="10.5" font-weight="${isSelected ? 700 : 500}" fill="${isSelected ? green : grey}">${word}</text>`,
  )
}

export const tabs = Object.fromEntries(
  Object.entries(drawings).flatMap(([name, drawing]) => {
    // The home page shows these two the other way round.
    const isTurned = name === 'home' || name === 'profile'
    // For the turned ones the name and the drawing disagree: `home-selected.svg` holds the grey
    // figure and `home-unselected.svg` the coloured one, while `order-selected.svg` is coloured as
    // its name says.
    return [
      [`home/tabs/${name}-selected.svg`, tab(drawing, !isTurned)],
      [`home/tabs/${name}-unselected.svg`, tab(drawing, isTurned)],
    ]
  }),
)
