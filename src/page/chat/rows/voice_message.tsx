import type { MessageProps } from './chat_message_bubble'
import css from './voice_message.module.css'

const bars = [0, 1, 2, 3, 4]

export function VoiceMessage({ chat, message }: MessageProps) {
  const { stableKey, voiceDurationSeconds: seconds = 0 } = message
  const isPlaying = chat.voice.isPlaying(stableKey)
  return (
    <button
      type="button"
      class={css.voice}
      aria-label={isPlaying ? '停止播放语音消息' : '播放语音消息'}
      data-key={`chat_message_voice_tap_${stableKey}`}
      onClick={() => void chat.voice.toggle(message)}
    >
      <span
        class={css.wave}
        data-playing={isPlaying || undefined}
        data-key={`chat_message_voice_wave_${isPlaying ? 'active' : 'idle'}_${stableKey}`}
      >
        {bars.map((bar) => (
          <i key={bar} />
        ))}
      </span>
      <span data-key={`chat_message_voice_duration_${stableKey}`}>
        {seconds < 1 ? '语音' : `${seconds}"`}
      </span>
    </button>
  )
}
