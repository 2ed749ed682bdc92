/*
 * Draws one order in the hall, with requester, skill, price, wishes, bid count and countdown. The
 * whole card is the way to the order's page: the bid button has no handler, so its click bubbles
 * up to the card's onTap. The button for more stops that bubbling and opens a small menu, the sole
 * state kept here. Skills without a picture get a bundled one when their words match a known
 * pattern.
 */
import { useState } from 'preact/hooks'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import type { HallRow } from '../../../logic/invite_order/invite_order_hall_logic'
import type {
  InviteOrderHallItemResp,
  InviteOrderSummaryResp,
} from '../../../model/invite_order/invite_order_models'
import {
  inviteGenderText,
  invitePriceText,
  inviteRemarkText,
} from '../../../model/invite_order/invite_order_texts'
import type { UserResp } from '../../../model/user/user_resp'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { InviteBody, InviteCard, InviteFooter, InviteRequester } from '../../common/invite_order/invite_card'
import card from '../../common/invite_order/invite_card.module.css'
import css from './hall_card.module.css'

interface HallCardProps {
  /**
   * Its id makes the data-keys unique among the cards, and its deadline feeds the countdown in the
   * footer.
   */
  readonly row: HallRow
  /** Who is signed in. */
  readonly user: UserResp
  /**
   * Runs for taps on the card and on the bid button alike, so it gets the same call whether or not
   * the companion can still bid.
   */
  readonly onTap: () => void
}

/** An open order, with the way to its page, where companions bid. */
export function HallCard({ row: { id, order, deadline }, user, onTap }: HallCardProps) {
  // Each card has its own, so opening the menu on one does not close it on another.
  const [isMenuOpen, openMenu] = useState(false)
  const { summary } = order
  // For a row with id 7, 'more' becomes invite_order_hall_more_7.
  const keyOf = (part: string) => `invite_order_hall_${part}_${id}`
  return (
    <div class={css.place}>
      <InviteCard dataKey={keyOf('card')} onTap={onTap}>
        <InviteRequester
          order={summary}
          user={user}
          title={summary.isMine ? '我的约单' : '正在寻找陪玩师'}
          isTitleQuiet={!summary.isMine}
          keyOf={keyOf}
        >
          <BidButton order={order} />
          <button
            type="button"
            class={css.more}
            aria-label="更多"
            aria-expanded={isMenuOpen}
            data-key={keyOf('more')}
            onClick={(event) => {
              // The button lies inside the card, so without this a tap on it would also call onTap
              // and leave the hall.
              event.stopPropagation()
              openMenu(!isMenuOpen)
            }}
          >
            <svg class={card.more} viewBox="0 0 20 20" aria-hidden="true">
              <path d="M10 5v.01M10 10v.01M10 15v.01" />
            </svg>
          </button>
        </InviteRequester>
        <InviteBody
          cover={<SkillCover order={summary} />}
          name={summary.displayName || '约单技能'}
          price={invitePriceText(summary)}
          keyOf={keyOf}
        >
          <p class={card.service} data-key={keyOf('level')}>
            {summary.levelTwoName || summary.levelOneName || '未选择要求'}
          </p>
          <p>{inviteGenderText(summary)}</p>
          <p class={card.remark}>{inviteRemarkText(summary)}</p>
        </InviteBody>
        <InviteFooter bidCount={summary.bidCount} deadline={deadline} keyOf={keyOf} />
      </InviteCard>
      {isMenuOpen && (
        <button
          type="button"
          class={css.report}
          data-key={keyOf('report')}
          onClick={() => {
            // The menu is a sibling of the card and not inside it, so this click does not reach
            // the card's onTap and needs no stopPropagation.
            openMenu(false)
            AppToast.show('举报功能开发中')
          }}
        >
          举 报
        </button>
      )}
    </div>
  )
}

/** A tap goes on to the card around the button, which leads to the order's page. */
const BidButton = ({ order: { summary, hasMyBid, canBid } }: { readonly order: InviteOrderHallItemResp }) => (
  <button
    type="button"
    class={css.bid}
    data-look={hasMyBid ? 'done' : canBid ? 'open' : 'closed'}
    data-key={`invite_order_hall_bid_${summary.id}`}
  >
    {hasMyBid && <LoadAssetImage url="assets/home/tags/order_grabbed_icon.png" width={14} height={14} />}
    {hasMyBid ? '已抢单' : canBid ? '去抢单' : '不可抢'}
  </button>
)

/** For skills that come without a picture. */
const sparePictures: readonly (readonly [words: RegExp, name: string])[] = [
  [/三角洲|delta/, 'delta'],
  [/无畏|valorant/, 'valorant'],
  [/英雄联盟|league|lol/, 'lol'],
  [/部落|clash/, 'clash'],
]

/**
 * Uses a bundled picture when there is no address and the words are known. In other cases
 * HomeNetworkImage gets the address, even a blank one, for which it has a placeholder with the
 * skill's name.
 */
function SkillCover({ order }: { readonly order: InviteOrderSummaryResp }) {
  const { displayName, skillName, skillId, skillIconUrl } = order
  // Joined so that a hit in the name or the id will do, and in lower case because the patterns
  // are: a skill named Delta is found by /delta/. New patterns must be in lower case as well.
  const words = `${displayName}${skillName}${skillId}`.toLowerCase()
  // The first pattern that matches wins, so the order of sparePictures counts. The empty array
  // stands in when none does, which leaves spare undefined instead of failing on the
  // destructuring.
  const [, spare] = sparePictures.find(([pattern]) => pattern.test(words)) ?? []
  // The order's own picture comes first: a match is ignored unless the address is empty. With an
  // empty one and 英雄联盟 as the name, spare is 'lol' and the picture is
  // assets/home/categories/lol.webp, so every name in the table needs a file there.
  if (skillIconUrl === '' && spare)
    return (
      <LoadAssetImage url={`assets/home/categories/${spare}.webp`} width={48} height={48} borderRadius={10} />
    )
  return (
    <HomeNetworkImage
      url={skillIconUrl}
      width={48}
      height={48}
      borderRadius={10}
      placeholderStyle="poster"
      placeholderLabel={displayName}
      placeholderForBlank
    />
  )
}
