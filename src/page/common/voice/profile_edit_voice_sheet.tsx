/*
 * A bottom sheet for recording a voice clip, listening to it, deleting it and confirming it. The
 * logic holds the clip and the state of recording and playback, and the view only reads them and
 * passes gestures on. One round button has two jobs: without a clip, holding it records until it
 * is let go; with one, a click starts or stops playback.
 */
import { useRef, useState } from 'preact/hooks'
import { HeldPress } from '../../../lib_base/comm/held_press'
import { definePage } from '../../../lib_base/routers/page_entry'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { ProfileVoiceSheetLogic } from '../../../logic/common/voice/profile_voice_sheet_logic'
import { binPath, LineIcon, microphonePath } from '../icons/line_icon'
import ring from './microphone_ring.module.css'
import css from './profile_edit_voice_sheet.module.css'

/** Its arguments and result stand with its name, "/common/profile-voice". */
export const profileEditVoiceSheet = definePage({
  create: (route) => new ProfileVoiceSheetLogic(route),
  view: ProfileEditVoiceSheet,
})

const holdMs = 300

/**
 * Drawn in a view box of 24 by 24. The names are the values that `sign` takes in `RecordButton`.
 */
const signs = { stop: 'M7 7h10v10H7z', pause: 'M8 6v12M16 6v12', play: 'M8.5 5.5v13L18.5 12z' }

function ProfileEditVoiceSheet({ logic }: { readonly logic: ProfileVoiceSheetLogic }) {
  // The delete button needs a clip and no running recording, so a clip can't be removed from here
  // while one is being made.
  const { draft, isRecording } = logic
  return (
    <XBottomDialogSheet
      surfaceKey="profile_edit_voice_sheet"
      headerPadding={{ left: 16, top: 18, right: 16 }}
      header={<Header logic={logic} />}
    >
      <div class={css.divider} />
      <div class={css.content}>
        <p class={css.seconds}>
          <b data-key="profile_edit_voice_seconds">{logic.displaySeconds}</b>
          <span>秒</span>
        </p>
        <RecordButton logic={logic} />
        <p class={css.description} data-key="profile_edit_voice_description">
          {logic.description}
        </p>
        <div class={css.below}>
          {logic.isProbing && <Spinner size={18} stroke={2} />}
          {draft && !isRecording && (
            <button
              type="button"
              class={css.remove}
              data-ink=""
              data-key="profile_edit_voice_delete_button"
              onClick={() => void logic.remove()}
            >
              <LineIcon path={binPath} size={16} />
              删除重录
            </button>
          )}
        </div>
      </div>
    </XBottomDialogSheet>
  )
}

const Header = ({ logic }: { readonly logic: ProfileVoiceSheetLogic }) => (
  <div class={css.header}>
    <XButton
      variant="custom"
      class={css.cancel}
      text="取消"
      dataKey="profile_edit_voice_cancel_button"
      onPressed={logic.cancel}
    />
    <h2 class={css.title}>语音介绍</h2>
    <XButton
      variant="primaryGradient"
      class={css.confirm}
      text="确定"
      disabled={!logic.canConfirm}
      dataKey="profile_edit_voice_confirm_button"
      onPressed={logic.confirm}
    />
  </div>
)

/** Records while it is held; with a clip it plays that. */
function RecordButton({ logic }: { readonly logic: ProfileVoiceSheetLogic }) {
  // Kept for the button's whole life, since the button can render again in the middle of a press,
  // and the end must reach the same object as the beginning.
  const [press] = useState(() => new HeldPress())
  const isForRecording = useRef(false)
  const { draft, isPlaying, isRecording } = logic
  // Recording goes before playback. With neither a clip nor a recording this says 'play', but then
  // the microphone is drawn and the value goes unused.
  const sign = isRecording ? 'stop' : isPlaying ? 'pause' : 'play'
  return (
    <button
      type="button"
      class={`${css.record} ${isRecording ? ring.ring : ''}`}
      data-key="profile_edit_voice_record_button"
      data-on={isRecording || undefined}
      aria-label={isRecording ? '松开结束录制' : !draft ? '长按录音' : isPlaying ? '停止播放' : '播放'}
      onPointerDown={(event) => {
        // Settled when the finger goes down, because the click comes after it lifts, and by then
        // the recording may have produced a clip. Pressed without a clip it is true and the click
        // does nothing; pressed with one it is false and the click toggles playback.
        isForRecording.current = !draft
        if (draft) return
        // Keeps the pointer's events coming here when it slides off the button, and makes sure
        // that `onLostPointerCapture` follows, which is where the recording ends.
        event.currentTarget.setPointerCapture(event.pointerId)
        press.begin(event, holdMs, () => void logic.hold())
      }}
      onPointerMove={(event) => press.move(event)}
      // Comes after the finger is lifted, and also when the system takes the touch away.
      onLostPointerCapture={() => {
        press.end()
        // Also reached when the press was too short for `hold` to have been called, so it must
        // cope with there being no recording.
        logic.letGo()
      }}
      onContextMenu={(event) => event.preventDefault()}
      // A clip that is full while the finger still rests isn't played when it lifts.
      onClick={() => !isForRecording.current && void logic.togglePlayback()}
    >
      {draft || isRecording ? (
        <svg width="40" height="40" viewBox="0 0 24 24" class={css.sign} aria-hidden="true">
          <path d={signs[sign]} />
        </svg>
      ) : (
        <LineIcon path={microphonePath} size={42} />
      )}
    </button>
  )
}
