import { jsonRecord, text } from '../../lib_base/util/json_record'
import type { ReportRouteArgs } from './report_route_args'

/** In the order in which they are offered. */
export const ReportReason = {
  falseHarmfulInfo: 'FALSE_HARMFUL_INFO',
  falseProfile: 'FALSE_PROFILE',
  violationOrder: 'VIOLATION_ORDER',
  companionNoAccept: 'COMPANION_NO_ACCEPT',
  privateOrder: 'PRIVATE_ORDER',
  otherViolation: 'OTHER_VIOLATION',
} as const
export type ReportReason = keyof typeof ReportReason

export interface ReportSubmitReq extends ReportRouteArgs {
  readonly reason: ReportReason
  readonly evidenceImageUrls: readonly string[]
}

export class ReportSubmitResp extends jsonRecord({ id: text(), riskStatus: text() }) {}
