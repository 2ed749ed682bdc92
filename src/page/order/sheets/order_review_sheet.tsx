/*
 * Asks for a review of an order in a bottom sheet and gives back the filled-in form, or undefined;
 * nothing is sent from here. askForReview loads the tags, looks for a draft kept for the same
 * user, order, role and starting review, and opens the sheet with both. A confirmed form is kept
 * as the new draft before the caller gets it. In the sheet the role decides the layout: a buyer
 * has stars, text and tags at once, while a companion must choose a feeling before tags and text
 * appear. The starting values are read once, when the sheet is first drawn.
 */
import type { ComponentChildren } from 'preact'
import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type {
  OrderReviewInfoResp,
  OrderReviewRole,
  OrderReviewSubmitFormData,
  OrderReviewTagItemResp,
  OrderReviewTagOptionsResp,
} from '../../../model/order/order_review_models'
import { unsentReviews } from '../../../service/order/order_center_api_service'
import css from './order_review_sheet.module.css'
import { OrderTextArea } from './order_text_area'
import { ReviewStar } from './review_star'
import { SheetHeader } from './sheet_header'

interface OrderReviewSheetProps {
  readonly role: OrderReviewRole
  readonly options: OrderReviewTagOptionsResp
  /** The buyer's own review, when it is to be changed. */
  readonly initialReview?: OrderReviewInfoResp
  /** What they wrote before, when it couldn't be sent. */
  readonly unsent?: OrderReviewSubmitFormData
}

/**
 * The two props left out are found by askForReview itself: options through loadTags and unsent
 * through unsentReviews.
 */
export interface AskForReviewOptions extends Omit<OrderReviewSheetProps, 'options' | 'unsent'> {
  readonly page: Route
  readonly userId: string
  readonly orderId: string
  /** Loads the tags that can be chosen for a review. Without an answer the sheet doesn't open. */
  readonly loadTags: () => Promise<OrderReviewTagOptionsResp | undefined>
}

/** Lets the user write a review of an order, or change one, or go on with it. Nothing when they leave it. */
export async function askForReview({
  page,
  userId,
  orderId,
  loadTags,
  ...review
}: AskForReviewOptions): Promise<OrderReviewSubmitFormData | undefined> {
  try {
    const options = await loadTags()
    // The page may have been left while the tags were loading, and a sheet opened now would lie
    // over another one. Neither case shows a toast; that is kept for a loadTags that rejects.
    if (!options || !page.isVisible) return undefined
    // A review that has been changed elsewhere meanwhile is another one: the change begins with how it is now.
    const what = [userId, orderId, review.role, review.initialReview]
    const form = await showOrderReviewSheet({ ...review, options, unsent: unsentReviews.find(what) }, page)
    // Kept before the caller can try to send it, so a failed sending leaves the form to be found
    // next time. A sheet that is left gives no form, and then nothing is kept.
    if (form) unsentReviews.keep(what, form)
    return form
  } catch {
    AppToast.show('评价标签加载失败')
  }
  return undefined
}

const showOrderReviewSheet = (props: OrderReviewSheetProps, page: Route) =>
  XDialog.showBottomSheet<OrderReviewSubmitFormData>({
    page,
    builder: () => <OrderReviewSheet {...props} />,
  })

