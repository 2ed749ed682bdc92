/*
 * Opens a bottom sheet with a fixed text on refunds, one for companions and one for buyers. Both
 * texts are plain data of one shape; a boolean picks one and it is spread into a single component,
 * so a changed or added paragraph needs no new markup. The header gets no onConfirm, so its button
 * simply closes the sheet.
 */
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import css from './order_refund_explanation_sheet.module.css'
import { SheetHeader } from './sheet_header'

interface Explanation {
  readonly title: string
  readonly lead?: string
  /**
   * The heading is the key of its section and each line the key of its paragraph, so headings must
   * differ within one explanation and lines within one section. At most one section can go without
   * a heading, as the single one of forCompanion does.
   */
  readonly sections: readonly { readonly heading?: string; readonly lines: readonly string[] }[]
}

const forCompanion: Explanation = {
  title: '陪玩师订单退款说明',
  lead: '陪玩师可对未完成或有争议的订单，发起全额或局部退款，无需下单用户同意。',
  sections: [
    {
      lines: [
        '1、部分退款时，已完成服务会计入陪玩师接单量，但不计入质量分考核。',
        '2、所有退款订单不包含满赠权益，仅退还实际下单部分。',
        '3、订单使用优惠券的情况下，全额退款可返还优惠券；部分退款不退回优惠券。',
        '4、所有退款订单，不结算、不计入相关佣金收益。',
        '5、订单退款完成后，关闭评价入口，无法发表评论。',
      ],
    },
  ],
}

const forBuyer: Explanation = {
  title: '下单用户订单退款说明',
  sections: [
    {
      heading: '退款时间：',
      lines: [
        '陪玩师同意后，退款金额将立即退回您的账户；若陪玩师未处理，则 24 小时倒计时结束后自动退款至您的账户。',
      ],
    },
    {
      heading: '退款规则：',
      lines: [
        '1、所有退款订单不计算「满赠」部分，仅退还实际下单单数。',
        '2、若订单使用优惠券或首单优惠，全额退款时将返还优惠券；',
        '3、部分退款时，不退还优惠券',
      ],
    },
    { heading: '退款纠纷：', lines: ['若陪玩师拒绝退款，可申请客服介入处理。'] },
    {
      heading: '退款后的订单状态：',
      lines: ['订单退款完成后，无法进行任何后续操作，且不支持评价。'],
    },
  ],
}

/** Tells a buyer or a companion how refunds work. */
export const showOrderRefundExplanationSheet = (isCompanion: boolean) =>
  XDialog.showBottomSheet({
    builder: () => <ExplanationSheet {...(isCompanion ? forCompanion : forBuyer)} />,
  })

const ExplanationSheet = ({ title, lead, sections }: Explanation) => (
  <XBottomDialogSheet
    surfaceKey="order_refund_apply_help_sheet"
    showDragHandle={false}
    headerPadding={{}}
    header={<SheetHeader title={title} keyPrefix="order_refund_apply_help" />}
    scrollableBody
  >
    <div class={css.body}>
      {lead && <h3>{lead}</h3>}
      {sections.map(({ heading, lines }) => (
        <section key={heading}>
          {heading && <h3>{heading}</h3>}
          {lines.map((line) => (
            <p key={line}>{line}</p>
          ))}
        </section>
      ))}
    </div>
  </XBottomDialogSheet>
)
