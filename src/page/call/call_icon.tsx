import { LineIcon } from '../common/icons/line_icon'

const drawings = {
  minimise: 'M9.5 4v5.5H4M14.5 4v5.5H20M9.5 20v-5.5H4M14.5 20v-5.5H20',
  turn: 'M4.5 11.5A7.7 7.7 0 0 1 18 7.2l2 2M20 4.5v4.7h-4.7M19.5 12.5A7.7 7.7 0 0 1 6 16.8l-2-2M4 19.5v-4.7h4.7',
  phone:
    'M6.3 3.5h1.9c.7 0 1.3.5 1.5 1.2l.6 2.6c.1.6-.1 1.2-.6 1.5L8.2 9.9a12 12 0 0 0 5.9 5.9l1.1-1.5c.3-.5.9-.7 1.5-.6l2.6.6c.7.2 1.2.8 1.2 1.5v1.9a2.8 2.8 0 0 1-2.9 2.8C10.2 20.1 3.9 13.8 3.5 6.4a2.8 2.8 0 0 1 2.8-2.9z',
  microphone:
    'M12 3a3.5 3.5 0 0 0-3.5 3.5v4.5a3.5 3.5 0 0 0 7 0V6.5A3.5 3.5 0 0 0 12 3zM5 11a7 7 0 0 0 14 0M12 18v3M9 21h6',
  microphoneOff:
    'M15.5 10.5v-4a3.5 3.5 0 0 0-6.7-1.4M8.5 8.5V11a3.5 3.5 0 0 0 5.3 3M5 11a7 7 0 0 0 11 5.7M19 11a7 7 0 0 1-.6 2.8M12 18v3M9 21h6M4 3l16.5 17',
  speaker: 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM15.5 9a4.2 4.2 0 0 1 0 6M18 6.3a8 8 0 0 1 0 11.4',
  speakerOff: 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM16 9.5l5 5M21 9.5l-5 5',
  camera:
    'M5.5 6h8A2.5 2.5 0 0 1 16 8.5v7a2.5 2.5 0 0 1-2.5 2.5h-8A2.5 2.5 0 0 1 3 15.5v-7A2.5 2.5 0 0 1 5.5 6zM16 10.8l5-3v8.4l-5-3',
  cameraOff:
    'M9.5 6h4A2.5 2.5 0 0 1 16 8.5v4M15.6 16.8a2.5 2.5 0 0 1-2.1 1.2h-8A2.5 2.5 0 0 1 3 15.5v-7a2.5 2.5 0 0 1 1.7-2.4M16 10.8l5-3v8.4l-3-1.8M4 3l16.5 17',
} as const

export type CallIconName = keyof typeof drawings

export const CallIcon = ({ name, size }: { readonly name: CallIconName; readonly size: number }) => (
  <LineIcon path={drawings[name]} size={size} />
)
