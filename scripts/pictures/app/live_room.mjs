/*
 * Draws the pictures of the audio room: white line icons, two-tone action buttons, a tall night
 * background, and sample covers and avatars. Icons are written on a grid of 24 and scaled to their
 * size, while action shapes are written directly on 36 by 36. Samples come from the shared cover
 * and portrait makers and bring their own `width`, so they bypass `picture`. It is all built once
 * on import, with positions worked out by arithmetic and not at random, at least in the code here.
 */
import { face } from '../people/portraits.mjs'
import { roomCover } from '../rooms.mjs'
import { linear, many, radial } from '../svg.mjs'
import { picture, rounded, sign } from './picture.mjs'

/** White lines of 24 by 24, for what lies on a room's background. */
const lines = (size, path, width = 1.8) =>
  picture(
    size,
    size,
    `<g ${rounded} stroke="#fff" stroke-width="${width}" transform="scale(${size / 24})"><path d="${path}"/></g>`,
  )

/** A white thing with a mark in the colour of the button that it stands on. */
const action = (shape, mark, colour) =>
  picture(
    36,
    36,
    `<defs>${linear('w', ['#ffffff', ['#ffffff', 0.82]])}</defs><path d="${shape}" fill="url(#w)"/><path d="${mark}" ${rounded} stroke="${colour}" stroke-width="2.6"/>`,
  )

/**
 * The colour stays the same from centre to rim and just its strength falls from 0.55 to 0, so the
 * circle shows no edge. The `id` has to differ from every other one in the same SVG, since the
 * fill finds its gradient by that name; `evening` already uses `night` for its ground. A glow may
 * reach past the picture: the one at x 40 with radius 240 starts at -200, and the frame cuts it.
 */
const glow = (id, x, y, radius, colour) =>
  `<defs>${radial(id, [
    [colour, 0.55],
    [colour, 0],
  ])}</defs><circle cx="${x}" cy="${y}" r="${radius}" fill="url(#${id})"/>`

/** An evening for any room: soft lights above a dark floor. */
const evening = `<defs>${linear('night', ['#3b2a6b', '#2a2358', '#191736', '#12101f'])}</defs>
<rect width="375" height="812" fill="url(#night)"/>
${glow('rose', 40, 120, 240, '#e0619c')}${glow('blue', 350, 250, 260, '#4d7dff')}${glow('gold', 180, 430, 210, '#a257d8')}${glow('sea', 60, 740, 220, '#2a8f9c')}
${many(26, (at) => `<circle cx="${(at * 137) % 375}" cy="${30 + ((at * 211) % 620)}" r="${1 + (at % 4) * 0.7}" fill="#fff" opacity="${0.12 + (at % 5) * 0.07}"/>`)}`

/** For rooms that the app can show without a back end. */
const sampleRoomPictures = Object.fromEntries([
  ...[
    ['night', '1f399-fe0f 2b50'],
    ['sea', '1fa90 2b50'],
    ['stage', '1f3a4 1f3b6'],
  ].map(([themeId, things], at) => [
    `home/party/room_cover_${at + 1}.webp`,
    { width: 160, svg: roomCover({ themeId, things }, at + 3) },
  ]),
  ...[1, 2, 3, 4].map((number) => [
    `home/party/avatar_${number}.webp`,
    { width: 60, svg: face({ number: number + 40, isFemale: number % 2 === 1 }) },
  ]),
])

/**
 * In `lines` the stroke is scaled along with the path, so the width given isn't the width seen:
 * 2.2 at size 12 gives 1.1, and the usual 1.8 gives 1.5 at size 20 and 3 at size 40. Small icons
 * therefore ask for a heavier stroke. Steps of `h.01` in the paths are dots, which show because
 * the line caps are round. The sample avatars use portrait numbers 41 to 44, with the odd ones
 * female, and the covers pass 3 to 5 as their second argument.
 */
