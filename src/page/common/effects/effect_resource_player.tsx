/*
 * Chooses a player by the effect's format and reports through onShown when there is something to
 * see. EffectResourcePlayer keys the inner Effect by what is played and how, so a change there
 * mounts a new one with fresh state. Inside, Lottie, SVGA and VAP players report errors to fail,
 * which switches to the still picture; an MP4 handles its failure by itself. Users who prefer
 * reduced motion get a still where one can be had.
 */
import type { ComponentChild } from 'preact'
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { type EffectResource, effectFormats } from '../../../model/media/effect_resource'
import { playLottie } from '../../../platform/lottie/play_lottie'
import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import { appVideoPlayerEngine } from '../../../service/media/video/app_video_player_engine'
import { AppVideoView } from './app_video_view'
import css from './effect.module.css'
import { SvgaEffectPlayer } from './svga_effect_player'
import { VapTexturePlayer } from './vap_texture_player'

export interface EffectResourcePlayerOptions {
  /** How long an SVGA animation may take to get ready. */
  readonly prepareTimeoutMs: number
}

export interface EffectResourcePlayerProps {
  readonly resource: EffectResource
  readonly options: EffectResourcePlayerOptions
  /**
   * Only the VAP and MP4 players are given this. It isn't part of the playback key, so changing it
   * doesn't restart the effect; an MP4 uses just the value it was mounted with.
   */
  readonly autoPlay?: boolean
  readonly muted?: boolean
  readonly loop?: boolean
  /** Called once something can be seen; never for a picture that is missing. */
  readonly onShown?: () => void
  readonly dataKey?: string
}

/**
 * Shows any effect, whole and centred, in the room that it is given. It recovers by itself: an animation that fails
 * gives way to the effect's still picture.
 */
export function EffectResourcePlayer({ dataKey, ...props }: EffectResourcePlayerProps) {
  const { resource, muted, loop } = props
  // Another effect, or the same one played otherwise, starts afresh.
  const playback = [resource.url, resource.format, resource.width, resource.height, muted, loop].join('|')
  return (
    <div class={css.effect} data-key={dataKey}>
      <Effect key={playback} {...props} />
    </div>
  )
}

function Effect({
  resource,
  options,
  autoPlay = true,
  muted = false,
  loop = false,
  onShown = nothing,
}: EffectResourcePlayerProps) {
  const [hasFailed, setHasFailed] = useState(false)
  // A ref, because fail must see the new value at once and nothing is drawn from it. Of the
  // players here only the VAP one calls finish.
  const isFinished = useRef(false)
  const finish = () => {
    isFinished.current = true
  }
  // An effect that has played keeps its last frame, whatever its player says later.
  const fail = () => {
    if (isFinished.current) return
    setHasFailed(true)
    onShown()
  }
  // Formats whose player can't tell its first frame count as shown on mounting. The empty list is
  // enough, because another format changes the key and mounts a new Effect.
  useEffect(() => {
    if (!effectFormats[resource.format].tellsFirstFrame) onShown()
  }, [])
  const url = resource.url.trim()
  // This return must stay below the hooks, which have to run in the same order on every render.
  if (url === '') return null
  if (hasFailed) return <StillPicture resource={resource} />
  switch (resource.format) {
    case 'image':
      return <Picture url={url} whenMissing={null} onLoaded={onShown} />
    case 'webp':
    case 'gif':
      // A moving picture can't be held still, but it may come with one that is.
      if (prefersReducedMotion() && pictureOf(resource) !== '')
        return <StillPicture resource={resource} onLoaded={onShown} />
      return <Picture url={url} whenMissing={null} onLoaded={onShown} />
    case 'lottie':
      return <LottieEffect url={url} loop={loop} onError={fail} />
    case 'svga':
      return (
        <SvgaEffectPlayer
          resource={resource}
          playbackId=""
          muted={muted}
          loop={loop}
          prepareTimeoutMs={options.prepareTimeoutMs}
          onReady={nothing}
          onFirstFrame={onShown}
          onError={fail}
        />
      )
    case 'vapMp4':
      return (
        <VapTexturePlayer
          resource={resource}
          playing={autoPlay}
          playbackId=""
          muted={muted}
          loop={loop}
          onReady={nothing}
          onFirstFrame={onShown}
          onCompleted={finish}
          onError={fail}
        />
      )
    case 'mp4':
      return <VideoEffect url={url} autoPlay={autoPlay} muted={muted} loop={loop} />
    // An unknown format has no player to try, so it goes straight to the still picture.
    case 'unknown':
      return <StillPicture resource={resource} />
  }
}

