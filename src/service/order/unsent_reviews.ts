import type {
  OrderReviewInfoResp,
  OrderReviewRole,
  OrderReviewSubmitFormData,
} from '../../model/order/order_review_models'

/** What a review is, before anything is written. */
export interface ReviewToWrite {
  readonly userId: string
  readonly orderId: string
  readonly role: OrderReviewRole
  /** The buyer's own review, when it is to be changed. */
  readonly initialReview?: OrderReviewInfoResp
}

interface UnsentReview {
  readonly what: string
  readonly form: OrderReviewSubmitFormData
}

/** Who has left so many lying won't go on with the first. */
const most = 20

/**
 * Reviews that were written, and aren't there yet: after a bad line nobody has to write theirs again. Each belongs to its
 * writer, and to the review that they wanted to change: when that has changed meanwhile, they begin with how it is now.
 */
export class UnsentReviews {
  #kept: readonly UnsentReview[] = []

  find(review: ReviewToWrite): OrderReviewSubmitFormData | undefined {
    const what = nameOf(review)
    return this.#kept.find((each) => each.what === what)?.form
  }

  keep(review: ReviewToWrite, form: OrderReviewSubmitFormData): void {
    const what = nameOf(review)
    this.#kept = [...this.#kept.filter((each) => each.what !== what), { what, form }].slice(-most)
  }

  /** What has been sent needs no keeping. */
  async until<T>(sent: Promise<T>, form: OrderReviewSubmitFormData): Promise<T> {
    const answer = await sent
    this.#kept = this.#kept.filter((each) => each.form !== form)
    return answer
  }
}

export const unsentReviews = new UnsentReviews()

const nameOf = ({ userId, orderId, role, initialReview }: ReviewToWrite): string =>
  JSON.stringify([userId, orderId, role, initialReview])