export const liveRoom = {
  'live_room/icons/audio_room_level_gold_icon.webp': picture(22, 20, sign('1f451', 1, 0, 20)),
  'live_room/icons/audio_room_announcement_icon.webp': lines(
    12,
    'M4 10v4h3.5l7.5 5V5l-7.5 5zM18.5 9a4.5 4.5 0 0 1 0 6',
    2.2,
  ),
  'live_room/icons/audio_room_close_button.webp': lines(20, 'M12 3v8.5M6.6 6.6a8 8 0 1 0 10.8 0', 2.2),
  'live_room/icons/audio_room_empty_seat_icon.webp': lines(
    22.5,
    'M6.5 11V7.5a3 3 0 0 1 3-3h5a3 3 0 0 1 3 3V11M4.2 10.2a2 2 0 0 1 2.8 1.9V14h10v-1.9a2 2 0 1 1 3 1.8V17a1.8 1.8 0 0 1-1.8 1.8H5.8A1.8 1.8 0 0 1 4 17v-3.1a2 2 0 0 1 .2-3.7zM7 18.8v1.7M17 18.8v1.7',
  ),
  'live_room/icons/audio_room_heat_gift_icon.webp': picture(9, 9, sign('1f525', 0, 0, 9)),
  'live_room/icons/audio_room_bottom_gift_icon.webp': picture(20, 20, sign('1f381', 0, 0, 20)),
  'live_room/icons/audio_room_bottom_host_icon.webp': lines(
    20,
    'M9.5 3.8a3.6 3.6 0 1 0 0 7.2 3.6 3.6 0 0 0 0-7.2zM3 20c.4-3.6 3-5.7 6.5-5.7 1.4 0 2.7.4 3.8 1M17.5 13.5v7M14 17h7',
  ),
  'live_room/icons/audio_room_bottom_message_icon.webp': lines(
    20,
    'M6 4h12a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3h-6l-4.5 3.6V17H6a3 3 0 0 1-3-3V7a3 3 0 0 1 3-3zM8 10.5h.01M12 10.5h.01M16 10.5h.01',
  ),
  'live_room/icons/audio_room_emoji_icon.webp': lines(
    20,
    'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM8.2 14.2c.9 1.4 2.2 2.1 3.8 2.1s2.9-.7 3.8-2.1M9 9.6h.01M15 9.6h.01',
  ),
  'live_room/icons/audio_room_bottom_mic_icon.webp': lines(
    40,
    'M12 3a3.5 3.5 0 0 0-3.5 3.5v4.5a3.5 3.5 0 0 0 7 0V6.5A3.5 3.5 0 0 0 12 3zM5 11a7 7 0 0 0 14 0M12 18v3M9 21h6',
  ),
  'live_room/icons/my_live_room_admin_icon.svg': lines(
    40,
    'M9.5 4a3.6 3.6 0 1 0 0 7.2 3.6 3.6 0 0 0 0-7.2zM3 20c.4-3.6 3-5.7 6.5-5.7 1 0 1.9.2 2.7.5M17.5 12.5l3.5 1.3v2.5c0 2.2-1.4 3.6-3.5 4.5-2.1-.9-3.5-2.3-3.5-4.5v-2.5z',
  ),
  'live_room/icons/my_live_room_setting_icon.svg': lines(
    40,
    'M10.5 3.2a3 3 0 0 1 3 0l5 2.9a3 3 0 0 1 1.5 2.6v5.8a3 3 0 0 1-1.5 2.6l-5 2.9a3 3 0 0 1-3 0l-5-2.9A3 3 0 0 1 4 14.5V8.7a3 3 0 0 1 1.5-2.6zM12 8.7a2.9 2.9 0 1 0 0 5.8 2.9 2.9 0 0 0 0-5.8z',
  ),
  'live_room/icons/my_live_room_close_icon.svg': lines(40, 'M12 3v8.5M6.6 6.6a8 8 0 1 0 10.8 0'),
  'live_room/icons/audio_room_clear_screen_icon.svg': lines(
    40,
    'M14 3.5v6M9 9.5h10v3H9zM9.8 12.5 7.5 20.5h13l-2.3-8M11.8 20.5l.7-3.5M16 20.5v-3.5M3 9h2.5M3 13h2',
  ),
  'live_room/icons/my_live_room_heat_icon.svg': picture(
    14,
    14,
    '<path fill="#ff1843" d="M7.6.8c.4 2-.5 3-1.5 4.1C5 6.1 3 7.4 3 9.6A3.9 3.9 0 0 0 7 13.4a3.9 3.9 0 0 0 4-3.9c0-1.6-.7-2.7-1.4-3.6-.1.9-.5 1.5-1.1 1.9.3-2.5-.1-5.3-.9-7z"/>',
  ),
  ...sampleRoomPictures,
  'live_room/icons/profile_action_follow_figma.webp': action(
    'M18 31.5C8 24.6 3.5 19.3 3.5 13.4c0-4.7 3.6-8.1 8-8.1 2.6 0 5 1.3 6.5 3.5 1.5-2.2 3.9-3.5 6.5-3.5 4.4 0 8 3.4 8 8.1 0 5.9-4.5 11.2-14.5 18.1z',
    'M18 12.5v9M13.5 17h9',
    '#ff9a3d',
  ),
  'live_room/icons/profile_action_message_figma.webp': action(
    'M10.5 5.5h15a7.5 7.5 0 0 1 7.5 7.5v5.5a7.5 7.5 0 0 1-7.5 7.5h-7l-6.3 5.2c-.8.6-1.9.1-1.9-.9V26A7.5 7.5 0 0 1 3 18.5V13a7.5 7.5 0 0 1 7.5-7.5z',
    'M11.5 15.8h.01M18 15.8h.01M24.5 15.8h.01',
    '#1fbd6b',
  ),
  'live_room/icons/profile_action_gift_figma.webp': action(
    'M6 16.8h24v12.7a2.5 2.5 0 0 1-2.5 2.5h-19A2.5 2.5 0 0 1 6 29.5zM5.5 9.5h25A1.5 1.5 0 0 1 32 11v3.3a1.5 1.5 0 0 1-1.5 1.5h-25A1.5 1.5 0 0 1 4 14.3V11a1.5 1.5 0 0 1 1.5-1.5zM17 8.7C12.5 9 9.6 7.7 9.6 5.4 9.6 2.6 14 1.6 17 8.7zM19 8.7c4.5.3 7.4-1 7.4-3.3 0-2.8-4.4-3.8-7.4 3.3z',
    'M18 11.5v18.6',
    '#4b8df8',
  ),
  'live_room/icons/profile_action_manage_figma.webp': action(
    'M18 3.2 30 7.6v8.9c0 7.6-4.8 13.4-12 16.3C10.8 29.9 6 24.1 6 16.5V7.6z',
    'M12.8 17.6l3.7 3.7 6.9-7.2',
    '#8a63f2',
  ),
  'live_room/figma_bg_audio_room.webp': picture(375, 812, evening),
}
