/*
 * Lays out an order and its bids in one scrolling column: the caller's children first, then a
 * BidCard for each bid, then an optional end piece. The outer div is the scroller, and
 * VirtualMasonry is told to use it, so the order card scrolls away together with the bids.
 */
import type { ComponentChild } from 'preact'
import { useRef } from 'preact/hooks'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import type { InviteOrderDetailLogic } from '../../../logic/invite_order/invite_order_detail_logic'
import type { InviteOrderBidResp } from '../../../model/invite_order/invite_order_models'
import { BidCard } from './bid_card'
import css from './bid_list.module.css'

interface BidListProps {
  readonly logic: InviteOrderDetailLogic
  /**
   * Drawn in the order given; sorting or leaving out a bid is up to the caller.
   */
  readonly bids: readonly InviteOrderBidResp[]
  readonly isSelectable?: boolean
  readonly dataKey: string
  /** Above the bids. */
  readonly children: ComponentChild
  /** Below them. */
  readonly end?: ComponentChild
}

/** An order with the companions who answered it. */
export function BidList({ logic, bids, isSelectable, dataKey, children, end }: BidListProps) {
  // Null until the div is mounted, which is why VirtualMasonry gets a function to read it later
  // and not the element itself. The estimated height of 114 matches the picture in BidCard.
  const scroller = useRef<HTMLDivElement>(null)
  return (
    <div ref={scroller} class={css.list} data-key={dataKey}>
      {children}
      <VirtualMasonry
        items={bids}
        columns={1}
        rowGap={16}
        columnGap={0}
        scroller={() => scroller.current}
        estimateHeight={() => 114}
        render={(bid) => <BidCard logic={logic} bid={bid} isSelectable={isSelectable} />}
      />
      {end}
    </div>
  )
}
