import { LineIcon, microphonePath, phonePath, videoPath } from '../common/icons/line_icon'

const drawings = {
  minimize: 'M9.5 4v5.5H4M14.5 4v5.5H20M9.5 20v-5.5H4M14.5 20v-5.5H20',
  turn_camera:
    'M4.5 7H8l1.5-2.5h5L16 7h3.5A1.5 1.5 0 0 1 21 8.5v10a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 18.5v-10A1.5 1.5 0 0 1 4.5 7zM8.6 12.6a3.5 3.5 0 0 1 6.3-1.2l.6.8M15.7 9.9v2.3h-2.3M15.4 14.2a3.5 3.5 0 0 1-6.3 1.2l-.6-.8M8.3 16.9v-2.3h2.3',
  phone: phonePath,
  microphone: microphonePath,
  microphoneOff:
    'M15.5 10.5v-4a3.5 3.5 0 0 0-6.7-1.4M8.5 8.5V11a3.5 3.5 0 0 0 5.3 3M5 11a7 7 0 0 0 11 5.7M19 11a7 7 0 0 1-.6 2.8M12 18v3M9 21h6M4 3l16.5 17',
  speaker: 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM15.5 9a4.2 4.2 0 0 1 0 6M18 6.3a8 8 0 0 1 0 11.4',
  speakerOff: 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM16 9.5l5 5M21 9.5l-5 5',
  camera: videoPath,
  cameraOff:
    'M9.5 6h4A2.5 2.5 0 0 1 16 8.5v4M15.6 16.8a2.5 2.5 0 0 1-2.1 1.2h-8A2.5 2.5 0 0 1 3 15.5v-7a2.5 2.5 0 0 1 1.7-2.4M16 10.8l5-3v8.4l-3-1.8M4 3l16.5 17',
} as const

export type CallIconName = keyof typeof drawings

export const CallIcon = ({ name, size }: { readonly name: CallIconName; readonly size: number }) => (
  <LineIcon path={drawings[name]} size={size} />
)
