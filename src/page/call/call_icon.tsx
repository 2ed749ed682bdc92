/*
 * Maps the icon names used on the call page to SVG path data and draws the chosen one as a line
 * icon. Some paths are shared with other pages, the rest are written here.
 */
import {
  LineIcon,
  microphoneOffPath,
  microphonePath,
  phonePath,
  speakerOffPath,
  speakerPath,
  videoPath,
} from '../common/icons/line_icon'

const drawings = {
  minimize: 'M9.5 4v5.5H4M14.5 4v5.5H20M9.5 20v-5.5H4M14.5 20v-5.5H20',
  turn_camera:
    'M4.5 7H8l1.5-2.5h5L16 7h3.5A1.5 1.5 0 0 1 21 8.5v10a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 18.5v-10A1.5 1.5 0 0 1 4.5 7zM8.6 12.6a3.5 3.5 0 0 1 6.3-1.2l.6.8M15.7 9.9v2.3h-2.3M15.4 14.2a3.5 3.5 0 0 1-6.3 1.2l-.6-.8M8.3 16.9v-2.3h2.3',
  phone: phonePath,
  microphone: microphonePath,
  microphoneOff: microphoneOffPath,
  speaker: speakerPath,
  speakerOff: speakerOffPath,
  camera: videoPath,
  cameraOff:
    'M9.5 6h4A2.5 2.5 0 0 1 16 8.5v4M15.6 16.8a2.5 2.5 0 0 1-2.1 1.2h-8A2.5 2.5 0 0 1 3 15.5v-7a2.5 2.5 0 0 1 1.7-2.4M16 10.8l5-3v8.4l-3-1.8M4 3l16.5 17',
} as const

/**
 * Taken from the table's keys, so a new drawing extends the type by itself, and removing one
 * breaks the compile wherever its name is used.
 */
export type CallIconName = keyof typeof drawings

export const CallIcon = ({ name, size }: { readonly name: CallIconName; readonly size: number }) => (
  <LineIcon path={drawings[name]} size={size} />
)
