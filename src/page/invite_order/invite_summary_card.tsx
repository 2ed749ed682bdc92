/*
 * Sums up the order on the confirm page, from three sources: the args hold what was chosen on the
 * form, the preview holds the reckoned amounts, and the borrowed publish logic tells whether a new
 * preview is on its way. The coupon row is the one part that can be tapped, and it opens the
 * coupon page.
 */
import type { ComponentChild } from 'preact'
import { openPage } from '../../lib_base/routers/open_page'
import type { InviteOrderConfirmLogic } from '../../logic/invite_order/invite_order_confirm_logic'
import { InviteOrderCouponRouteArgs } from '../../model/invite_order/invite_order_route_args'
import { inviteGenderLabels } from '../../model/invite_order/invite_order_texts'
import { GamePadIcon } from '../common/icons/game_pad_icon'
import { chevronPath, LineIcon } from '../common/icons/line_icon'
import css from './invite_summary_card.module.css'
import { PublisherAvatar } from './publisher_avatar'

interface Props {
  readonly logic: InviteOrderConfirmLogic
}

/** All of an order that its publisher reads before it is out. */
export function InviteSummaryCard({ logic }: Props) {
  const { args, preview, publisher } = logic
  // The note under the rows takes its limits from these rules. The wait is rounded to the nearest
  // whole minute, so 100 seconds read as 2 minutes.
  const { ruleConfig } = args
  // Anything below 1 counts as no discount: 0 shows the text for unused, 5 shows "-5钻".
  const discount = preview.couponDiscountAmountDiamond
  // While the preview is being reckoned anew, the coupon row is disabled and says so in place of
  // the coupon's text, so the coupon page isn't opened with amounts about to change.
  const { previewLoading } = publisher
  return (
    <section class={css.card} data-key="invite_order_confirm_summary">
      <Head logic={logic} />
      <Row label="陪玩师性别">{inviteGenderLabels[args.genderRequirement]}</Row>
      <Row label="约单出价">{preview.priceOption.priceText}</Row>
      <Row label="下单数量">{preview.quantity}</Row>
      <Row label="优惠抵扣">
        {discount < 1 ? <span class={css.unused}>未使用</span> : <span class={css.green}>-{discount}钻</span>}
      </Row>
      <button
        type="button"
        class={css.row}
        data-ink=""
        data-key="invite_order_confirm_coupon_row"
        disabled={previewLoading}
        onClick={() => void openCouponPage(logic)}
      >
        <span>优惠券：</span>
        <b>{previewLoading ? '重新计算中...' : logic.couponText}</b>
        <LineIcon path={chevronPath} size={16} />
      </button>
      <Row label="预计冻结">
        <strong data-key="invite_order_confirm_total">{preview.totalDiamondAmount}钻</strong>
      </Row>
      <Row label="可用余额">{logic.balance}钻</Row>
      <Row label="选人时限">{timeoutText(preview.selectTimeoutSeconds)}</Row>
      {preview.remark && (
        <p class={css.remark}>
          <span>备注：</span>
          {preview.remark}
        </p>
      )}
      <p class={css.note}>
        若 {ruleConfig.cancelFreeBidThreshold} 人内无人满意且等待超过{' '}
        {Math.round(ruleConfig.cancelFreeWaitSeconds / 60)} 分钟后取消，本次不计入取消次数。
      </p>
    </section>
  )
}

function Head({ logic: { args, publisher } }: Props) {
  // A missing skill name gets a fixed text, as the heading can't stay blank; the two level names
  // are simply left out when empty.
  const { displayName, levelOneName, levelTwoName } = args.selection
  return (
    <header class={css.head}>
      <PublisherAvatar url={publisher.avatarUrl} size={44} icon={<GamePadIcon size={26} />} />
      <div class={css.names}>
        <b>{displayName || '未命名技能'}</b>
        {levelOneName && <span>{levelOneName}</span>}
      </div>
      {levelTwoName && <span class={css.service}>{levelTwoName}</span>}
    </header>
  )
}

/**
 * Adds the colon itself, so labels are passed without one.
 */
const Row = ({ label, children }: { readonly label: string; readonly children: ComponentChild }) => (
  <div class={css.row}>
    <span>{label}：</span>
    <b>{children}</b>
  </div>
)

/**
 * The tag has to go along, since the coupon page uses it to borrow the publish logic and can't
 * build its own logic without it.
 */
const openCouponPage = ({ preview, args }: InviteOrderConfirmLogic) =>
  openPage('/invite-order/coupon', new InviteOrderCouponRouteArgs({ preview, publishTag: args.publishTag }))

/**
 * Below 1 there is no limit to show. Under a minute the seconds are shown as they are, and from 60
 * on whole minutes, rounded down: 45 gives "45秒内", 90 gives "1分钟内" and 300 gives "5分钟内".
 */
function timeoutText(seconds: number): string {
  if (seconds < 1) return '未配置'
  return seconds < 60 ? `${seconds}秒内` : `${Math.floor(seconds / 60)}分钟内`
}
