import { microphonePath } from '../../common/icons/line_icon'

/** Drawn as lines of 24 by 24 points. */
export const audioRoomIcons = {
  microphone: microphonePath,
  microphoneOff:
    'M15.5 10.5v-4a3.5 3.5 0 0 0-6.7-1.4M8.5 8.5V11a3.5 3.5 0 0 0 5.3 3M5 11a7 7 0 0 0 11 5.7M19 11a7 7 0 0 1-.6 2.8M12 18v3M9 21h6M4 3l16.5 17',
  speaker: 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM15.5 9a4.2 4.2 0 0 1 0 6M18 6.3a8 8 0 0 1 0 11.4',
  speakerOff: 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM16 9.5l5 5M21 9.5l-5 5',
  lock: 'M6.5 11h11v9h-11zM8.5 11V8a3.5 3.5 0 0 1 7 0v3',
  weakNetwork: 'M3 9.5a13 13 0 0 1 18 0M6.2 13a8.4 8.4 0 0 1 11.6 0M12 16v2M12 20.5h.01',
  manage: 'M4 4h6.5v6.5H4zM13.5 4H20v6.5h-6.5zM4 13.5h6.5V20H4zM16.7 13.5V20M13.5 16.7H20',
} as const
