import { picture, sign } from './picture.mjs'

export const liveRoom = {
  'live_room/icons/audio_room_level_gold_icon.webp': picture(22, 20, sign('1f451', 1, 0, 20)),
}
