import type { ComponentChildren } from 'preact'
import type {
  InviteOrderStatus,
  InviteOrderSummaryResp,
} from '../../../model/invite_order/invite_order_models'
import {
  formatInviteDateTime,
  inviteCountdownText,
  inviteGenderText,
  invitePriceText,
  inviteRemarkText,
  inviteServiceText,
  inviteSkillTitle,
} from '../../../model/invite_order/invite_order_texts'
import type { UserResp } from '../../../model/user/user_resp'
import { serverTime } from '../../../service/system/server_time'
import { useSecondsLeft } from '../../common/countdown/use_seconds_left'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { MemberLevelEntryBadge } from '../../common/member/member_level_entry_badge'
import { MemberLevelEntryTapRegion } from '../../common/member/member_level_entry_tap_region'
import css from './invite_order_card.module.css'

interface InviteOrderCardProps {
  readonly order: InviteOrderSummaryResp
  /** Who is signed in. */
  readonly user: UserResp
  readonly onTap: () => void
}

/** What somebody is looking for, and how long companions can still answer. */
export function OngoingInviteOrderCard({ order, user, onTap }: InviteOrderCardProps) {
  const { id, isMine } = order
  const level = order.requesterVipLevel || (isMine ? user.vipLevel : 0)
  return (
    <CardSurface order={order} onTap={onTap}>
      <header class={css.header}>
        <Avatar
          url={order.requesterAvatarUrl || (isMine ? user.avatar : '')}
          dataKey={`home_order_requester_avatar_${id}`}
        />
        <MemberLevelEntryTapRegion
          semanticLabel={`会员等级 VIP${level}`}
          dataKey={`home_order_requester_level_${id}`}
        >
          <MemberLevelEntryBadge level={level} height={20} horizontalPadding={8} iconSize={12} />
        </MemberLevelEntryTapRegion>
        <b class={css.title} data-key={`home_order_header_title_${id}`}>
          {isMine ? '我的约单' : '正在寻找陪玩师'}
        </b>
        {!isMine && <StatusChip order={order} />}
        <svg class={css.more} viewBox="0 0 20 20" data-key={`home_order_more_${id}`} aria-hidden="true">
          <path d="M5 10h.01M10 10h.01M15 10h.01" />
        </svg>
      </header>
      <div class={css.body}>
        <HomeNetworkImage
          url={order.skillIconUrl}
          width={48}
          height={48}
          borderRadius={10}
          dataKey={`home_order_skill_icon_${id}`}
          placeholderStyle="poster"
          placeholderLabel={inviteSkillTitle(order)}
          placeholderForBlank
        />
        <div class={css.lines}>
          <SkillLine order={order} priceKey="live" />
          <p class={css.service} data-key={`home_order_live_service_${id}`}>
            {inviteServiceText(order)}
          </p>
          <p data-key={`home_order_live_gender_${id}`}>{inviteGenderText(order)}</p>
          <Remark order={order} />
        </div>
      </div>
      <Footer order={order} />
    </CardSurface>
  )
}

function Footer({ order: { id, bidCount, expireAt } }: Pick<InviteOrderCardProps, 'order'>) {
  const seconds = useSecondsLeft(serverTime(expireAt))
  return (
    <footer class={css.footer} data-key={`home_order_footer_${id}`}>
      <span data-key={`home_order_bid_count_${id}`}>{bidCount} 位陪玩师在抢单</span>
      抢单倒计时
      <b data-key={`home_order_countdown_${id}`}>{inviteCountdownText(seconds)}</b>
    </footer>
  )
}

/** What was found. */
export function CompletedInviteOrderCard({ order, user, onTap }: InviteOrderCardProps) {
  const { id } = order
  const avatar = order.requesterAvatarUrl || user.avatar
  return (
    <CardSurface order={order} onTap={onTap}>
      <header class={css.header}>
        <span class={css.pair} data-key={`home_order_completed_avatar_stack_${id}`}>
          {[0, 1].map((at) => (
            <Avatar key={at} url={avatar} dataKey={`home_order_completed_avatar_${id}_${at}`} />
          ))}
        </span>
        <time class={css.time} data-key={`home_order_completed_time_${id}`}>
          {formatInviteDateTime(order.expireAt) || '--'}
        </time>
      </header>
      <div class={css.body}>
        <div class={css.lines}>
          <SkillLine order={order} priceKey="completed" />
          <p data-key={`home_order_completed_service_${id}`}>
            {inviteServiceText(order)} / {inviteGenderText(order)}
          </p>
          <Remark order={order} />
        </div>
      </div>
    </CardSurface>
  )
}

interface CardSurfaceProps extends Pick<InviteOrderCardProps, 'order' | 'onTap'> {
  readonly children: ComponentChildren
}

const CardSurface = ({ order, onTap, children }: CardSurfaceProps) => (
  <div
    class={css.card}
    role="button"
    tabIndex={0}
    data-ink=""
    data-mine={(order.isMine && order.status === 'published') || undefined}
    data-key={`home_order_live_card_${order.id}`}
    onClick={() => onTap()}
    onKeyDown={(event) => event.key === 'Enter' && onTap()}
  >
    {children}
  </div>
)

const Avatar = ({ url, dataKey }: { readonly url: string; readonly dataKey: string }) => (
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

interface SkillLineProps extends Pick<InviteOrderCardProps, 'order'> {
  readonly priceKey: 'live' | 'completed'
}

const SkillLine = ({ order, priceKey }: SkillLineProps) => (
  <p class={css.skill}>
    <b data-key={`home_order_skill_${order.id}`}>{inviteSkillTitle(order)}</b>
    <span data-key={`home_order_${priceKey}_price_${order.id}`}>{invitePriceText(order)}</span>
  </p>
)

const Remark = ({ order }: Pick<InviteOrderCardProps, 'order'>) => (
  <p class={css.remark} data-key={`home_order_remark_${order.id}`}>
    {inviteRemarkText(order)}
  </p>
)

const statuses: Readonly<Record<InviteOrderStatus, readonly [text: string, colour: string]>> = {
  published: ['抢单中', '#23c562'],
  selected: ['已选人', '#7acb32'],
  canceled: ['已取消', '#ff6b6b'],
  expired: ['已失效', '#ffa94d'],
  completed: ['已完成', '#33a5ff'],
  unknown: ['未知', '#939da9'],
}

function StatusChip({ order: { id, status } }: Pick<InviteOrderCardProps, 'order'>) {
  const [text, color] = statuses[status]
  return (
    <span class={css.status} style={{ color }} data-key={`home_order_status_${id}`}>
      {text}
    </span>
  )
}
