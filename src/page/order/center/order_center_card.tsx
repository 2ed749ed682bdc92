/*
 * Draws one order as a card that is itself a link to the order's detail, with a row of action
 * buttons at its foot. All texts, permissions and loading states come ready-made in the card's
 * view data; the component only decides what can be tapped. Clicks bubble to the article, which
 * calls onDetail, except those in the footer, which are stopped there and reach the caller through
 * onAction.
 */
import { useSettled } from '../../../lib_base/widgets/basic/use_settled'
import type {
  OrderActionViewData,
  OrderCardActionType,
  OrderCardViewData,
} from '../../../model/order/order_card_view_data'
import { OrderCover } from '../order_cover'
import { OrderPill } from '../order_pill'
import css from './order_center_card.module.css'

interface OrderCenterCardProps {
  readonly card: OrderCardViewData
  /**
   * Gets the whole action, not just its type, so the caller can also read the label.
   */
  readonly onAction: (action: OrderActionViewData) => void
  readonly onDetail: () => void
}

export function OrderCenterCard({ card, onAction, onDetail }: OrderCenterCardProps) {
  const { orderId, canOpenDetail, detailEntryLocked, actions } = card
  // Three cases follow from the two flags. Without canOpenDetail there is no detail button and the
  // card leads nowhere; with the entry locked the button is there but disabled, and the card is
  // dead too; otherwise both work. The button has no handler of its own because its click bubbles
  // to the article. With one, onDetail would run twice.
  const leads = canOpenDetail && !detailEntryLocked
  // The types are joined into one string, such as "cancelOrder,viewReview", because a fresh array
  // would differ at every draw even with the same content. Until the hook reports that the row has
  // settled, its buttons are disabled, so a tap meant for one button can't hit another that has
  // just taken its place. Labels and loading states aren't part of the string, so a change in them
  // alone doesn't count.
  const isSettled = useSettled(actions.map(({ type }) => type).join())
  return (
    <article
      class={css.card}
      data-key={`order_center_card_${orderId}`}
      data-ink={leads ? '' : undefined}
      onClick={leads ? onDetail : undefined}
    >
      <header class={css.header}>
        <time data-key={`order_center_card_time_${orderId}`}>{card.createTimeText}</time>
        {canOpenDetail && (
          <button
            type="button"
            class={css.detail}
            disabled={detailEntryLocked}
            data-key={`order_center_card_detail_${orderId}`}
          >
            {receipt}
            订单详情
          </button>
        )}
      </header>
      <div class={css.content}>
        <OrderCover
          avatarUrl={card.coverUrl}
          skillIconUrl={card.skillIconUrl}
          keyOf={(part) => `order_center_card_${part}_${orderId}`}
        />
        <div class={css.texts}>
          <b class={css.line} data-key={`order_center_card_nickname_${orderId}`}>
            {card.nickname}
          </b>
          <span
            class={css.source}
            data-source={card.sourceType}
            data-key={`order_center_card_source_${orderId}`}
          >
            {card.sourceLabel}
          </span>
          <span class={css.line} data-key={`order_center_card_skill_${orderId}`}>
            {card.skillSummary}
          </span>
          <em data-key={`order_center_card_total_${orderId}`}>{card.priceText}</em>
          <span class={css.status}>
            {clock}
            <span class={css.line} data-key={`order_center_card_status_${orderId}`}>
              {card.statusText}
            </span>
          </span>
        </div>
      </div>
      {actions.length > 0 && (
        // The card leads to the order's page, but a tap that just misses a button leads nowhere.
        <footer
          class={css.actions}
          data-key={`order_center_card_action_bar_${orderId}`}
          onClick={(event) => event.stopPropagation()}
        >
          {actions.map((action) => (
            <OrderPill
              key={action.type}
              text={action.label}
              look={looks[action.type]}
              isLoading={action.isLoading}
              disabled={action.isDisabled || !isSettled}
              dataKey={`order_center_action_${orderId}_${action.type}`}
              loadingKey={`order_center_action_loading_${orderId}_${action.type}`}
              onTap={() => onAction(action)}
            />
          ))}
        </footer>
      )}
    </article>
  )
}

/** The looks of the buttons that aren't grey. */
const looks: Readonly<Partial<Record<OrderCardActionType, 'filled' | 'outlined'>>> = {
  acceptOrder: 'filled',
  requestComplete: 'filled',
  confirmComplete: 'filled',
  approveRefund: 'filled',
  orderAgain: 'outlined',
}

/**
 * Made once and shared by all cards, as it depends on no props. Hidden from screen readers, since
 * the button's text already says it.
 */
const receipt = (
  <svg viewBox="0 0 16 16" aria-hidden="true">
    <path d="M3.5 2h9v12l-1.8-1.2L9 14l-1.8-1.2L5.4 14 3.5 12.8zM6 5.5h4M6 8.5h4" />
  </svg>
)

/**
 * Shared like the receipt; the status text beside it carries the meaning.
 */
const clock = (
  <svg viewBox="0 0 16 16" aria-hidden="true">
    <circle cx="8" cy="8" r="6.2" />
    <path d="M8 4.6V8l2.3 1.6" />
  </svg>
)
