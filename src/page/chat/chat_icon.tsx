/*
 * Gathers the chat's line drawings under short names, some shared with other pages and some drawn
 * here. ChatIcon looks the path up by name and leaves the drawing to LineIcon.
 */
import {
  cameraPath,
  forwardPath,
  giftPath,
  LineIcon,
  microphonePath,
  phonePath,
  picturePath,
  videoPath,
} from '../common/icons/line_icon'

/**
 * Each value is the data of one SVG path, since LineIcon takes a single string. Dots are strokes
 * of length .01, like the three in `more`.
 */
const drawings = {
  back: 'M14.5 5.5 8 12l6.5 6.5',
  down: 'm6.5 9.5 5.5 5.5 5.5-5.5',
  forward: forwardPath,
  more: 'M12 5.5h.01M12 12h.01M12 18.5h.01',
  phone: phonePath,
  video: videoPath,
  picture: picturePath,
  gift: giftPath,
  camera: cameraPath,
  microphone: microphonePath,
  wave: 'M4 10v4M8 7v10M12 4v16M16 8v8M20 10.5v3',
  smile: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM8 14c1 1.8 2.4 2.7 4 2.7s3-.9 4-2.7M9 9.5v.5M15 9.5v.5',
  keyboard:
    'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM8 9.5h.01M12 9.5h.01M16 9.5h.01M8 12.5h.01M12 12.5h.01M16 12.5h.01M9.5 15.7h5',
  send: 'M20.5 3.5 3.8 9.7c-.7.3-.7 1.2 0 1.5l6.2 2.3 2.3 6.2c.3.7 1.2.7 1.5 0zM10 13.5l4-4',
  report: 'M6 21V4M6 4.5c4-2 7 2 12 0v9.5c-5 2-8-2-12 0',
  block: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM5.7 5.7l12.6 12.6',
  addPerson:
    'M10 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM3 20.5c.5-3.7 3.3-5.5 7-5.5 2 0 3.7.5 5 1.5M18.5 14v6M15.5 17h6',
  skill: 'm12 3 9 5-9 5-9-5zM3 12.5l9 5 9-5M3 17l9 5 9-5',
} as const

/**
 * Follows from the keys above, so a new drawing can be named at once and a misspelt name fails the
 * type check.
 */
export type ChatIconName = keyof typeof drawings

export const ChatIcon = ({ name, size }: { readonly name: ChatIconName; readonly size: number }) => (
  <LineIcon path={drawings[name]} size={size} />
)
