import { linear, many, radial } from '../svg.mjs'
import { picture, rounded, sign } from './picture.mjs'

/** White lines of 24 by 24, for what lies on a room's background. */
const lines = (size, path, width = 1.8) =>
  picture(
    size,
    size,
    `<g ${rounded} stroke="#fff" stroke-width="${width}" transform="scale(${size / 24})"><path d="${path}"/></g>`,
  )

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
  'live_room/figma_bg_audio_room.webp': picture(375, 812, evening),
}