function OrderReviewSheet({ role, options, initialReview, unsent }: OrderReviewSheetProps) {
  const route = useRoute()
  // The draft wins over the review it started from, because it holds what the user confirmed last.
  const before = unsent ?? initialReview
  const [content] = useState(() => new TextController(before?.content.trim()))
  // A rating outside 1 to 5 is pulled into that range, so a stored 0 opens with one star. Without
  // an earlier review the buyer starts at five.
  const [rating, setRating] = useState(Math.min(5, Math.max(1, before?.rating ?? 5)))
  // Undefined means that no feeling has been chosen yet, which hides the tags and text from a
  // companion and holds submit back. Only a draft sets it at the start; initialReview doesn't.
  const [liked, setLiked] = useState(unsent?.liked)
  const isBuyer = role === 'buyer'
  // Has to be worked out before codes, whose first value is filtered by this list. For a companion
  // it follows the feeling, and is empty until there is one.
  const tags = isBuyer
    ? options.buyerTags
    : liked === undefined
      ? []
      : liked
        ? options.companionLikeTags
        : options.companionDislikeTags
  // A draft holds codes, but initialReview is matched by its labels, which are turned into codes
  // here. Tags that are no longer offered drop out in both cases: labels 'b' and 'gone', with only
  // B on offer under the label 'b', give ['B']. A draft keeps the order of its taps, while the
  // tags of a review come in the order of the offered list.
  const [codes, setCodes] = useState<readonly string[]>(() =>
    unsent
      ? unsent.tagCodes.filter((chosen) => tags.some(({ code }) => code === chosen))
      : tags.filter(({ label }) => initialReview?.tags.includes(label)).map(({ code }) => code),
  )
  const toggle = (code: string) => {
    // A chosen tag can be taken off even when there are three; only a fourth is refused. New codes
    // go to the end, so C, A, B, then A off and D on, gives C, B, D.
    if (codes.includes(code)) setCodes(codes.filter((each) => each !== code))
    else if (codes.length < 3) setCodes([...codes, code])
    else AppToast.show('最多选择3个标签')
  }
  // Each feeling has its own list of tags, so codes chosen under one must not stay for the other:
  // they would be sent without being visible as chips. Calling this with the feeling already
  // chosen empties them too.
  const feel = (feeling: boolean) => {
    setLiked(feeling)
    setCodes([])
  }
  const submit = () => {
    // The sheet stays open after the toast, and what was typed or chosen so far is still there.
    if (!isBuyer && liked === undefined) return AppToast.show('请选择你的感受')
    // The labels are looked up by code, so tags follows the order of tagCodes and not that of the
    // offered list. A code without a label is left out of tags.
    const labels = new Map(tags.map(({ code, label }) => [code, label]))
    // Carries either a rating or a feeling, depending on the role, and not the other one. The text
    // goes in as it stands in the controller; only the starting text was trimmed.
    const form: OrderReviewSubmitFormData = {
      role,
      ...(isBuyer ? { rating } : { liked }),
      content: content.text,
      tags: codes.flatMap((code) => labels.get(code) || []),
      tagCodes: codes,
    }
    // This value is what showOrderReviewSheet resolves with, so askForReview goes on from here.
    route?.close(form)
  }
  // Made once for both layouts, which place it differently: below the text for a buyer, above it
  // for a companion.
  const chips = <Tags tags={tags} codes={codes} onTap={toggle} />
  return (
    <XBottomDialogSheet
      surfaceKey="order_center_review_sheet"
      showDragHandle={false}
      headerPadding={{}}
      header={
        <SheetHeader
          title={initialReview ? '修改评价' : isBuyer ? '评价陪玩师' : '你对这位下单用户感受如何？'}
          keyPrefix="order_center_review"
          onConfirm={submit}
        />
      }
      animateSizeMs={200}
      scrollableBody
    >
      <div class={css.body}>
        {isBuyer ? (
          <>
            <Stars rating={rating} onTap={setRating} />
            <OrderTextArea
              controller={content}
              lines={6}
              placeholder="分享你的精彩动态吧..."
              dataKey="order_center_review_content"
              counterKey="order_center_review_count"
            />
            {tags.length > 0 && <p class={css.caption}>添加标签（最多选3个）</p>}
            {chips}
          </>
        ) : (
          <>
            <Radios class={css.feelings} aria-label="感受">
              <Feeling name="dislike" isChosen={liked === false} onTap={() => feel(false)}>
                不喜欢
              </Feeling>
              <Feeling name="like" isChosen={liked === true} onTap={() => feel(true)}>
                喜欢
              </Feeling>
            </Radios>
            {liked !== undefined && (
              <>
                <p class={css.caption}>请选择原因，共创平台健康环境</p>
                {chips}
                <OrderTextArea
                  controller={content}
                  lines={6}
                  placeholder="您的反馈会让我们做的更好~"
                  dataKey="order_center_review_content"
                  counterKey="order_center_review_count"
                />
              </>
            )}
          </>
        )}
      </div>
    </XBottomDialogSheet>
  )
}

interface StarsProps {
  readonly rating: number
  readonly onTap: (rating: number) => void
}

/**
 * Only the star equal to the rating counts as selected, while those up to it are filled. A rating
 * of 3 fills stars 1 to 3 and selects the third.
 */
const Stars = ({ rating, onTap }: StarsProps) => (
  <Radios class={css.stars} aria-label="评分" data-key="order_center_review_stars">
    {[1, 2, 3, 4, 5].map((star) => (
      <Radio
        key={star}
        isSelected={star === rating}
        aria-label={`${star}分`}
        data-key={`order_center_review_star_${star}`}
        onClick={() => onTap(star)}
      >
        <ReviewStar isFilled={star <= rating} size={40} />
      </Radio>
    ))}
  </Radios>
)

interface FeelingProps {
  /**
   * Part of the data-key and of the picture's file name, so each value needs its own asset, such
   * as feeling_like.png.
   */
  readonly name: 'like' | 'dislike'
  readonly isChosen: boolean
  readonly onTap: () => void
  readonly children: ComponentChildren
}

const Feeling = ({ name, isChosen, onTap, children }: FeelingProps) => (
  <Radio
    class={css.feeling}
    data-ink=""
    isSelected={isChosen}
    data-key={`order_center_review_${name}`}
    onClick={() => onTap()}
  >
    <LoadAssetImage url={`assets/order/center/feeling_${name}.png`} width={24} height={24} />
    {children}
  </Radio>
)

interface TagsProps {
  readonly tags: readonly OrderReviewTagItemResp[]
  readonly codes: readonly string[]
  readonly onTap: (code: string) => void
}

/**
 * Keeps no state: a button is pressed when its code is in codes. The limit of three lives in
 * toggle, and the buttons stay enabled at three so that a further tap reaches it and brings up its
 * toast.
 */
const Tags = ({ tags, codes, onTap }: TagsProps) => (
  <div class={css.tags}>
    {tags.map(({ code, label }) => (
      <button
        key={code}
        type="button"
        class={css.tag}
        aria-pressed={codes.includes(code)}
        data-key={`order_center_review_tag_${code}`}
        onClick={() => onTap(code)}
      >
        {label}
      </button>
    ))}
  </div>
)
