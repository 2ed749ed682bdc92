/*
 * Draws the app's emoji as 24 by 24 pictures from a list of code points. The place in the list
 * gives the file number, so inserting or removing a code in the middle renames all that follow.
 */
import { picture, sign } from './picture.mjs'

/** What each of the app's emoji looks like, in the order of the set. "<" turns one round. */
const codes = `
1f601 1f61c 1f613 1f92d 1f44b 1f528 1f605 1f437 1f339 1f622
1f62d 1f92b 1f60e 1f62b 1f97a 1f4a9 1f4a3 1f52a 1f604 1f60d
1f60a 1f60c 1f92e 1f642 1f621 1f62c 1f631 1f630 2764-fe0f 1f498
1f644 1f624 1f614 1f62e 1f914 1f62a 1f61a 1f606 1f495 1f61e
1f615 1f608 1f4aa 1f611 1f612 1f917 1f60f 1f618 1f928 1f635-200d-1f4ab
1fae1 1f979 1f44d 1f44e 1f91d 270c-fe0f 1f64f 1f940 1f35a 1f370
1f349 1f37a 1f41e 1f448 1f44c 1f91f 2615 1f319 1f5e1-fe0f 1f976
1f90f 270a 1f494 1f31e 1f381 26bd 1f480 1f590-fe0f 26a1 1f924
1f92c 1f629 1f443 1f44f 1f633 <1f612 1f971 1f625 1f628 1f3c0
1f3d3 1f645 1f998 1f620 1f483 1f647 1f440 1f938 1f929 1f57a
1f48b 262f-fe0f <262f-fe0f 1f910 1f431 3297-fe0f 1f9e8 1f3ee 1f004 1f3a4
1f6cd-fe0f 2709-fe0f 265f-fe0f 1f389 1f56f-fe0f 1f4a2 1f36d 1f37c 1f35c 1f34c
2708-fe0f 1f682 1f683 <1f682 26c5 1f327-fe0f 1f4b5 1f43c 1f4a1 1f3a1
23f0 2614 1f388 1f48d 1f6cb-fe0f 1f9fb 1f52b 1f438 274c 1f697
1f634 1f48a`
  .trim()
  .split(/\s+/)

/**
 * The matrix maps x to 24 - x, which mirrors the sign within its own square: its left edge at 0.5
 * lands at 23.5.
 */
const draw = (code) => {
  const image = sign(code.replace('<', ''), 0.5, 0.5, 23)
  return picture(24, 24, code.startsWith('<') ? `<g transform="matrix(-1 0 0 1 24 0)">${image}</g>` : image)
}

/**
 * Gives pairs of path and picture, counted from one: the first is emoji_001.png.
 */
export const emojiSet = () =>
  codes.map((code, at) => [`emoji/emoji_${String(at + 1).padStart(3, '0')}.png`, draw(code)])
