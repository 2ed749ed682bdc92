import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { ChatScope } from '../../../logic/chat/chat_detail'
import { ChatVoiceRecording } from '../../../logic/chat/chat_voice_recording'
import type { VoiceRecordingParts } from '../../../logic/common/voice/voice_recording'
import { formatCallDuration } from '../../../model/im/im_call_message_content'
import type { ProfileVoiceRecordResult } from '../../../service/media/voice/profile_voice_media_service'
import ring from '../../common/voice/microphone_ring.module.css'
import { ChatIcon } from '../chat_icon'
import css from './chat_voice_input_sheet.module.css'

/** Gives the recording that the user sends; nothing when they leave it at that. */
export const showChatVoiceInputSheet = (chat: ChatVoiceInputSheetProps['chat'], parts: VoiceRecordingParts) =>
  XDialog.showBottomSheet<ProfileVoiceRecordResult>({
    barrierLabel: '语音消息录制',
    builder: (route) => <ChatVoiceInputSheet chat={chat} route={route} parts={parts} />,
  })

interface ChatVoiceInputSheetProps {
  readonly chat: Pick<ChatScope, 'sendUnavailableReason'>
  readonly route: Route
  readonly parts: VoiceRecordingParts
}

function ChatVoiceInputSheet({ chat, route, parts }: ChatVoiceInputSheetProps) {
  const [recording] = useState(() => route.own(new ChatVoiceRecording({ ...parts, route })))
  const { draft, isBusy, isRecording } = recording
  return (
    <XBottomDialogSheet title="语音消息" surfaceKey="chat_voice_sheet">
      <div class={css.card}>
        <span class={`${css.sign} ${isRecording ? ring.ring : ''}`}>
          <ChatIcon name={isRecording ? 'microphone' : 'wave'} size={32} />
        </span>
        <time class={css.duration} data-key="chat_voice_duration">
          {formatCallDuration(Math.floor(recording.durationMs / 1000))}
        </time>
        <p class={css.hint}>
          {isRecording
            ? '正在录制，点击完成后可发送'
            : draft
              ? '录制完成，可重新录制或发送'
              : '点击开始录音，再次点击完成录音'}
        </p>
      </div>
      <div class={css.buttons}>
        <XButton
          variant="dialogSecondary"
          height={44}
          backgroundColor="#e8f8ee"
          textStyle={{ color: '#17a552' }}
          text={isRecording ? '完成录音' : draft ? '重新录制' : '开始录音'}
          disabled={isBusy}
          dataKey="chat_voice_record_button"
          onPressed={() => void recording.toggle()}
        />
        <XButton
          variant="primaryGradient"
          height={44}
          text="发送"
          disabled={!draft || isBusy || isRecording}
          dataKey="chat_voice_send_button"
          onPressed={() => {
            const taken = recording.take(chat.sendUnavailableReason)
            if (taken) route.close(taken)
          }}
        />
      </div>
    </XBottomDialogSheet>
  )
}
