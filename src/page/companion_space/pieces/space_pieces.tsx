import type { ComponentChildren } from 'preact'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import css from './space_pieces.module.css'

/** What the parts of a space have in common. */

interface SpaceAssetProps {
  /** A file in assets/companion/space. */
  readonly name: string
  readonly width: number
  readonly height?: number
}

export const SpaceAsset = ({ name, width, height = width }: SpaceAssetProps) => (
  <LoadAssetImage url={`assets/companion/space/${name}`} width={width} height={height} fit="contain" />
)

export const CompanionSpaceBackButton = ({ onTap }: { readonly onTap: () => void }) => (
  <button
    type="button"
    class={css.round}
    data-ink=""
    data-key="companion_space_back"
    aria-label="返回"
    onClick={() => onTap()}
  >
    <SpaceAsset name="figma_back_button.png" width={36} />
  </button>
)

export const SpaceCard = ({ children }: { readonly children: ComponentChildren }) => (
  <section class={css.card}>{children}</section>
)

export const CompanionSpaceIconTitle = ({ children }: { readonly children: ComponentChildren }) => (
  <h2 class={css.iconTitle}>
    <SpaceAsset name="figma_file_badge_icon.webp" width={16} />
    {children}
  </h2>
)

interface CompanionSpaceVoicePillProps {
  readonly text: string
  /** The wave beside the text moves. */
  readonly isPlaying: boolean
  readonly onTap: () => void
}

export const CompanionSpaceVoicePill = ({ text, isPlaying, onTap }: CompanionSpaceVoicePillProps) => (
  <button
    type="button"
    class={css.voice}
    data-ink=""
    data-key="companion_space_voice_pill"
    data-playing={isPlaying || undefined}
    aria-label="播放语音介绍"
    onClick={() => onTap()}
  >
    <SpaceAsset name="figma_voice_play_icon.png" width={20} />
    <span class={css.wave}>
      <SpaceAsset name="figma_voice_wave_icon.png" width={42} height={14} />
    </span>
    <span class={css.voiceText}>{text}</span>
  </button>
)
