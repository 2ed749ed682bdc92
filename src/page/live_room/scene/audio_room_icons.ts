import { microphoneOffPath, microphonePath, speakerOffPath, speakerPath } from '../../common/icons/line_icon'

/** Drawn as lines of 24 by 24 points. */
export const audioRoomIcons = {
  microphone: microphonePath,
  microphoneOff: microphoneOffPath,
  speaker: speakerPath,
  speakerOff: speakerOffPath,
  lock: 'M6.5 11h11v9h-11zM8.5 11V8a3.5 3.5 0 0 1 7 0v3',
  weakNetwork: 'M3 9.5a13 13 0 0 1 18 0M6.2 13a8.4 8.4 0 0 1 11.6 0M12 16v2M12 20.5h.01',
  manage: 'M4 4h6.5v6.5H4zM13.5 4H20v6.5h-6.5zM4 13.5h6.5V20H4zM16.7 13.5V20M13.5 16.7H20',
} as const
