import { int, jsonRecord, records, text, texts, truthBy } from '../../lib_base/util/json_record'
import { plainTruth } from '../../lib_base/util/record_reader'

/** Who writes a review. */
export const OrderReviewRole = { buyer: 'BUYER', companion: 'COMPANION' } as const
export type OrderReviewRole = keyof typeof OrderReviewRole

export class OrderReviewTagItemResp extends jsonRecord({ code: text(), label: text() }) {}

/** What can be said with a tap. */
export class OrderReviewTagOptionsResp extends jsonRecord({
  buyerTags: records(OrderReviewTagItemResp),
  companionLikeTags: records(OrderReviewTagItemResp),
  companionDislikeTags: records(OrderReviewTagItemResp),
}) {}

export class OrderReviewInfoResp extends jsonRecord({
  rating: int(),
  content: text(),
  reviewerUserId: text(),
  reviewedUserId: text(),
  tags: texts(),
  /** What the companion felt; absent from a buyer's review. */
  liked: truthBy(plainTruth).optional,
  /** The buyer may change it once. */
  canEditOnce: truthBy(plainTruth),
  createTime: text(),
}) {}

/** A review as it leaves its sheet: a buyer gives stars, a companion a feeling. */
export interface OrderReviewSubmitFormData {
  readonly role: OrderReviewRole
  readonly rating?: number
  readonly liked?: boolean
  readonly content: string
  /** The labels of the chosen tags, in the order in which they were chosen, and their codes. */
  readonly tags: readonly string[]
  readonly tagCodes: readonly string[]
}
