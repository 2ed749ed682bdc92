/*
 * Draws one row of a board: rank, avatar, name and one figure. Ordinary boards put the gap text
 * under the name, with a flame for the first place alone, while voice rooms put the score at the
 * end with a flame in every row. The rank comes from the entry and not from its place in the list.
 */
import type { LeaderboardEntry } from '../../../model/home/leaderboard_models'
import { FlameIcon } from '../flame_icon'
import { LeaderboardAvatar } from './leaderboard_avatar'
import css from './leaderboard_entry_tile.module.css'

interface LeaderboardEntryTileProps {
  readonly entry: LeaderboardEntry
  /** A voice room's boards show the score at the end of the row. */
  readonly isRoom: boolean
}

/**
 * The data-keys are made from the rank, so two entries of equal rank would share them.
 */
export const LeaderboardEntryTile = ({ entry, isRoom }: LeaderboardEntryTileProps) => (
  <li class={css.tile}>
    <RankBadge rank={entry.rank} />
    <LeaderboardAvatar person={entry} size={40} />
    <div class={css.words}>
      <b data-key={`leaderboard_entry_name_${entry.rank}`}>{entry.name}</b>
      {!isRoom && (
        <small data-first={entry.rank === 1 || undefined}>
          {entry.rank === 1 && <FlameIcon size={12} />}
          {entry.gapText}
        </small>
      )}
    </div>
    {isRoom && (
      <span class={css.score} data-key={`leaderboard_entry_metric_${entry.rank}`}>
        <FlameIcon size={12} />
        {entry.scoreText}
      </span>
    )}
  </li>
)

/**
 * In order of rank: the medal for rank 1 is at index 0.
 */
const medals = [
  { metal: '#f6b23d', number: '#8b4e21' },
  { metal: '#a7b8d0', number: '#6e7483' },
  { metal: '#e7a37e', number: '#8b4e21' },
]

/** A medal for the first three. */
function RankBadge({ rank }: { readonly rank: number }) {
  // Pads to two digits to keep the column even: 4 becomes 04, 12 stays 12, and 100 keeps its three
  // digits.
  if (rank > 3) return <span class={css.rank}>{String(rank).padStart(2, '0')}</span>
  // A rank below 1 finds no medal and takes the third one's colours, but the number drawn is still
  // the rank itself.
  const { metal, number } = medals[rank - 1] ?? medals[2]!
  return (
    <svg class={css.medal} viewBox="0 -4 30 34" role="img" aria-label={`第${rank}名`}>
      <path d="M9-4h5V8l-2.5-3L9 8ZM16-4h5V8l-2.5-3L16 8Z" fill={metal} />
      <rect width="30" height="30" rx="14" fill={metal} />
      <circle cx="15" cy="15" r="11" fill="#fbe6b6" />
      <text x="15" y="20" text-anchor="middle" fill={number}>
        {rank}
      </text>
    </svg>
  )
}
