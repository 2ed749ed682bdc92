import { asMap, readMember, readText, readTruth, yesNoTruth } from '../../lib_base/util/record_reader'

/** The tabs of a person's page. */
export const CompanionSpaceTab = { profile: 'PROFILE', dynamics: 'DYNAMICS', skill: 'SKILL' } as const
export type CompanionSpaceTab = keyof typeof CompanionSpaceTab

/** What "/companion/space" opens: a person's page, and what to show there first. */
export interface CompanionSpaceRouteArgs {
  readonly userId: string
  /** The profile when left out. */
  readonly initialTab?: CompanionSpaceTab
  readonly initialCompanionSkillId?: string
  readonly initialServiceItemId?: string
  readonly initialDynamicId?: string
  /** The user looks at their own page. */
  readonly selfView?: boolean
}

export const CompanionSpaceRouteArgs = {
  /** Nothing without a user. */
  tryParse(args: unknown): CompanionSpaceRouteArgs | undefined {
    const map = asMap(args)
    const userId = readText(map.userId)
    if (userId === '') return undefined
    return {
      userId,
      initialTab:
        map.initialTab === undefined
          ? undefined
          : readMember(map.initialTab, CompanionSpaceTab, 'profile', { byName: true }),
      initialCompanionSkillId: readText(map.initialCompanionSkillId),
      initialServiceItemId: readText(map.initialServiceItemId),
      initialDynamicId: readText(map.initialDynamicId),
      selfView: readTruth(map.selfView, false, yesNoTruth),
    }
  },

  /** One's own page has two controllers: as one sees it oneself, and as others do. */
  controllerTag: ({ userId, selfView }: CompanionSpaceRouteArgs): string =>
    `companion_space:${selfView ? 'self' : 'peer'}:${userId.trim()}`,
}
