import { useLayoutEffect, useRef } from 'preact/hooks'
import type { CallSession } from '../../manager/call/call_session'
import { DecoratedAvatar } from '../common/avatar/decorated_avatar'
import css from './call_pictures.module.css'

/** Both people's pictures: one fills the page, a tap on the small one changes their places. */
export const CallPictures = ({ call }: { readonly call: CallSession }) => (
  <>
    <CallPicture call={call} isSelf={false} />
    <CallPicture call={call} isSelf />
  </>
)

interface PeerAvatarProps {
  readonly call: CallSession
  readonly size: number
  readonly dataKey?: string
}

/** The other person's avatar; blank until it is known who they are. */
export const PeerAvatar = ({ call, ...props }: PeerAvatarProps) => (
  <DecoratedAvatar
    {...props}
    avatarUrl={call.peerProfile?.avatar}
    name={call.displayName}
    initialTextColor={call.peerProfile ? undefined : 'transparent'}
  />
)

/** One person's picture. Large or small, it keeps its element, so that the video never stops. */
function CallPicture({ call, isSelf }: { readonly call: CallSession; readonly isSelf: boolean }) {
  const { media } = call
  const video = useRef<HTMLVideoElement>(null)
  useLayoutEffect(() => (video.current ? media.showVideo(isSelf, video.current) : undefined), [media, isSelf])
  const isLarge = media.isPeerOnPrimaryStage !== isSelf
  const stage = isLarge ? 'primary' : 'secondary'
  const size = isLarge ? 182 : 72
  const isOn = isSelf ? media.isCameraEnabled : media.isRemoteCameraEnabled
  return (
    <div class={css.picture} data-stage={stage}>
      <video ref={video} data-key={`call_session_${stage}_video`} hidden={!isOn} />
      {!isOn && (
        <div class={css.placeholder} data-key={`call_session_${stage}_placeholder`}>
          {isSelf ? <DecoratedAvatar size={size} name="我" /> : <PeerAvatar call={call} size={size} />}
        </div>
      )}
      {!isLarge && (
        <button
          type="button"
          class={css.swap}
          data-key="call_session_secondary_stage"
          aria-label="切换画面"
          onClick={() => media.swapVideoUsers()}
        />
      )}
    </div>
  )
}
