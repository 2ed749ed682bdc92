/*
 * Ties a VapTexturePlayback to a div: it is made once with the first inputs, told the size of the
 * div, given the newest inputs after each render and closed on unmount.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import {
  type VapPlaybackInputs,
  VapTexturePlayback,
} from '../../../service/media/effects/vap_texture_playback'
import css from './effect.module.css'

export interface VapTexturePlayerProps extends VapPlaybackInputs {
  readonly dataKey?: string
}

/** Plays one video with transparency in the room that it is given. */
export function VapTexturePlayer({ dataKey, ...inputs }: VapTexturePlayerProps) {
  const box = useRef<HTMLDivElement>(null)
  const [playback] = useState(() => new VapTexturePlayback(inputs))
  const { texture } = playback
  useLayoutEffect(() => {
    // The observer also reports once when it starts to observe, so the first size arrives without
    // a resize. That size is in CSS pixels, hence the pixel ratio beside it.
    const size = new ResizeObserver(([entry]) => {
      if (entry) playback.layOut(entry.contentRect, devicePixelRatio)
    })
    if (box.current) size.observe(box.current)
    return () => {
      size.disconnect()
      playback.close()
    }
  }, [playback])
  useLayoutEffect(() => playback.update(inputs))
  useLayoutEffect(() => (box.current ? texture?.show(box.current) : undefined), [texture])
  return <div ref={box} class={css.effect} data-key={dataKey} />
}
