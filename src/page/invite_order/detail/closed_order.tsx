/*
 * Shows an order that no longer takes bids: the request, a notice on how it ended, the matched
 * companion and the remaining bids. The notice text depends on the order's status and, for
 * companions, on whether they were the one chosen. BidList does the scrolling, with everything but
 * the remaining bids passed in as its children. No card here can be picked, as isSelectable is
 * left out.
 */
import type { ComponentChild } from 'preact'
import {
  bidCountOf,
  isChosen,
  isForCompanion,
  matchedBidOf,
} from '../../../logic/invite_order/invite_outcome'
import {
  type InviteOrderDetailResp,
  type InviteOrderStatus,
  inviteOrderStatuses,
} from '../../../model/invite_order/invite_order_models'
import { BidCard } from './bid_card'
import { BidList } from './bid_list'
import css from './closed_order.module.css'
import type { OrderViewProps } from './open_order'
import { ChatButton, RequestCard } from './request_card'

/** What became of an order, and who answered it. */
export function ClosedOrder({ logic, detail }: OrderViewProps) {
  // May be missing, for instance when nobody was chosen; its heading and card are then left out.
  const matched = matchedBidOf(detail)
  // Keeps the matched bid from appearing twice: with bids a, b and c and b matched, the list holds
  // a and c. Without a match the comparison is with undefined, so every bid stays.
  const others = detail.bids.filter(({ id }) => id !== matched?.id)
  // Of the people who see a closed order, the chat is offered to the chosen companion, and just
  // while the status is 'selected'.
  const canChat = detail.summary.status === 'selected' && isChosen(detail)
  return (
    <BidList logic={logic} bids={others} dataKey="invite_order_detail_non_published_view">
      <RequestCard logic={logic} detail={detail} action={canChat && <ChatButton logic={logic} />} />
      <StatusNotice detail={detail} />
      {detail.hasLinkedServiceOrder && (
        <p class={css.linked} data-key="invite_order_detail_service_order_notice">
          <Sign path={signs.tick} />
          已生成服务订单，可在订单中心继续查看履约、退款和完成确认。
        </p>
      )}
      {matched && (
        <>
          <h2 class={css.title} data-key="invite_order_detail_matched_title">
            成功匹配陪玩师
          </h2>
          <BidCard logic={logic} bid={matched} />
        </>
      )}
      {others.length > 0 && (
        <h2 class={css.title} data-key="invite_order_detail_bid_list_title">
          共{bidCountOf(detail)}位陪玩师抢单
        </h2>
      )}
      {!matched && others.length === 0 && (
        <p class={css.empty} data-key="invite_order_detail_non_published_empty">
          暂无可展示的抢单记录
        </p>
      )}
    </BidList>
  )
}

/**
 * Path data for a 24 by 24 box, drawn by Sign. Must stay above notices, which reads it while the
 * module loads.
 */
const signs = {
  clock: 'M12 7v5l3.2 2M12 4a8 8 0 1 0 .01 0',
  person: 'M10 11a3 3 0 1 0-.01 0M4.5 18.5c.4-3 2.5-4.7 5.5-4.7 1.2 0 2.2.3 3.1.8M14.5 17l2 2 3.5-4',
  cross: 'M7.5 7.5l9 9M16.5 7.5l-9 9',
  hourglass: 'M7.5 5h9M7.5 19h9M8.5 5c0 4 7 5 7 14M15.5 5c0 4-7 5-7 14',
  tick: 'M6.5 12.5l3.8 3.8 7.5-8',
  question: 'M9 9.2c.2-1.8 1.4-2.9 3.1-2.9 1.8 0 3 1.1 3 2.7 0 2.2-3 2.4-3 4.8M12.1 17.3v.01',
}

interface Notice {
  /** Left out for the colour of the order's status. */
  readonly color?: string
  /**
   * Path data out of signs, not a name.
   */
  readonly sign: string
  readonly title: string
  readonly hint: string
}

/**
 * Worded for the publisher, and used for companions too wherever noticeFor has no text of their
 * own. The Record type makes the compiler ask for an entry when a status is added.
 */
const notices: Readonly<Record<InviteOrderStatus, Notice>> = {
  published: {
    sign: signs.clock,
    title: '约单已发布，等待陪玩师抢单',
    hint: '约单正在等待陪玩师响应。',
  },
  selected: {
    sign: signs.person,
    title: '你已选中陪玩师',
    hint: '你已完成选人，后续服务会在订单流程中继续推进。',
  },
  canceled: {
    sign: signs.cross,
    title: '该约单已取消',
    hint: '该约单已取消，冻结钻石会按规则返还到你的余额。',
  },
  expired: {
    sign: signs.hourglass,
    title: '该约单已超时失效',
    hint: '该约单已超时失效，未选人的冻结金额会自动解冻。',
  },
  completed: {
    sign: signs.tick,
    title: '该约单已完成',
    hint: '该约单服务已完成，可以再次发起同类约单。',
  },
  unknown: {
    sign: signs.question,
    title: '约单状态未知',
    hint: '约单状态未知，请稍后重试。',
  },
}

/**
 * Takes the sign from notices.selected and replaces both texts, so it has to be defined after
 * notices.
 */
const chosen: Notice = {
  ...notices.selected,
  title: '你已被发单人选中',
  hint: '发单人已选中你，后续服务会在订单流程中继续推进。',
}

/**
 * Has its own grey because the order's status is still 'selected', whose colour would otherwise be
 * used for a companion who was not taken.
 */
const passedOver: Notice = {
  color: '#939da9',
  sign: signs.person,
  title: '该约单已选定其他陪玩师',
  hint: '发单人已选择其他陪玩师。',
}

/** For companions, without the word that the diamonds go back: those were the publisher's. */
const withdrawn: Notice = { ...notices.canceled, hint: '发单人已取消该约单。' }

/**
 * Companions get their own notice for 'selected' and 'canceled'; their other statuses fall through
 * to the common table. A companion who bid on a 'selected' order without being chosen gets
 * passedOver, while the publisher of the same order gets notices.selected.
 */
function noticeFor(detail: InviteOrderDetailResp): Notice {
  const { status } = detail.summary
  if (isForCompanion(detail)) {
    if (status === 'selected') return isChosen(detail) ? chosen : passedOver
    if (status === 'canceled') return withdrawn
  }
  return notices[status]
}

function StatusNotice({ detail }: { readonly detail: InviteOrderDetailResp }) {
  // The default applies when the notice has no colour, which is so for all of them but passedOver.
  const { sign, title, hint, color = inviteOrderStatuses[detail.summary.status].color } = noticeFor(detail)
  return (
    <section class={css.notice} data-key="invite_order_detail_status_notice">
      <span class={css.badge} style={{ background: color }}>
        <Sign path={sign} />
      </span>
      <div>
        <b>{title}</b>
        {hint}
      </div>
    </section>
  )
}

const Sign = ({ path }: { readonly path: string }): ComponentChild => (
  <svg class={css.sign} viewBox="0 0 24 24" aria-hidden="true">
    <path d={path} />
  </svg>
)
