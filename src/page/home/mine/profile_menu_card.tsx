/*
 * Renders one group of profile entries as a settings card with a tile for each item, choosing
 * pictures and corner radius by panel.
 */
import type { ProfileMenuGroup } from '../../../logic/home/mine/profile_menus'
import { SettingsActionTile, SettingsCardGroup } from '../../common/menu/settings_action_tile'

interface ProfileMenuCardProps {
  readonly group: ProfileMenuGroup
  readonly isCompanion: boolean
}

/** The companion's pictures whose names differ from those of the icons. */
const companionPictures: Readonly<Record<string, string | undefined>> = {
  recentOrder: 'order',
  companionVerify: 'real_name',
  companionOrder: 'order',
  companionGift: 'gift',
  voiceRoom: 'voice_room',
}

/**
 * In the companion panel a listed name is replaced and an unlisted one is used as it is:
 * 'companionGift' gives companion_gift.svg, 'wallet' would give companion_wallet.svg. The player
 * panel skips the table, so 'wallet' gives wallet.webp.
 */
const pictureOf = (icon: string, isCompanion: boolean): string =>
  isCompanion ? `companion_${companionPictures[icon] ?? icon}.svg` : `${icon}.webp`

/**
 * An item's title is both its list key and part of its data-key, so titles must differ within a
 * group.
 */
export const ProfileMenuCard = ({ group, isCompanion }: ProfileMenuCardProps) => (
  <SettingsCardGroup dataKey={group.key} borderRadius={isCompanion || group.isCompact ? 10 : 20}>
    {group.items.map(({ title, icon, trailingText, color, open }) => (
      <SettingsActionTile
        key={title}
        dataKey={`profile_${group.key === 'profile_stats_card' ? 'stat' : 'menu'}_${title}`}
        icon={`assets/home/profile/${pictureOf(icon, isCompanion)}`}
        iconKey={`profile_icon_${icon}`}
        title={title}
        trailingText={trailingText}
        trailingColor={color}
        trailingSize={14}
        trailingIcon="assets/home/profile/chevron.png"
        trailingIconKey={isCompanion ? 'profile_companion_chevron' : undefined}
        onTap={open}
      />
    ))}
  </SettingsCardGroup>
)
