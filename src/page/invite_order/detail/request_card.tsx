/*
 * Draws the request at the head of the detail views: the requester, the skill with its price, the
 * wishes and, for open orders with bids, a footer with count and countdown. The views pass in the
 * action for the corner, for which CornerButton and ChatButton are made here too. All keys get the
 * same prefix through keyOf, which is also handed to the shared invite card parts.
 */
import type { ComponentChild } from 'preact'
import { firstCharacter } from '../../../lib_base/util/characters'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { InviteOrderDetailLogic } from '../../../logic/invite_order/invite_order_detail_logic'
import type {
  InviteOrderDetailResp,
  InviteOrderSummaryResp,
} from '../../../model/invite_order/invite_order_models'
import {
  formatInviteCountdownClock,
  inviteGenderText,
  invitePriceText,
} from '../../../model/invite_order/invite_order_texts'
import { InviteBody, InviteCard, InviteFooter, InviteRequester } from '../../common/invite_order/invite_card'
import card from '../../common/invite_order/invite_card.module.css'
import css from './request_card.module.css'

/**
 * The views for open orders pass bidCount, the closed one does not. The default of 0 then hides
 * the footer and with it the countdown, as does an open order without bids.
 */
interface RequestCardProps {
  readonly logic: InviteOrderDetailLogic
  readonly detail: InviteOrderDetailResp
  /** While it is open: how many have answered. */
  readonly bidCount?: number
  /** At the upper right corner. */
  readonly action?: ComponentChild
}

/**
 * Turns 'request_card' into invite_order_detail_request_card. There is no order id in it, so it
 * suits a page that shows one request.
 */
const keyOf = (part: string) => `invite_order_detail_${part}`

/** What the publisher is looking for. */
export function RequestCard({ logic, detail: { summary }, bidCount = 0, action }: RequestCardProps) {
  // Empty ones leave no gap: the slash goes with levelOneName, so without it the line holds just
  // the gender text, and the lines for levelTwoName and remark drop out.
  const { levelOneName, levelTwoName, remark } = summary
  return (
    <InviteCard dataKey={keyOf('request_card')}>
      <InviteRequester
        order={summary}
        user={logic.user}
        title="约单要求"
        keyOf={keyOf}
        avatarKey="requester_avatar_image"
      >
        {action}
      </InviteRequester>
      <InviteBody
        cover={<SkillCover order={summary} />}
        name={summary.displayName || '未命名技能'}
        price={invitePriceText(summary)}
        keyOf={keyOf}
      >
        <p>
          {levelOneName && <span class={css.level}>{levelOneName}</span>}
          {levelOneName && ' / '}
          {inviteGenderText(summary)}
        </p>
        {levelTwoName && <p class={css.level}>{levelTwoName}</p>}
        {remark && <p class={card.whole}>备注：{remark}</p>}
      </InviteBody>
      {bidCount > 0 && (
        <InviteFooter
          bidCount={bidCount}
          deadline={logic.deadline}
          keyOf={keyOf}
          clockText={formatInviteCountdownClock}
        />
      )}
    </InviteCard>
  )
}

/**
 * The letter tile stands in both when there is no icon address and when the icon fails to load, so
 * the 48 by 48 place is filled either way.
 */
const SkillCover = ({ order: { displayName, skillIconUrl } }: { readonly order: InviteOrderSummaryResp }) =>
  skillIconUrl ? (
    <LoadImage
      url={skillIconUrl}
      width={48}
      height={48}
      borderRadius={10}
      dataKey={keyOf('skill_icon')}
      errorBuilder={() => <LetterTile name={displayName} />}
    />
  ) : (
    <LetterTile name={displayName} />
  )

/**
 * Shows the first character of the skill's name, or 约 when there is none, as with an empty name.
 */
const LetterTile = ({ name }: { readonly name: string }) => (
  <span class={css.tile} data-key={keyOf('skill_icon_fallback')}>
    {firstCharacter(name) || '约'}
  </span>
)

interface CornerButtonProps {
  readonly text: string
  /**
   * The last part of the data-key, not a label: 'cancel_chip' becomes
   * invite_order_detail_cancel_chip.
   */
  readonly name: string
  readonly disabled?: boolean
  /**
   * Called without the click event, and not at all while the button is disabled.
   */
  readonly onTap: () => void
}

/** What can be done at the card itself. */
export const CornerButton = ({ text, name, disabled, onTap }: CornerButtonProps) => (
  <button
    type="button"
    class={css.corner}
    data-ink=""
    data-key={keyOf(name)}
    disabled={disabled}
    onClick={() => onTap()}
  >
    {text}
  </button>
)

/** Leads to the chat with the publisher, which is open from the first bid on. */
export const ChatButton = ({ logic }: Pick<RequestCardProps, 'logic'>) => (
  <CornerButton text="聊一聊" name="chat_requester" onTap={() => void logic.openRequesterChat()} />
)
