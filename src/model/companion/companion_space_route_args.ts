/** The tabs of a person's page. */
export const CompanionSpaceTab = { profile: 'PROFILE', dynamics: 'DYNAMICS', skill: 'SKILL' } as const
export type CompanionSpaceTab = keyof typeof CompanionSpaceTab

/** What "/companion/space" opens: a person's page, and what to show there first. */
export interface CompanionSpaceRouteArgs {
  readonly userId: string
  readonly initialTab?: CompanionSpaceTab
  readonly initialCompanionSkillId?: string
  readonly initialServiceItemId?: string
  readonly initialDynamicId?: string
  /** The user looks at their own page. */
  readonly selfView?: boolean
}
