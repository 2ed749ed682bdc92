import { asMap, readMember } from '../../lib_base/util/record_reader'

/** Whom the user has looked at, and who has looked at the user. */
export const VisitRecordTab = { viewed: 'VIEWED', visitors: 'VISITORS' } as const
export type VisitRecordTab = keyof typeof VisitRecordTab

/** What "/social/visit-records" shows first. */
export interface VisitRecordRouteArgs {
  readonly initialTab: VisitRecordTab
}

export const VisitRecordRouteArgs = {
  tryParse: (args: unknown): VisitRecordRouteArgs => ({
    initialTab: readMember(asMap(args).initialTab, VisitRecordTab, 'viewed', { byName: true }),
  }),
}
