export const ReportTargetType = {
  dynamicPost: 'DYNAMIC_POST',
  user: 'USER',
  userSpace: 'USER_SPACE',
} as const
export type ReportTargetType = keyof typeof ReportTargetType

/** Where the user was when they found it. */
export const ReportScene = { dynamicDetail: 'DYNAMIC_DETAIL', userSpace: 'USER_SPACE' } as const
export type ReportScene = keyof typeof ReportScene

/** What "/report" is about. */
export interface ReportRouteArgs {
  readonly targetType: ReportTargetType
  /** The post's or the user's id. */
  readonly targetId: string
  readonly scene: ReportScene
}
