/*
 * Shows what buyer and companion wrote about each other and lets the buyer go on to change their
 * review. The first sheet answers only whether the change is wanted; when it has closed with true,
 * askForReview opens the second one, and its form becomes the result. Both reviews are drawn by
 * one component, which gets the two people as writer and subject and puts 你 in place of the
 * viewer's name. The people are built from the order, so that a review without ids can still be
 * shown with names.
 */
import type { ComponentChildren } from 'preact'
import { minuteText, parseDateTime } from '../../../lib_base/util/date_time'
import { firstText } from '../../../lib_base/util/record_reader'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { OrderDetailResp } from '../../../model/order/order_detail_models'
import type { OrderReviewInfoResp, OrderReviewSubmitFormData } from '../../../model/order/order_review_models'
import { LineIcon } from '../../common/icons/line_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { type AskForReviewOptions, askForReview } from './order_review_sheet'
import css from './order_reviews_sheet.module.css'
import { ReviewStar } from './review_star'
import { SheetHeader } from './sheet_header'

/** `userId` is who looks at the reviews. */
interface OrderReviewsOptions extends Pick<AskForReviewOptions, 'page' | 'loadTags' | 'userId' | 'orderId'> {
  readonly detail: OrderDetailResp
}

/** Shows what buyer and companion said of each other. Gives the buyer's new review when they change theirs. */
export async function showOrderReviewDetailSheet({
  detail,
  ...asking
}: OrderReviewsOptions): Promise<OrderReviewSubmitFormData | undefined> {
  // True comes only from the edit button. The header's button closes the sheet without a value,
  // which ends in undefined for the caller.
  const wantsToEdit = await XDialog.showBottomSheet<boolean>({
    page: asking.page,
    // The id is trimmed for the comparisons inside the sheet, where a blank one then counts as
    // nobody.
    builder: (route) => (
      <OrderReviewsSheet detail={detail} userId={asking.userId.trim()} onEdit={() => route.close(true)} />
    ),
  })
  // The role is fixed because only the buyer's review is ever given an edit button. The review
  // goes along as the starting point, and it also decides which draft is found.
  return wantsToEdit
    ? askForReview({ ...asking, role: 'buyer', initialReview: detail.buyerReview })
    : undefined
}

interface SheetProps extends Pick<OrderReviewsOptions, 'detail' | 'userId'> {
  /**
   * Closes this sheet with true. The editing itself begins afterwards, in
   * showOrderReviewDetailSheet, so the two sheets don't lie on top of each other.
   */
  readonly onEdit: () => void
}

function OrderReviewsSheet({ detail, userId, onEdit }: SheetProps) {
  const { order, buyerReview, companionReview } = detail
  const buyer: Person = {
    userId: order.buyerUserId,
    name: firstText(order.buyerNickname, '下单用户'),
    avatarUrl: order.buyerAvatarUrl,
  }
  // An order can be without a companion id. The empty string standing in for it matches no viewer,
  // because nameOf turns an empty userId away first.
  const companion: Person = {
    userId: order.companionUserId ?? '',
    name: firstText(order.companionNickname, '陪玩师'),
    avatarUrl: order.companionAvatarUrl,
  }
  return (
    <XBottomDialogSheet
      surfaceKey="order_center_review_detail_sheet"
      showDragHandle={false}
      headerPadding={{}}
      header={
        <SheetHeader
          title="查看评价"
          keyPrefix="order_center_review_detail"
          confirmKey="order_center_review_detail_close"
        />
      }
      scrollableBody
    >
      {buyerReview && (
        <Review
          review={buyerReview}
          by={buyer}
          of={companion}
          userId={userId}
          onEdit={detail.canEditBuyerReview(userId) ? onEdit : undefined}
        >
          <Rating rating={buyerReview.rating} />
        </Review>
      )}
      {companionReview && (
        <Review review={companionReview} by={companion} of={buyer} userId={userId}>
          {companionReview.liked === false ? '不喜欢' : '喜欢'}
        </Review>
      )}
      {!buyerReview && !companionReview && <p class={css.none}>暂无评价</p>}
    </XBottomDialogSheet>
  )
}

interface Person {
  readonly userId: string
  readonly name: string
  readonly avatarUrl: string
}

interface ReviewProps {
  readonly review: OrderReviewInfoResp
  readonly by: Person
  readonly of: Person
  readonly userId: string
  /**
   * Left out when the viewer may not change the review, and then no edit button is drawn.
   */
  readonly onEdit?: () => void
  /** The buyer's stars, or the companion's feeling. */
  readonly children: ComponentChildren
}

function Review({ review, by, of, userId, onEdit, children }: ReviewProps) {
  // The id in the review comes first, and the one from the order fills in when the review has
  // none. For the viewer 'ann', a review without ids and an order with the buyer 'ann', the writer
  // reads 你 and the companion keeps their name. Without the check for an empty userId, a viewer
  // without an id would be taken for a person without one.
  const nameOf = (id: string, person: Person) =>
    userId !== '' && firstText(id, person.userId) === userId ? '你' : person.name
  // When this gives nothing, createTime is shown as it came, so the line isn't lost.
  const time = parseDateTime(review.createTime)
  return (
    <article class={css.review}>
      {by.avatarUrl ? (
        <HomeNetworkImage url={by.avatarUrl} width={60} height={60} circular placeholderStyle="avatar" />
      ) : (
        <LoadAssetImage
          url="assets/order/center/default_companion_avatar.webp"
          width={60}
          height={60}
          circle
        />
      )}
      <div class={css.texts}>
        <h3>
          {nameOf(review.reviewerUserId, by)}
          <span> 评价了 </span>
          {nameOf(review.reviewedUserId, of)}
        </h3>
        <time>{time ? minuteText(time) : review.createTime}</time>
        <div class={css.opinion}>{children}</div>
        {review.content && <p>{review.content}</p>}
        {review.tags.length > 0 && <p>{review.tags.map((tag) => `#${tag}`).join('  ')}</p>}
        {onEdit && (
          <button
            type="button"
            class={css.edit}
            data-key="order_center_review_detail_edit"
            onClick={() => onEdit()}
          >
            <LineIcon path="m16.2 4.3 3.5 3.5L8.5 19l-4.4.9.9-4.4ZM14 6.6l3.5 3.5" size={16} />
            修改评价
          </button>
        )}
      </div>
    </article>
  )
}

function Rating({ rating }: { readonly rating: number }) {
  // The same range as in the sheet that asks for a review. It is applied before both the stars and
  // the number are drawn, so they agree: a stored 0 shows one filled star and 1分.
  const stars = Math.min(5, Math.max(1, rating))
  return (
    <>
      <span class={css.stars} data-key="order_center_review_detail_star_row">
        {[1, 2, 3, 4, 5].map((star) => (
          <ReviewStar key={star} isFilled={star <= stars} size={24} />
        ))}
      </span>
      <span data-key="order_center_review_detail_rating">{stars}分</span>
    </>
  )
}
