import type { ComponentChild, ComponentChildren } from 'preact'
import type { InviteOrderSummaryResp } from '../../../model/invite_order/invite_order_models'
import { inviteCountdownText } from '../../../model/invite_order/invite_order_texts'
import type { UserResp } from '../../../model/user/user_resp'
import { useSecondsLeft } from '../countdown/use_seconds_left'
import { HomeNetworkImage } from '../images/home_network_image'
import { MemberLevelEntryBadge } from '../member/member_level_entry_badge'
import { MemberLevelEntryTapRegion } from '../member/member_level_entry_tap_region'
import css from './invite_card.module.css'

/** What a part of the card is found by, such as its "countdown". */
type KeyOf = (part: string) => string

interface InviteCardProps {
  /** It stands out among others, as the user's own. */
  readonly isOwn?: boolean
  readonly dataKey: string
  readonly surfaceKey?: string
  /** Without it the card leads nowhere. */
  readonly onTap?: () => void
  readonly children: ComponentChildren
}

/** What somebody is looking for. */
export const InviteCard = ({ isOwn, dataKey, surfaceKey, onTap, children }: InviteCardProps) => (
  <div
    class={css.card}
    {...(onTap && { role: 'button', tabIndex: 0, 'data-ink': '' })}
    data-own={isOwn || undefined}
    data-key={dataKey}
    onClick={() => onTap?.()}
    onKeyDown={(event) => event.key === 'Enter' && event.target === event.currentTarget && onTap?.()}
  >
    <div data-key={surfaceKey}>{children}</div>
  </div>
)

interface RequesterProps {
  readonly order: InviteOrderSummaryResp
  /** Who is signed in: stands in for what isn't known of the publisher of an own order. */
  readonly user: UserResp
  readonly title: string
  /** The title is no more than a remark. */
  readonly isTitleQuiet?: boolean
  readonly keyOf: KeyOf
  readonly avatarKey?: string
  /** Beside the title. */
  readonly children?: ComponentChild
}

/** The head of the card: who publishes the order. */
export function InviteRequester(props: RequesterProps) {
  const { order, user, title, isTitleQuiet, keyOf, avatarKey = 'requester_avatar', children } = props
  const own = order.isMine ? user : undefined
  const level = order.requesterVipLevel || (own?.vipLevel ?? 0)
  return (
    <header class={css.header}>
      <InviteAvatar url={order.requesterAvatarUrl || (own?.avatar ?? '')} dataKey={keyOf(avatarKey)} />
      <MemberLevelEntryTapRegion semanticLabel={`会员等级 VIP${level}`} dataKey={keyOf('requester_level')}>
        <MemberLevelEntryBadge level={level} height={20} horizontalPadding={8} iconSize={12} />
      </MemberLevelEntryTapRegion>
      <b class={css.title} data-quiet={isTitleQuiet || undefined} data-key={keyOf('header_title')}>
        {title}
      </b>
      {children}
    </header>
  )
}

export const InviteAvatar = ({ url, dataKey }: { readonly url: string; readonly dataKey: string }) => (
  <HomeNetworkImage
    url={url}
    width={38}
    height={38}
    circular
    dataKey={dataKey}
    placeholderStyle="avatar"
    placeholderForBlank
  />
)

interface BodyProps {
  readonly cover?: ComponentChild
  readonly name: string
  readonly price: string
  readonly priceKey?: string
  readonly keyOf: KeyOf
  /** The lines below the name and the price. */
  readonly children: ComponentChildren
}

/** What the publisher is looking for, and for how much. */
export const InviteBody = ({ cover, name, price, priceKey = 'price', keyOf, children }: BodyProps) => (
  <div class={css.body}>
    {cover}
    <div class={css.lines}>
      <p class={css.skill}>
        <b data-key={keyOf('skill')}>{name}</b>
        <span data-key={keyOf(priceKey)}>{price}</span>
      </p>
      {children}
    </div>
  </div>
)

interface FooterProps {
  readonly bidCount: number
  readonly deadline?: number
  readonly keyOf: KeyOf
  readonly clockText?: (seconds: number) => string
}

/** How many companions have answered, and how long others still can. */
export const InviteFooter = ({ bidCount, deadline, keyOf, clockText = inviteCountdownText }: FooterProps) => (
  <footer class={css.footer} data-key={keyOf('footer')}>
    <span data-key={keyOf('bid_count')}>{bidCount} 位陪玩师在抢单</span>
    抢单倒计时
    <b data-key={keyOf('countdown')}>
      <InviteClock deadline={deadline} text={clockText} />
    </b>
  </footer>
)

interface ClockProps {
  /** The moment on the server's clock, in epoch milliseconds. */
  readonly deadline?: number
  readonly text: (seconds: number) => string
}

/** The time that is left. It is a component of its own, so that each second redraws nothing around it. */
export const InviteClock = ({ deadline, text }: ClockProps) => <>{text(useSecondsLeft(deadline))}</>
