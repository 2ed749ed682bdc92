import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { ProfileMenuGroup } from '../../../logic/home/mine/profile_menus'
import css from './profile_menu_card.module.css'

interface ProfileMenuCardProps {
  readonly group: ProfileMenuGroup
  readonly isCompanion: boolean
}

/** Each row leads somewhere. */
export const ProfileMenuCard = ({ group, isCompanion }: ProfileMenuCardProps) => (
  <nav class={css.card} data-compact={isCompanion || group.isCompact || undefined} data-key={group.key}>
    {group.items.map(({ title, icon, trailingText, color, open }) => (
      <button
        key={title}
        type="button"
        class={css.row}
        data-ink=""
        data-key={`profile_${group.key === 'profile_stats_card' ? 'stat' : 'menu'}_${title}`}
        onClick={() => void open()}
      >
        <LoadImage
          url={`assets/home/profile/${isCompanion ? `companion_${icon}.svg` : `${icon}.webp`}`}
          width={26}
          height={26}
          dataKey={`profile_icon_${icon}`}
        />
        <span class={css.title}>{title}</span>
        {trailingText && (
          <span class={css.trailing} style={{ color }}>
            {trailingText}
          </span>
        )}
        <LoadImage
          url="assets/home/profile/chevron.png"
          width={20}
          height={20}
          dataKey={isCompanion ? 'profile_companion_chevron' : undefined}
        />
      </button>
    ))}
  </nav>
)
