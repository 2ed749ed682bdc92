/** The boards, by what they rank, as the back end names them. */
export const LeaderboardCategoryType = {
  order: 'ORDER',
  newbie: 'NEWBIE',
  wealth: 'WEALTH',
  charm: 'CHARM',
  contribution: 'CONTRIBUTION',
} as const
export type LeaderboardCategoryType = keyof typeof LeaderboardCategoryType

/** A board's first and second period. */
export type LeaderboardPeriod = 'daily' | 'weekly'
