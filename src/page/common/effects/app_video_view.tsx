import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { AppVideoPlayerRenderPolicy } from '../../../service/media/video/app_video_player_engine'
import type { AppVideoPlayerSession } from '../../../service/media/video/app_video_player_session'
import css from './effect.module.css'

const renderPolicy = new AppVideoPlayerRenderPolicy()

/** Shows a session's video, whole and centred, in the room that it is given. The key marks the picture itself. */
export function AppVideoView(props: { readonly session: AppVideoPlayerSession; readonly dataKey?: string }) {
  const { controller, state } = props.session
  const box = useRef<HTMLDivElement>(null)
  // A view of the platform's own shows a seam at its edges, so it is drawn past them.
  const overdraw = useMemo(() => (renderPolicy.resolveViewType() === 'platformView' ? 1 : 0), [controller])
  useLayoutEffect(() => (box.current ? controller?.show(box.current) : undefined), [controller])
  if (!controller) return null
  return (
    <div class={css.videoRoom}>
      <div
        ref={box}
        class={css.video}
        data-key={props.dataKey}
        style={{ '--ratio': state.aspectRatio, '--overdraw': `${overdraw}px` }}
      />
    </div>
  )
}
