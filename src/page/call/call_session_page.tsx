/*
 * Lays out a call: a top bar with its status, the people in the middle and the controls at the
 * bottom. The page logic supplies the call and the way back, and every part below receives the
 * same `CallSession` and reads phase, mode and media from it. The middle shows either the two
 * video pictures or one large avatar with name and status, never both.
 */
import { definePage } from '../../lib_base/routers/page_entry'
import { AppSystemUiRegion } from '../../lib_base/widgets/basic/app_system_ui_region'
import { CallSessionLogic } from '../../logic/call/call_session_logic'
import type { CallSession } from '../../manager/call/call_session'
import { callCenterStatusText, callStatusPillText } from '../../manager/call/call_texts'
import { darkIcons } from '../../platform/system_bars/system_bars'
import { CallControls } from './call_controls'
import { CallIcon } from './call_icon'
import { CallPictures, PeerAvatar } from './call_pictures'
import css from './call_session_page.module.css'

export const callSessionPage = definePage({
  create: (route) => new CallSessionLogic(route),
  // Without a call the system bar region stays and its content is empty. `goBack` is taken out of
  // the logic here, so it has to work without its receiver.
  view: ({ logic: { call, goBack } }) => (
    <AppSystemUiRegion style={darkIcons}>
      {call && <CallSessionPage call={call} onMinimize={goBack} />}
    </AppSystemUiRegion>
  ),
})

interface CallProps {
  readonly call: CallSession
}

/**
 * A call that is coming in has no minimize button. An empty span of the same class stands in for a
 * corner button that isn't shown, so the header keeps three children with the pill between the
 * corners.
 */
function CallSessionPage({ call, onMinimize }: CallProps & { readonly onMinimize: () => void }) {
  const isVideo = call.mediaMode === 'video'
  // Both conditions are needed: a video call that still rings shows the avatar, and so does a
  // connected audio call. The button that turns the camera asks in addition for the user's own
  // camera to be on.
  const showsPictures = isVideo && call.phase === 'connected'
  return (
    <main class={css.page} data-mode={call.mediaMode} data-key="call_session_page">
      {showsPictures && <CallPictures call={call} />}
      <div class={css.veil} />
      <header class={css.top}>
        {call.phase === 'incoming' ? (
          <span class={css.corner} />
        ) : (
          <CornerButton name="minimize" label="最小化" onTap={onMinimize} />
        )}
        <StatusPill call={call} />
        {showsPictures && call.media.isCameraEnabled ? (
          <CornerButton name="turn_camera" label="切换镜头" onTap={call.media.turnCamera} />
        ) : (
          <span class={css.corner} />
        )}
      </header>
      {!showsPictures && <Peer call={call} />}
      <CallControls call={call} />
    </main>
  )
}

/**
 * The name is used twice: `minimize` picks the icon and gives the key
 * `call_session_minimize_button`.
 */
interface CornerButtonProps {
  readonly name: 'minimize' | 'turn_camera'
  readonly label: string
  readonly onTap: () => void
}

const CornerButton = ({ name, label, onTap }: CornerButtonProps) => (
  <button
    type="button"
    class={css.corner}
    data-key={`call_session_${name}_button`}
    aria-label={label}
    onClick={() => onTap()}
  >
    <CallIcon name={name} size={18} />
  </button>
)

/** How the call stands. It is a component of its own, so that each second redraws only its running time. */
const StatusPill = ({ call }: CallProps) => (
  <span class={css.pill} data-key="call_session_status_pill">
    {callStatusPillText(call)}
  </span>
)

/**
 * Stands in the middle whenever the pictures don't. `data-waits` is set while the call rings in
 * either direction; `|| undefined` drops the attribute otherwise, as a plain false would be
 * written out as text and still match a selector that tests for its presence. The same goes for
 * `data-unknown`, set until the profile has arrived.
 */
function Peer({ call }: CallProps) {
  const { phase } = call
  return (
    <section class={css.peer}>
      <span class={css.avatar} data-waits={phase === 'outgoing' || phase === 'incoming' || undefined}>
        <PeerAvatar
          call={call}
          size={call.mediaMode === 'video' ? 154 : 170}
          dataKey="call_session_center_avatar"
        />
      </span>
      <h1 class={css.name} data-unknown={!call.peerProfile || undefined} data-key="call_session_title">
        {call.displayName}
      </h1>
      <p class={css.status} data-key="call_session_status_text" role="status">
        {callCenterStatusText(call)}
      </p>
    </section>
  )
}
