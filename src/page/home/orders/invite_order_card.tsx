/*
 * Draws the two cards for invite orders, one for orders still looking for companions and one for
 * finished ones. Both take the same props and build their wording with the shared invite text
 * helpers, so an order reads alike in either. The ongoing card varies with whose order it is and
 * ends in a footer with bids and deadline; the finished card shows a pair of avatars and a time
 * instead.
 */
import {
  type InviteOrderSummaryResp,
  inviteOrderStatuses,
} from '../../../model/invite_order/invite_order_models'
import {
  formatInviteDateTime,
  inviteGenderText,
  invitePriceText,
  inviteRemarkText,
  inviteServiceText,
  inviteSkillTitle,
} from '../../../model/invite_order/invite_order_texts'
import type { UserResp } from '../../../model/user/user_resp'
import { serverTime } from '../../../service/system/server_time'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import {
  InviteAvatar,
  InviteBody,
  InviteCard,
  InviteFooter,
  InviteRequester,
} from '../../common/invite_order/invite_card'
import card from '../../common/invite_order/invite_card.module.css'
import css from './invite_order_card.module.css'

interface InviteOrderCardProps {
  readonly order: InviteOrderSummaryResp
  /** Who is signed in. */
  readonly user: UserResp
  /**
   * Handed to the whole card; what a tap opens is left to the list that draws it.
   */
  readonly onTap: () => void
}

/**
 * Takes the order first and the part later, so the result can be handed to child components that
 * know nothing of the order. For id 7, the part 'more' gives home_order_more_7.
 */
const keysOf =
  ({ id }: InviteOrderSummaryResp) =>
  (part: string) =>
    `home_order_${part}_${id}`

/** What somebody is looking for, and how long companions can still answer. */
export function OngoingInviteOrderCard({ order, user, onTap }: InviteOrderCardProps) {
  const keyOf = keysOf(order)
  // Picks the title and its tone, and hides the status chip on the user's own order. The own-card
  // frame also needs the order to be open, so an own order that has closed keeps the title '我的约单'
  // but loses the frame.
  const { isMine } = order
  return (
    <InviteCard
      isOwn={isMine && order.isOpen}
      dataKey={keyOf('live_card')}
      surfaceKey={keyOf('live_surface')}
      onTap={onTap}
    >
      <InviteRequester
        {...{ order, user, keyOf }}
        title={isMine ? '我的约单' : '正在寻找陪玩师'}
        isTitleQuiet={!isMine}
      >
        {!isMine && <StatusChip order={order} />}
        <svg class={card.more} viewBox="0 0 20 20" data-key={keyOf('more')} aria-hidden="true">
          <path d="M5 10h.01M10 10h.01M15 10h.01" />
        </svg>
      </InviteRequester>
      <InviteBody
        cover={
          <HomeNetworkImage
            url={order.skillIconUrl}
            width={48}
            height={48}
            borderRadius={10}
            dataKey={keyOf('skill_icon')}
            placeholderStyle="poster"
            placeholderLabel={inviteSkillTitle(order)}
            placeholderForBlank
          />
        }
        name={inviteSkillTitle(order)}
        price={invitePriceText(order)}
        priceKey="live_price"
        keyOf={keyOf}
      >
        <p class={card.service} data-key={keyOf('live_service')}>
          {inviteServiceText(order)}
        </p>
        <p data-key={keyOf('live_gender')}>{inviteGenderText(order)}</p>
        <p class={card.remark} data-key={keyOf('remark')}>
          {inviteRemarkText(order)}
        </p>
      </InviteBody>
      <InviteFooter bidCount={order.bidCount} deadline={serverTime(order.expireAt)} keyOf={keyOf} />
    </InviteCard>
  )
}

/** A finished order: what the user was looking for, and what became of it. */
export function CompletedInviteOrderCard({ order, user, onTap }: InviteOrderCardProps) {
  // The card, the skill name's helper and the remark follow the ongoing card, even down to the
  // part name 'live_card'; the price, service and time have 'completed' names.
  const keyOf = keysOf(order)
  // With `||`, an empty address falls back to the signed-in user's picture just as a missing one
  // does. Both avatars of the pair use this one address, and their keys differ by the ending _0 or
  // _1.
  const avatar = order.requesterAvatarUrl || user.avatar
  // No isOwn is passed, so a finished order is not framed as the user's own. An expiry that
  // formats to an empty text is shown as '--'.
  return (
    <InviteCard dataKey={keyOf('live_card')} onTap={onTap}>
      <header class={card.header}>
        <span class={css.pair} data-key={keyOf('completed_avatar_stack')}>
          {[0, 1].map((at) => (
            <InviteAvatar key={at} url={avatar} dataKey={`${keyOf('completed_avatar')}_${at}`} />
          ))}
        </span>
        <time class={css.time} data-key={keyOf('completed_time')}>
          {formatInviteDateTime(order.expireAt) || '--'}
        </time>
      </header>
      <InviteBody
        name={inviteSkillTitle(order)}
        price={invitePriceText(order)}
        priceKey="completed_price"
        keyOf={keyOf}
      >
        <p data-key={keyOf('completed_service')}>
          {inviteServiceText(order)} / {inviteGenderText(order)}
        </p>
        <p class={card.remark} data-key={keyOf('remark')}>
          {inviteRemarkText(order)}
        </p>
      </InviteBody>
    </InviteCard>
  )
}

/**
 * Used by the ongoing card for other people's orders; the user's own order is drawn without it.
 */
function StatusChip({ order: { id, status } }: Pick<InviteOrderCardProps, 'order'>) {
  // Text and colour come from one table entry, so each status an order can carry must have one, or
  // unpacking it throws.
  const { text, color } = inviteOrderStatuses[status]
  return (
    <span class={css.status} style={{ color }} data-key={`home_order_status_${id}`}>
      {text}
    </span>
  )
}
