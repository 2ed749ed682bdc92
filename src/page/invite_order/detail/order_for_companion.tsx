/*
 * Shows an open order to a companion, with either the ways to bid or, once myBid exists, a note to
 * wait and a chat button in the card. There are three ways: a quick bid, a written one that passes
 * through the text sheet, and a spoken one. All of them run through the logic object and its
 * bidding part, whose submitting field locks the buttons together.
 */
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { showInviteOrderBidTextSheet } from './bid_text_sheet'
import type { OrderViewProps } from './open_order'
import css from './order_for_companion.module.css'
import { ChatButton, RequestCard } from './request_card'

/** An open order as companions see it: they bid once, and wait then. */
export const OrderForCompanion = ({ logic, detail, route }: OrderViewProps) => (
  <div class={css.view} data-key="invite_order_detail_companion_bid_view">
    <RequestCard
      logic={logic}
      detail={detail}
      bidCount={detail.summary.bidCount}
      action={detail.myBid && <ChatButton logic={logic} />}
    />
    <section data-key="invite_order_detail_companion_bid_actions">
      {detail.myBid ? <Waiting /> : <BidActions logic={logic} detail={detail} route={route} />}
    </section>
  </div>
)

/**
 * Takes the place of the buttons once there is a bid, so a second one cannot be made from here.
 */
const Waiting = () => (
  <div class={css.waiting} data-key="invite_order_detail_companion_bid_waiting">
    <b data-key="invite_order_detail_bid_waiting_title">已抢单，等待发单人选择</b>
    可以先和发单人沟通需求，确认后会收到系统通知。
  </div>
)

/**
 * The hint below the buttons gives bidBlockReason when bidding is not allowed and a reason is
 * known; in other cases it explains the quick bid.
 */
function BidActions({ logic, detail: { canBid, bidBlockReason }, route }: OrderViewProps) {
  const { bidding } = logic
  // An undefined submitting means that nothing is being sent. Any other value disables all three
  // buttons, not just the one pressed, so two kinds of bid cannot be started side by side; 'quick'
  // also changes the label of the quick button.
  const disabled = !canBid || bidding.submitting !== undefined
  // Spread into the buttons first, so that the props written after it would win over it.
  const look = { height: 36, borderRadius: 18, contentPadding: '0 6px', disabled } as const
  // Used in the list of buttons next to logic.bidByVoice. Both are called as plain functions, so
  // bidByVoice has to work without this.
  const write = async () => {
    const text = await showInviteOrderBidTextSheet(route, bidding.text)
    // The sheet can stay open for long, and the page may be gone by the time it closes, hence the
    // check of isAlive after the wait. No text means the sheet was left, and nothing is sent.
    if (text && logic.isAlive) await bidding.submitText(text)
  }
  return (
    <>
      <div class={css.buttons}>
        <XButton
          {...look}
          variant="custom"
          backgroundColor="#23c562"
          disabledBackgroundColor="#a9ebc0"
          disabledForegroundColor="#fff"
          textStyle={{ color: '#fff', fontSize: '14px' }}
          text={bidding.submitting === 'quick' ? '抢单中' : '一键抢单'}
          dataKey="invite_order_detail_quick_bid"
          onPressed={() => void bidding.submitQuick()}
        />
        {(
          [
            ['文字抢单', 'text', write],
            ['语音抢单', 'voice', logic.bidByVoice],
          ] as const
        ).map(([text, name, bid]) => (
          <XButton
            {...look}
            key={name}
            variant="custom"
            backgroundColor="#e5eaf0"
            disabledBackgroundColor="#e5eaf0"
            disabledForegroundColor="#2d3436"
            textStyle={{ color: '#2d3436', fontSize: '14px' }}
            text={text}
            dataKey={`invite_order_detail_${name}_bid`}
            onPressed={() => void bid()}
          />
        ))}
      </div>
      <p class={css.hint} data-key="invite_order_detail_bid_hint">
        {(!canBid && bidBlockReason) || '一键抢单：优先发送当前技能语音，没有语音时发送技能文字介绍。'}
      </p>
    </>
  )
}
