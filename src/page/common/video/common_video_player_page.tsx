/*
 * Shows one video with its cover, its title and a close button. What stands on the surface follows
 * from the session's state: the video view once it is ready, and in front of it a loading ring, an
 * error with a retry button, or a play button. A tap on the content toggles playback, so the
 * buttons within it keep their clicks to themselves. Without a session a short text takes the
 * surface's place, and the header stays.
 */
import type { ComponentChild } from 'preact'
import { definePage } from '../../../lib_base/routers/page_entry'
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { VideoPlayerLogic } from '../../../logic/common/video_player_logic'
import type { AppVideoPlayerSession } from '../../../service/media/video/app_video_player_session'
import { CommonOverlayCloseButton } from '../buttons/common_overlay_close_button'
import { AppVideoView } from '../effects/app_video_view'
import css from './common_video_player_page.module.css'

export const commonVideoPlayerPage = definePage({
  create: (route) => new VideoPlayerLogic(route),
  // Once `isClosing` is set, the page's element stays but everything in it is unmounted, the video
  // view and the header included.
  view: ({ logic }) => (
    <main class={css.page}>
      {!logic.isClosing && (
        <>
          {logic.session ? (
            <Surface logic={logic} session={logic.session} />
          ) : (
            <p class={css.empty} data-key="common_video_player_empty_text">
              暂无可播放视频
            </p>
          )}
          <header class={css.top}>
            <CommonOverlayCloseButton dataKey="common_video_player_close_button" onTap={logic.leave} />
            <h1 class={css.title} data-key="common_video_player_title">
              {logic.title}
            </h1>
          </header>
        </>
      )}
    </main>
  ),
})

interface SurfaceProps {
  readonly logic: VideoPlayerLogic
  /**
   * The same as `logic.session`, passed by itself because the page has already checked that it
   * exists.
   */
  readonly session: AppVideoPlayerSession
}

/**
 * The cover stays mounted under the video view and isn't replaced by it. `--video-ratio` is left
 * unset until the session is ready, so until then the stylesheet has only `--ratio` from the logic
 * to work with.
 */
const Surface = ({ logic, session }: SurfaceProps) => (
  <div class={css.content} onClick={() => logic.toggle()}>
    <div
      class={css.surface}
      data-key="common_video_player_surface"
      style={{
        '--ratio': logic.aspectRatio,
        '--video-ratio': session.state.isReady ? session.state.aspectRatio : undefined,
      }}
    >
      <Cover logic={logic} />
      {session.state.isReady && <AppVideoView session={session} dataKey="common_video_player_view" />}
      <Foreground logic={logic} session={session} />
    </div>
  </div>
)

/**
 * A missing source and one that fails to load end alike, each with its own icon.
 */
function Cover({ logic }: { logic: VideoPlayerLogic }) {
  const source = logic.args.coverImage?.imageSource
  const state = logic.session?.state
  // Without a cover an icon stands there, unless the loading ring or the error does.
  const inItsPlace = (path: string) => (state?.isLoading || state?.hasError ? null : <Icon path={path} />)
  if (!source) return inItsPlace('M4 7h10v10H4ZM14 11l6-3v8l-6-3')
  return (
    <SourceImage
      source={source}
      class={css.cover}
      width="100%"
      height="100%"
      fit="contain"
      fadeInMs={0}
      errorBuilder={() => inItsPlace('M4 5h16v14H4Zm0 11 5-5 4 4m1-1 2-2 4 4')}
    />
  )
}

const Icon = ({ path }: { path: string }) => (
  <svg class={css.icon} width="40" height="40" viewBox="0 0 24 24" aria-hidden="true">
    <path d={path} />
  </svg>
)

/**
 * The order of the checks decides what wins: loading goes before an error, and an error before the
 * play button.
 */
function Foreground({ logic, session }: SurfaceProps): ComponentChild {
  const { state } = session
  if (state.isLoading)
    return (
      <div class={css.foreground} data-key="common_video_player_loading">
        <Spinner size={32} stroke={2.2} />
      </div>
    )
  if (state.hasError)
    return (
      <div class={css.foreground}>
        <Icon path="M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18Zm0 4.5v6m0 3v.01" />
        <p data-key="common_video_player_error_text">{state.errorMessage}</p>
        <button
          type="button"
          class={css.retry}
          data-key="common_video_player_retry_button"
          data-ink=""
          onClick={only(logic.retry)}
        >
          重试
        </button>
      </div>
    )
  // With nothing in front while it plays, a tap falls to the content, whose `toggle` handles it.
  if (state.isPlaying) return null
  return (
    <div class={css.foreground}>
      <button
        type="button"
        class={css.play}
        data-key="common_video_player_center_play_button"
        aria-label="播放"
        onClick={only(logic.play)}
      >
        <svg width="36" height="36" viewBox="0 0 36 36" fill="currentColor" aria-hidden="true">
          <path d="M12 8.5c0-1.2 1.3-1.9 2.3-1.3l14.2 9.5a1.6 1.6 0 0 1 0 2.6l-14.2 9.5c-1 .6-2.3-.1-2.3-1.3Z" />
        </svg>
      </button>
    </div>
  )
}

/** The button's own action, without that of the surface under it. */
const only = (run: () => void) => (event: Event) => {
  // Without this the click would bubble up to the content, and `toggle` would run right after
  // `play` or `retry` for the same tap.
  event.stopPropagation()
  // Called without an object, so the methods passed in must not depend on how they are called for
  // their `this`.
  run()
}
