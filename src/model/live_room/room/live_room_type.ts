/*
 * Leads from the text that names a room type to the fixed description of that type.
 * `parseLiveRoomType` turns text into a `LiveRoomType`, and `LiveRoomTypeRegistry.resolve` turns
 * that into a spec. Their fallbacks differ: unfamiliar text becomes the caller's type, while a
 * type without a spec becomes `unknownSpec`.
 */
import { readText } from '../../../lib_base/util/record_reader'

export type LiveRoomType = 'unknown' | 'audio11Seat' | 'video1Up' | 'video3Up'
export type LiveRoomMediaMode = 'unsupported' | 'audioOnly' | 'singleVideo' | 'multiVideo'
export type LiveRoomLayoutKind = 'unsupported' | 'voiceStage11' | 'singleVideoStage' | 'tripleVideoStage'

export interface LiveRoomTypeSpec {
  readonly type: LiveRoomType
  readonly displayName: string
  /**
   * Counts the host's seat, too: 11 is the host and ten others.
   */
  readonly seatCount: number
  readonly mediaMode: LiveRoomMediaMode
  readonly layoutKind: LiveRoomLayoutKind
  /** Listeners can ask for a seat. */
  readonly hasMicQueue: boolean
}

const unknownSpec: LiveRoomTypeSpec = {
  type: 'unknown',
  displayName: '待支持房型',
  seatCount: 0,
  mediaMode: 'unsupported',
  layoutKind: 'unsupported',
  hasMicQueue: false,
}

/**
 * The `Record` over `LiveRoomType` makes the compiler ask for a spec whenever a type is added.
 */
const specs: Readonly<Record<LiveRoomType, LiveRoomTypeSpec>> = {
  unknown: unknownSpec,
  audio11Seat: {
    type: 'audio11Seat',
    displayName: '语音房',
    seatCount: 11,
    mediaMode: 'audioOnly',
    layoutKind: 'voiceStage11',
    hasMicQueue: true,
  },
  video1Up: {
    type: 'video1Up',
    displayName: '视频房',
    seatCount: 1,
    mediaMode: 'singleVideo',
    layoutKind: 'singleVideoStage',
    hasMicQueue: false,
  },
  video3Up: {
    type: 'video3Up',
    displayName: '视频房',
    seatCount: 3,
    mediaMode: 'multiVideo',
    layoutKind: 'tripleVideoStage',
    hasMicQueue: false,
  },
}

export const LiveRoomTypeRegistry = {
  // The fallback matters only for a value that got past the type checker at run time.
  resolve: (type: LiveRoomType): LiveRoomTypeSpec => specs[type] ?? unknownSpec,
} as const

/**
 * Keys must be in lower case, because the text is lowered before the lookup: 'VOICE_ROOM' finds
 * 'voice_room'. 'unknown' is listed so that it stays unknown and doesn't turn into the fallback.
 */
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

/** The type that a link, a card or a route names. Whatever isn't known is a voice room unless the caller knows better. */
export const parseLiveRoomType = (text: unknown, fallback: LiveRoomType = 'audio11Seat'): LiveRoomType =>
  types.get(readText(text).toLowerCase()) ?? fallback
