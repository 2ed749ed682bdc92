/*
 * Offers the buttons that fit the phase of a call: refuse and answer while it comes in, otherwise
 * hang up plus switches for the devices. The components keep no call state of their own. They read
 * it from the `CallSession` and its `media`, and each tap goes back to one of those two, whose
 * changed state then decides what is drawn.
 */
import { useSettled } from '../../lib_base/widgets/basic/use_settled'
import type { CallSession } from '../../manager/call/call_session'
import css from './call_controls.module.css'
import { CallIcon, type CallIconName } from './call_icon'

interface CallButtonProps {
  readonly name: string
  readonly label: string
  readonly icon: CallIconName
  /**
   * Marks the buttons that end or take a call; the device switches leave it out.
   */
  readonly look?: 'refuse' | 'take'
  /** For a switch only: whether it is on. */
  readonly isOn?: boolean
  readonly onTap: () => void
}

/**
 * Without `isOn`, `aria-pressed` is left off, so a plain button isn't announced as a toggle.
 * `onTap` is called with no arguments, so methods such as `call.hangUp` never receive the click
 * event.
 */
const CallButton = ({ name, label, icon, look, isOn, onTap }: CallButtonProps) => (
  <button
    type="button"
    class={css.button}
    data-ink=""
    data-look={look}
    data-key={`call_session_control_${name}`}
    aria-label={label}
    aria-pressed={isOn}
    onClick={() => onTap()}
  >
    <CallIcon name={icon} size={28} />
  </button>
)

interface CallSwitchProps {
  readonly name: 'microphone' | 'speaker' | 'camera'
  readonly label: string
  readonly isOn: boolean
  readonly onTap: () => void
}

/**
 * The icon name is put together from the switch name: `camera` turns into `cameraOff` when off.
 * Each switch therefore needs two drawings, and the type of `icon` makes a missing one a compile
 * error.
 */
const CallSwitch = (props: CallSwitchProps) => (
  <CallButton {...props} icon={props.isOn ? props.name : `${props.name}Off`} />
)

/** What the user can do with the call as it stands. */
export const CallControls = ({ call }: { readonly call: CallSession }) =>
  call.phase === 'incoming' ? <IncomingControls call={call} /> : <TalkingControls call={call} />

/**
 * `inert` blocks taps and focus until `useSettled` returns true, so a tap meant for what was on
 * screen a moment ago can't answer or refuse the call. Both buttons use the same phone icon and
 * differ in `look`.
 */
const IncomingControls = ({ call }: { readonly call: CallSession }) => (
  <footer class={css.incoming} inert={!useSettled('a call', 'what the user was doing')}>
    <span class={css.choice}>
      <CallButton name="reject" label="拒绝" icon="phone" look="refuse" onTap={call.hangUp} />
      <span aria-hidden="true">拒绝</span>
    </span>
    <span class={css.choice}>
      <CallButton name="answer" label="接听" icon="phone" look="take" onTap={() => void call.answer()} />
      <span aria-hidden="true">接听</span>
    </span>
  </footer>
)

/**
 * Hanging up is possible in each phase drawn here, also while the call is still being set up. The
 * switches wait for `connected`, and the camera also needs a video call.
 */
function TalkingControls({ call }: { readonly call: CallSession }) {
  const { media, mediaMode } = call
  const isTalking = call.phase === 'connected'
  return (
    <footer class={css.talking}>
      {isTalking && (
        <CallSwitch
          name="microphone"
          label="麦克风"
          isOn={media.isMicrophoneEnabled}
          onTap={media.toggleMicrophone}
        />
      )}
      <CallButton name="hangup" label="挂断" icon="phone" look="refuse" onTap={call.hangUp} />
      {isTalking && (
        <CallSwitch
          name="speaker"
          label="扬声器"
          isOn={media.isSpeakerEnabled}
          onTap={() => void media.toggleSpeaker()}
        />
      )}
      {isTalking && mediaMode === 'video' && (
        <CallSwitch name="camera" label="摄像头" isOn={media.isCameraEnabled} onTap={media.toggleCamera} />
      )}
    </footer>
  )
}
