/*
 * Lists the sheets and dialogs around an order as samples, opened by name with made-up data. Those
 * that give an answer go through tell, which waits for it and shows it as JSON in a toast; the two
 * refund explanations are opened directly. The page is looked up anew for each review sample.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { OrderDetailResp } from '../../../model/order/order_detail_models'
import { type OrderReviewRole, OrderReviewTagOptionsResp } from '../../../model/order/order_review_models'
import { showOrderCancelReasonSheet } from './order_reason_sheet'
import { confirmRefundApply } from './order_refund_decision_dialog'
import { showOrderRefundExplanationSheet } from './order_refund_explanation_sheet'
import { askForReview } from './order_review_sheet'
import { showOrderReviewDetailSheet } from './order_reviews_sheet'

/**
 * The label doubles as the code, so labels must differ within one list, where the code is the key
 * of the button.
 */
const tags = (...labels: readonly string[]) => labels.map((label) => ({ code: label, label }))

const loadTags = async () =>
  OrderReviewTagOptionsResp.fromJson({
    buyerTags: tags('技术好', '声音好听', '有耐心', '准时', '配合默契', '态度好'),
    companionLikeTags: tags('有礼貌', '好沟通', '准时上线'),
    companionDislikeTags: tags('迟到', '言语不当', '中途离开'),
  })

/**
 * The buyer has the id that asking passes for the viewer, and canEditOnce is true, so the edit
 * button can be tried as well. The buyer's tags are among those of loadTags and are therefore
 * chosen when the change begins.
 */
const detail = OrderDetailResp.fromJson({
  order: { buyerUserId: 'me', buyerNickname: '小北', companionUserId: 'her', companionNickname: '月亮' },
  buyerReview: {
    rating: 4,
    content: '声音很好听，也很有耐心，教了我不少。',
    tags: ['技术好', '有耐心'],
    canEditOnce: true,
    createTime: '2026-01-31T20:05:09',
  },
  companionReview: { liked: true, tags: ['有礼貌'], createTime: '2026-01-31T21:40:00' },
})

/**
 * A sheet that is left reads 结果：undefined, because JSON.stringify gives undefined for undefined.
 */
const tell = async (result: Promise<unknown>) => AppToast.show(`结果：${JSON.stringify(await result)}`)
/**
 * A function, since the top page has to be read when a sample is opened and not when the module
 * loads. There must be a page by then.
 */
const page = () => appNavigator.topPage!
const asking = () => ({ page: page(), userId: 'me', orderId: '1', loadTags })
/**
 * User and order stay the same, so a form confirmed once is kept as a draft and fills the sheet
 * when the sample for that role is opened again.
 */
const review = (role: OrderReviewRole) => tell(askForReview({ ...asking(), role }))

export const samples: SampleGroup = {
  title: '订单弹窗',
  samples: [
    { name: '取消理由', open: () => tell(showOrderCancelReasonSheet(false)) },
    { name: '用户申请退款', open: () => tell(confirmRefundApply(false)) },
    { name: '陪玩师申请退款', open: () => tell(confirmRefundApply(true)) },
    { name: '用户退款说明', open: () => showOrderRefundExplanationSheet(false) },
    { name: '陪玩师退款说明', open: () => showOrderRefundExplanationSheet(true) },
    { name: '评价陪玩师', open: () => review('buyer') },
    { name: '评价下单用户', open: () => review('companion') },
    {
      name: '查看评价',
      open: () => tell(showOrderReviewDetailSheet({ ...asking(), detail })),
    },
  ],
}
