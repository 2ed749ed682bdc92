/*
 * Ties an SvgaPlayback to a div: it is made once, opened on mount, given the newest inputs after
 * each render and closed on unmount. Effects run in the order written, so on mount open comes
 * before update.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { SvgaPlayback, type SvgaPlaybackInputs } from '../../../service/media/effects/svga_playback'
import css from './effect.module.css'

export interface SvgaEffectPlayerProps extends SvgaPlaybackInputs {
  readonly dataKey?: string
}

/** Plays one SVGA animation in the room that it is given. */
export function SvgaEffectPlayer({ dataKey, ...inputs }: SvgaEffectPlayerProps) {
  const box = useRef<HTMLDivElement>(null)
  const [playback] = useState(() => new SvgaPlayback(inputs))
  const { animation } = playback
  useLayoutEffect(() => {
    playback.open()
    return () => playback.close()
  }, [playback])
  useLayoutEffect(() => playback.update(inputs))
  // Whatever show returns becomes the cleanup, which runs before another animation is shown and on
  // unmount.
  useLayoutEffect(() => (box.current ? animation?.show(box.current) : undefined), [animation])
  return <div ref={box} class={css.effect} data-key={dataKey} />
}
