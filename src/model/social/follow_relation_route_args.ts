import { asMap, readMember } from '../../lib_base/util/record_reader'

/** Whom the user follows, and who follows the user. */
export const FollowRelationTab = { following: 'FOLLOWING', followers: 'FOLLOWERS' } as const
export type FollowRelationTab = keyof typeof FollowRelationTab

/** What "/social/follows" shows first. */
export interface FollowRelationRouteArgs {
  readonly initialTab: FollowRelationTab
}

export const FollowRelationRouteArgs = {
  tryParse: (args: unknown): FollowRelationRouteArgs => ({
    initialTab: readMember(asMap(args).initialTab, FollowRelationTab, 'following', { byName: true }),
  }),
}
