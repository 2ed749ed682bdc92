import { useEffect, useState } from 'preact/hooks'
import { cssColor } from '../../../lib_base/util/css_color'
import type { LiveRoomEffectResource } from '../../../model/media/live_room_effect'
import { EffectResourcePlayer, type EffectResourcePlayerOptions } from '../effects/effect_resource_player'
import css from './live_room_entry_banner_view.module.css'
import { LiveRoomEntryWelcomeText } from './live_room_entry_welcome_text'

interface LiveRoomEntryBannerViewProps {
  readonly resource: LiveRoomEffectResource
  /** Written on the banner. */
  readonly title: string
  /** Hex digits, opacity first, with or without a sign before them. */
  readonly textColor: string
  /** Lets a title that is too long run past once. */
  readonly enableMarquee?: boolean
  readonly playerOptions: EffectResourcePlayerOptions
  /** The width of a banner that doesn't know its own. */
  readonly preferredWidth?: number
  /** A length of CSS. Clear of the screen's edges when left out. */
  readonly maxWidth?: string
  readonly titleKey?: string
  readonly marqueeKey?: string
}

/** The banner of somebody who enters a voice room. */
export function LiveRoomEntryBannerView(props: LiveRoomEntryBannerViewProps) {
  const { resource, title, playerOptions, preferredWidth = 312, maxWidth = '100% - 48px' } = props
  // The title waits for the banner that it is written on, but not for ever.
  const [isLegible, setLegible] = useState(!resource.isValid)
  useEffect(() => {
    const timer = setTimeout(() => setLegible(true), playerOptions.prepareTimeoutMs)
    return () => clearTimeout(timer)
  }, [])
  return (
    <div class={css.banner} style={{ width: `min(${resource.width || preferredWidth}px, ${maxWidth})` }}>
      {resource.isValid ? (
        <EffectResourcePlayer
          resource={resource}
          options={playerOptions}
          muted
          onShown={() => setLegible(true)}
        />
      ) : (
        <div class={css.placeholder} />
      )}
      {isLegible && title.trim() !== '' && (
        <div class={css.title} style={{ color: resolveTextColor(props.textColor) }}>
          <LiveRoomEntryWelcomeText
            key={title}
            text={title.trim()}
            enableMarquee={props.enableMarquee}
            textKey={props.titleKey ?? 'live_room_entry_effect_welcome_text'}
            marqueeKey={props.marqueeKey ?? 'live_room_entry_effect_welcome_marquee'}
          />
        </div>
      )}
    </div>
  )
}

/** "#fc0", "0xffcc00" and "FFFFCC00" are the same. */
export function resolveTextColor(text: string): string {
  const digits = text.trim().replace(/^(#|0x)/i, '')
  return cssColor(digits.length <= 4 ? digits.replace(/./g, '$&$&') : digits) ?? '#fff7d6'
}
