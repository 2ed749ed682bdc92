/*
 * Draws one card from ready-made self-rank data: label, avatar, name and distance text.
 */
import type { LeaderboardSelfRank } from '../../../model/home/leaderboard_models'
import { LeaderboardAvatar } from './leaderboard_avatar'
import css from './leaderboard_self_rank_card.module.css'

interface LeaderboardSelfRankCardProps {
  /**
   * A rankLabel longer than three characters sets data-long: '100' leaves the attribute off,
   * '1000' sets it.
   */
  readonly selfRank: LeaderboardSelfRank
  /**
   * Makes the data-key from a part name such as 'self_rank_card'; the caller decides its form.
   */
  readonly keyOf: (name: string) => string
}

/** Where the user stands, on the list or not. */
export const LeaderboardSelfRankCard = ({ selfRank, keyOf }: LeaderboardSelfRankCardProps) => (
  <aside class={css.card} data-key={keyOf('self_rank_card')}>
    <span
      class={css.label}
      data-long={selfRank.rankLabel.length > 3 || undefined}
      data-key={keyOf('self_rank_label')}
    >
      {selfRank.rankLabel}
    </span>
    <span data-key={keyOf('self_rank_avatar')}>
      <LeaderboardAvatar person={selfRank} size={50} />
    </span>
    <span class={css.words}>
      <b>{selfRank.name}</b>
      <small data-key={keyOf('self_rank_distance')}>{selfRank.distanceText}</small>
    </span>
  </aside>
)
