import { readText } from '../../lib_base/util/record_reader'

export type LiveRoomType = 'unknown' | 'audio11Seat' | 'video1Up' | 'video3Up'

const types = new Map<string, LiveRoomType>([
  ['audio11seat', 'audio11Seat'],
  ['audio_11_seat', 'audio11Seat'],
  ['voice', 'audio11Seat'],
  ['voice_room', 'audio11Seat'],
  ['video1up', 'video1Up'],
  ['video_1_up', 'video1Up'],
  ['video3up', 'video3Up'],
  ['video_3_up', 'video3Up'],
  ['unknown', 'unknown'],
])

/** The type that a link, a card or a route names. Whatever isn't known is a voice room. */
export const parseLiveRoomType = (text: unknown): LiveRoomType =>
  types.get(readText(text).toLowerCase()) ?? 'audio11Seat'
