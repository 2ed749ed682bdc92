import { int, jsonRecord } from '../../lib_base/util/json_record'

/** How many people the user has looked at, and how many have looked at the user. */
export class VisitRecordSummaryResp extends jsonRecord({ viewedTotal: int(), visitorTotal: int() }) {}
