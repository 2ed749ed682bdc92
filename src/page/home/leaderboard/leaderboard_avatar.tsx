/*
 * Hands a ranked person's picture, frame and colour to the common avatar, with white as the text
 * colour on top of their own colour.
 */
import type { LeaderboardPerson } from '../../../model/home/leaderboard_models'
import { AdaptiveDecoratedAvatar } from '../../common/avatar/adaptive_decorated_avatar'

/**
 * The caller picks the size; the rows of a board use 40.
 */
interface LeaderboardAvatarProps {
  readonly person: LeaderboardPerson
  readonly size: number
}

/** Who has no picture is known by their colour. */
export const LeaderboardAvatar = ({ person, size }: LeaderboardAvatarProps) => (
  <AdaptiveDecoratedAvatar
    scene="listLarge"
    size={size}
    avatarUrl={person.avatarUrl}
    name={person.name}
    avatarFrameUrl={person.avatarFrameUrl}
    frameSnapshot={person.avatarFrameSnapshot}
    initialBackgroundColor={person.avatarColor}
    initialTextColor="#fff"
  />
)
