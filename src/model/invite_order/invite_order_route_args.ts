/** What "/invite-order/create" begins with. */
export interface InviteOrderRouteArgs {
  readonly initialSkillId?: string
  readonly initialLevelOneId?: string
  readonly initialLevelTwoId?: string
  /** Where it was opened from, for the statistics. */
  readonly source: string
}