const nothing = () => {}

function LottieEffect(props: { url: string; loop: boolean; onError: () => void }) {
  const { url, loop, onError } = props
  const box = useRef<HTMLDivElement>(null)
  // The box is in the document by the time an effect runs, and what playLottie returns serves as
  // the cleanup. Nothing is listed as a dependency because url and loop are both in the playback
  // key.
  useEffect(() => (box.current ? playLottie(box.current, url, { loop, onError }) : undefined), [])
  return <div ref={box} class={css.effect} />
}

/** A video that fails leaves its place empty. */
function VideoEffect(props: { url: string; autoPlay: boolean; muted: boolean; loop: boolean }) {
  const { url, autoPlay, muted, loop } = props
  // The initializer function runs once per mount, so later renders don't create further sessions.
  const [session] = useState(() =>
    appVideoPlayerEngine.createSession(
      { type: 'network', path: url },
      { muted, loop, playsMutedWhenRefused: true },
    ),
  )
  // Stays true once set, so a video that has failed doesn't come back if the session's state later
  // loses its error.
  const hasFailed = useRef(false)
  const { state } = session
  if (state.hasError) hasFailed.current = true
  useLayoutEffect(() => {
    const isStill = prefersReducedMotion()
    // With reduced motion the video doesn't start but is moved to its middle, as a frame there
    // stands for the whole: 4000 ms gives 2000. The seek waits for initialize, since the duration
    // isn't known before that.
    void session.initialize({ autoPlay: autoPlay && !isStill }).then(() => {
      if (isStill) void session.seekTo(session.state.durationMs / 2)
    })
    return () => void session.dispose()
  }, [session])
  return state.isReady && !hasFailed.current ? <AppVideoView session={session} /> : null
}

/**
 * The fallback image goes before the thumbnail. A blank one counts as missing, so "  " with
 * "a.png" gives "a.png", and two blanks give an empty string.
 */
const pictureOf = ({ fallbackImageUrl, thumbnailUrl }: EffectResource): string =>
  fallbackImageUrl.trim() || thumbnailUrl.trim()

/**
 * Without any address the sparkle is drawn at once and onLoaded isn't called. With one, the
 * sparkle also stands in if the picture can't be loaded.
 */
function StillPicture({ resource, onLoaded }: { resource: EffectResource; onLoaded?: () => void }) {
  const url = pictureOf(resource)
  return url === '' ? <Sparkle /> : <Picture url={url} whenMissing={<Sparkle />} onLoaded={onLoaded} />
}

interface PictureProps {
  readonly url: string
  /**
   * Drawn when loading fails; null leaves the place empty, as for the image, WebP and GIF formats.
   */
  readonly whenMissing: ComponentChild
  readonly onLoaded?: () => void
}

const Picture = ({ url, whenMissing, onLoaded }: PictureProps) => (
  <LoadImage
    url={url}
    width="100%"
    height="100%"
    fit="contain"
    fadeInMs={0}
    onLoaded={onLoaded}
    errorBuilder={() => whenMissing}
  />
)

const Sparkle = () => (
  <div class={css.missing} data-key="effect_missing">
    <svg viewBox="0 0 24 24" width="36" height="36" fill="currentColor" aria-hidden="true">
      <path d="M10 3l1.9 5.1L17 10l-5.1 1.9L10 17l-1.9-5.1L3 10l5.1-1.9zM18.5 13l1 2.5 2.5 1-2.5 1-1 2.5-1-2.5-2.5-1 2.5-1zM18 2l.8 2.2L21 5l-2.2.8L18 8l-.8-2.2L15 5l2.2-.8z" />
    </svg>
  </div>
)
